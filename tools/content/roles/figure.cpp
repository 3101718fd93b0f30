/*
 * Builds figures from drawn parts and ready pictures, and works out where the parts of several
 * figures lie when mixed. Building leaves pieces in the coordinates of the drawing and sets the
 * root to the middle of their common box. Mixing then gives places from the root, following each
 * part to its carrier or to the core. The same box calculation serves both steps.
 */
#include "figure.h"

#include <algorithm>
#include <cmath>

namespace content {

Figure buildFigure(const Role& role, const Character& character, const HouseStyle& style) {
    Figure figure{.number = character.number};
    for (const auto& [bone, art] : character.bones) {
        Recording recording =
            drawWithCrayons(art, role.name + "/" + attachmentName(bone, character.number), style);
        const Size size{recording.width(), recording.height()};
        const Point middle = recording.middle;
        figure.pieces.emplace(bone, Figure::Piece{middle, size, std::move(recording)});
    }
    // A bone that was already drawn keeps its drawing, because emplace does not replace an entry.
    for (const auto& [bone, group] : character.pictures)
        figure.pieces.emplace(bone, Figure::Piece{{group.x + group.width / 2.0, group.y + group.height / 2.0},
                                                  {group.width, group.height},
                                                  {}});
    std::vector<Placement> all;
    for (const auto& [bone, piece] : figure.pieces) all.push_back({bone, piece.middle, piece.size});
    const Extent extent = extentOf(all);
    // Whole numbers keep the root on the grid of the drawing: edges at 10 and 25 give 18, not
    // 17.5.
    figure.root = {std::round((extent.left + extent.right) / 2),
                   std::round((extent.top + extent.bottom) / 2)};
    return figure;
}

std::vector<Placement> mix(const Role& role, const std::vector<Figure>& figures,
                           const std::vector<int>& choice) {
    const auto figureOf = [&](const Part& part) -> const Figure& {
        // The index comes from the part's address, so `part` must be an element of role.parts
        // itself, not a copy.
        return figures[choice[&part - role.parts.data()]];
    };
    const Part& core = *std::ranges::find_if(role.parts, &Part::core);
    // The way from one bone to another in the figure that decides it.
    const auto from = [&](const Part& anchor, const std::string& bone, Point place) {
        // The anchor's figure decides the way, not the figure that supplies the bone. If the
        // anchor is at (100, 90) and the bone at (100, 40) there, the bone lands 50 above `place`.
        const Figure& figure = figureOf(anchor);
        const Point a = figure.at(anchor.bones.front()).middle, b = figure.at(bone).middle;
        return Point{place.x + b.x - a.x, place.y + b.y - a.y};
    };
    // Climbs from part to carrier until it reaches the core, so carriers must not form a circle.
    // The lambda receives itself as `self` because it cannot call itself by name.
    const auto placeOf = [&](auto& self, const std::string& bone) -> Point {
        const Part& part = role.partOf(bone);
        if (!part.on.empty()) {
            const Part& carrier = *std::ranges::find(role.parts, part.on, &Part::type);
            return from(carrier, bone, self(self, carrier.bones.front()));
        }
        if (!part.core) return from(core, bone, self(self, core.bones.front()));
        // Core bones stay where the first figure has them, even if another figure supplies their
        // picture.
        const Point middle = figures[0].at(bone).middle, root = figures[0].root;
        return {middle.x - root.x, middle.y - root.y};
    };
    std::vector<Placement> placements;
    for (const std::string& bone : role.backToFront) {
        const Figure& figure = figureOf(role.partOf(bone));
        placements.push_back(
            {attachmentName(bone, figure.number), placeOf(placeOf, bone), figure.at(bone).size});
    }
    return placements;
}

Extent extentOf(const std::vector<Placement>& placements) {
    // Starts inside out so that the first placement sets all four edges; without placements it
    // stays that way and its width is negative.
    Extent extent{1e9, 1e9, -1e9, -1e9};
    for (const Placement& p : placements) {
        extent.left = std::min(extent.left, p.middle.x - p.size.width / 2.0);
        extent.right = std::max(extent.right, p.middle.x + p.size.width / 2.0);
        extent.top = std::min(extent.top, p.middle.y - p.size.height / 2.0);
        extent.bottom = std::max(extent.bottom, p.middle.y + p.size.height / 2.0);
    }
    return extent;
}

}  // namespace content
