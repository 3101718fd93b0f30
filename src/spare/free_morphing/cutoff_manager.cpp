/*
 * Turns slots of a role into paper parts and routes touches to them according to the current tool.
 * Parts are keyed by their index in the filtered roleParts_, which gives their stacking order and
 * the names of their painting files. cutOff() serves both a fresh cut and a reopened document. The
 * marker around the chosen part lies outside the group of cut-outs, so a picture of that group
 * doesn't show it.
 */
#include "spare/free_morphing/cutoff_manager.h"

#include "app/courses/morphing_config.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "lib/system/path_info.h"
#include "spare/skeletons/dotted_contour.h"

namespace ruxi::spare {

// Keeps only slots that show a region attachment with a recorded picture size, which CutPart
// relies on. The filtering happens once, before any index is handed out, and keeps the order from
// back to front.
CutoffManager::CutoffManager(Ref<SpineRole> role) : role_(std::move(role)), roleParts_(role_->parts()) {
    std::erase_if(roleParts_, [](const RolePart& part) {
        return !dynamic_cast<const RegionAttachment*>(part.slot->attachment) || !recordedSize(part.imagePath);
    });
}

void CutoffManager::build() {
    cutoffGroup_ = createIn<Group>(*this);
    cutoffGroup_->name = "cut-outs";
    marker_ = createIn<Group>(*this);
}

CutPart& CutoffManager::cutOff(int index, const std::string& paper) {
    const RolePart& source = roleParts_[index];
    // Starting inside the slot's object gives the part that object's place, rotation and scale. It
    // must leave before the object is hidden, or it would vanish too. Index 0 paints to
    // "part-1.png".
    const Ref<CutPart> part = createIn<CutPart>(*source.object.as<Group>(), source.imagePath,
                                                "part-" + std::to_string(index + 1) + ".png");
    changeParent(part, *cutoffGroup_);
    source.object->isVisible = false;
    part->name = source.slot->data->name;
    part->fill(paper);
    // A plain reference is enough, as the listener belongs to the part's own canvas; a Ref would
    // let the part keep itself alive.
    part->canvas().addTouchListener([this, &part = *part](TouchEvent& event) { return touch(part, event); });
    parts_[index] = part;
    // The map runs in ascending order, so raising each in turn restores the role's stacking:
    // cutting 2 and then 0 still leaves 2 on top.
    for (const auto& [place, each] : parts_) cutoffGroup_->bringToFront(each);
    return *part;
}

// --- Filling and drawing

void CutoffManager::prepare(Tool tool) {
    tool_ = tool;
    // Leaving the fill tool also clears the choice and its beads. Before anything is cut, there is
    // no largest part and nothing is chosen.
    choose(tool == Tool::fill ? largestPart() : nullptr);
}

CutPart* CutoffManager::largestPart() const {
    const auto area = [](const CutPart& part) { return part.record().wh.x * part.record().wh.y; };
    CutPart* largest = nullptr;
    for (const auto& [place, part] : parts_)
        if (!largest || area(*part) > area(*largest)) largest = part.get();
    return largest;
}

// White beads run around it, also where other parts cover it.
void CutoffManager::choose(CutPart* part) {
    constexpr double spacing = 24, radius = 10;
    chosen_ = part;
    marker_->removeSelf();
    marker_ = createIn<Group>(*this);
    if (!part) return;
    for (const Vec2 point : pointsAlong(part->outline(), spacing)) {
        // The beads are children of the marker and not of the part, so their places are converted
        // to this group's coordinates.
        const Vec2 place = contentToLocal(part->localToContent(point));
        const Ref<Circle> bead = createIn<Circle>(*marker_, place.x, place.y, radius);
        bead->strokeWidth = 4;
        bead->strokeColour = Colour::fromHex("4A2F3A");
    }
}

void CutoffManager::setFillColor(const std::string& textureName) {
    if (chosen_) chosen_->fill(textureName);
}

bool CutoffManager::touch(CutPart& part, TouchEvent& event) {
    // A stroke under way goes on to the canvas even when it leaves the outline; the checks below
    // are for touches that have no focus yet.
    if (event.isFocused) return part.canvas().touch(event);
    if (tool_ == Tool::none || !part.outline().contains({event.x, event.y})) return false;
    if (tool_ == Tool::fill) {
        if (event.phase == TouchPhase::began) choose(&part);
        return true;
    }
    // The brush is copied before the canvas sees the touch, and brush_ must not be null here. The
    // default brush serves until setBrush() is called.
    part.canvas().brush() = *brush_;
    return part.canvas().touch(event);
}

// --- Documents

CutoutData CutoffManager::serialize() const {
    CutoutData cutouts;
    for (const auto& [place, part] : parts_) cutouts.dict[part->name] = part->record();
    return cutouts;
}

std::vector<DocumentFile> CutoffManager::getPaints() const {
    std::vector<DocumentFile> paints;
    for (const auto& [place, part] : parts_) paints.push_back(part->getPaint());
    return paints;
}

void CutoffManager::deserialize(const CutoutData& cutouts) {
    // Walking the role's parts instead of the records skips unknown slots. Painting files are
    // named anew by index in cutOff(), so the old paintPath serves only for reading.
    for (int index = 0; index < std::ssize(roleParts_); ++index) {
        const auto found = cutouts.dict.find(roleParts_[index].slot->data->name);
        if (found == cutouts.dict.end() || !morphing::findTexture(found->second.textureFile)) continue;
        const Cutout& cutout = found->second;
        CutPart& part = cutOff(index, cutout.textureFile);
        if (isBareName(cutout.paintPath)) part.restorePainting(cutouts.dataDir + cutout.paintPath);
    }
}

}  // namespace ruxi::spare
