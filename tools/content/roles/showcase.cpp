/*
 * Turns a role into jobs: one draws a label for each part, and a second paints the catalogue card
 * if its SVG exists. Both get the bones' pictures from an Album over the role's folder in the
 * resources. A card is painted group by group in the drawing's order, so later groups cover
 * earlier ones, and a `character-` group is only a place where an assembled character on paper is
 * stuck.
 */
#include "showcase.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "../pictures.h"
#include "album.h"
#include "sheet.h"

namespace fs = std::filesystem;

namespace content {

namespace {

// In pixels. The paper stands on the lower edge of its place, so its shadow reaches `kShadow`
// below that place.
constexpr int kRim = 12, kShadow = 12;
constexpr Size kLabel{180, 80};
constexpr std::string_view kPlace = "character-";

void paintAt(cairo_t* pen, const Picture& picture, double x, double y) {
    cairo_set_source_surface(pen, picture.cairo(), std::round(x), std::round(y));
    cairo_paint(pen);
}

// The smaller ratio wins, so both sides fit: 300 x 100 in a room of 180 x 80 takes 0.6, not 0.8,
// and becomes 180 x 60. A small picture is enlarged.
Picture fitted(const Picture& picture, Size room) {
    return picture.scaled(
        std::min(double(room.width) / picture.width(), double(room.height) / picture.height()));
}

// White paper in the shape of the picture, `kRim` larger all round.
Picture paperFor(const Picture& picture) {
    constexpr int kDirections = 24;
    Picture paper(picture.width() + 2 * kRim, picture.height() + 2 * kRim);
    const Pen pen(paper);
    cairo_set_source_rgb(pen, 1, 1, 1);
    // White is painted through the picture's alpha, shifted every 15 degrees. The outer ring alone
    // would leave gaps around narrow shapes, which the ring at half the reach fills.
    for (const double reach : {kRim * 1.0, kRim * 0.5})
        for (int i = 0; i < kDirections; ++i) {
            const double angle = 2 * std::numbers::pi * i / kDirections;
            cairo_mask_surface(pen, picture.cairo(), kRim + std::round(reach * std::cos(angle)),
                               kRim + std::round(reach * std::sin(angle)));
        }
    return paper;
}

// Crayon lets what lies under it shine through, so a character is cut out with its paper. It stands on the
// lower edge of its place.
void stickOn(cairo_t* pen, const Picture& character, const Group& place) {
    // The room leaves out what the paper adds again: a place of 200 x 300 gives 176 x 276, and the
    // paper fills at most 200 x 300.
    const Picture small = fitted(character, {place.width - 2 * kRim, place.height - 2 * kRim});
    const Picture paper = paperFor(small);
    const int x = place.x + (place.width - paper.width()) / 2, y = place.y + place.height - paper.height();
    cairo_set_source_rgba(pen, 0.290, 0.184, 0.227, 0.18);
    cairo_mask_surface(pen, paper.cairo(), x, y + kShadow);
    paintAt(pen, paper, x, y);
    paintAt(pen, small, x + kRim, y + kRim);
}

Picture wholeCharacter(const Role& role, int number, const HouseStyle& style, Album& album) {
    const Figure figure = buildFigure(role, readCharacter(role, number, style), style);
    return assemble(mix(role, {figure}, std::vector<int>(role.parts.size())), std::ref(album));
}

void makeCard(const Role& role, const fs::path& svg, const HouseStyle& style, Album album,
              const fs::path& file) {
    const Drawing drawing(svg);
    const Group* frame = drawing.find("card");
    // Groups are painted at their own coordinates without subtracting the frame's, so the frame
    // has to start at 0, 0.
    if (!frame || frame->x || frame->y)
        throw std::runtime_error(svg.string() + ": the group \"card\" needs a frame at 0, 0");
    std::vector<std::string> faults = drawing.faults(style);
    std::ranges::move(edgeFaults(drawing, *frame, style), std::back_inserter(faults));

    const Picture card(frame->width, frame->height);
    const Pen pen(card);
    for (const Group& group : drawing.groups()) {
        if (!group.id.starts_with(kPlace)) {
            paintAt(pen, drawing.render(group, style), group.x, group.y);
            continue;
        }
        // Numbers start at 0. A wrong one is noted as a fault and the painting goes on, so that
        // all faults are reported together.
        const int number = std::atoi(group.id.c_str() + kPlace.size());
        if (number < 0 || number >= role.characters)
            faults.push_back(drawing.where(group) + "the role has no such character");
        else
            stickOn(pen, wholeCharacter(role, number, style, album), group);
    }
    // Written before the faults are thrown, so a faulty card can still be looked at.
    writePicture(card, file, true);
    if (!faults.empty()) throw Faults(std::move(faults));
}

// The bones of a part side by side: two hands lie too far apart in the figure to be seen at this size.
Picture label(const Part& part, Album& album) {
    constexpr double kGap = 24;
    std::vector<Placement> row;
    double x = 0;
    for (const std::string& bone : part.bones) {
        const std::string name = attachmentName(bone, part.label);
        // `x` is the left edge, but a placement holds the centre: widths of 40 and 60 give centres
        // at 20 and 40 + 24 + 30 = 94.
        const Size size{album(name).width(), album(name).height()};
        row.push_back({name, {x + size.width / 2.0, 0}, size});
        x += size.width + kGap;
    }
    const Picture small = fitted(assemble(row, std::ref(album)), kLabel);
    Picture whole(kLabel.width, kLabel.height);
    paintAt(Pen(whole), small, (kLabel.width - small.width()) / 2, (kLabel.height - small.height()) / 2);
    return whole;
}

}  // namespace

std::vector<Job> showcaseJobs(const Role& role, const fs::path& contentDir, const fs::path& resourceDir,
                              const std::shared_ptr<const HouseStyle>& style) {
    const fs::path made = resourceDir / "assets/spine/shape" / role.name;
    const fs::path scenes = resourceDir / "assets/images/scene";
    std::vector<fs::path> sources{role.folder / "role.json", contentDir / "house.css"};
    for (int i = 0; i < role.characters; ++i) sources.push_back(role.drawing(i));

    // Copies the sources before the card's SVG joins them, so that drawing counts for the card
    // alone.
    Job labels{.name = "roles/" + role.name + "/labels", .sources = sources, .isLate = true};
    for (const Part& part : role.parts)
        labels.outputs.push_back(scenes / "morphing/tabs/images" / (role.name + "-" + part.type + ".png"));
    // The job runs after this function has returned, so it holds copies. `files[i]` belongs to
    // `parts[i]`, since both follow the order of the parts.
    labels.run = [role, made, files = labels.outputs] {
        Album album(made);
        for (size_t i = 0; i < files.size(); ++i) writePicture(label(role.parts[i], album), files[i], true);
    };

    const fs::path svg = contentDir / "cards" / (role.name + ".svg");
    if (!fs::exists(svg)) return {labels};
    sources.push_back(svg);
    const fs::path file = scenes / "items" / (role.name + ".png");
    return {labels,
            {.name = "cards/" + role.name,
             .sources = sources,
             .outputs = {file},
             .run = [=] { makeCard(role, svg, *style, Album(made), file); },
             .isLate = true}};
}

}  // namespace content
