/*
 * Turns the shapes of the current character into painted parts, routes touches to them and gathers
 * their state for saving. The parts are made late, by the first prepare() or by a restore() that
 * has something to bring back, and live until setTarget() or the destructor releases them. One
 * tool and one brush serve all of them, so switching between filling and drawing goes through
 * prepare().
 */
#include "app/ui/scene_morphing/combination_manager.h"

#include <algorithm>

#include "app/drawings/drawing_picture.h"

namespace ruxi::morphing {

Ref<SpinePartialRender> createCombinedRole(Group& parent, const Character& character) {
    const Combination role(roleFolder(character.typeName));
    const SkeletonFile file = role.createCombinedJsonFile(character.combinationKey);
    return createIn<SpinePartialRender>(parent, file.path, PartialRenderOptions{getAllPartials(role)});
}

// The old parts go first, because their listeners sit on pictures of the role that is replaced
// here.
void CombinationManager::setTarget(Ref<SpinePartialRender> role, CombinationKey combination) {
    releaseParts();
    role_ = std::move(role);
    combination_ = std::move(combination);
}

// --- Painted parts

void CombinationManager::prepare(Tool tool) {
    makeParts();
    tool_ = tool;
    // With the fill tool the canvases stop drawing, and touch() takes over.
    for (const PaintedPart& part : parts_) part.canvas().setDrawable(tool == Tool::brush);
}

void CombinationManager::makeParts() {
    if (!parts_.empty()) return;
    role_->eachPart([this](const RolePart& part) {
        // Parts whose view is no Shape can't be painted and are left out, here and so also in the
        // saved document.
        if (part.view.as<Shape>()) parts_.emplace_back(*role_, part, brush_);
    });
    // A second loop on purpose: the listeners keep references into parts_, and a growing vector
    // would move its elements away from under them.
    for (PaintedPart& part : parts_)
        part.picture().addTouchListener([this, &part](TouchEvent& event) { return touch(part, event); },
                                        {.owner = this});
}

void CombinationManager::releaseParts() {
    // Must come before clear(), as the listeners refer to the elements.
    for (const PaintedPart& part : parts_) part.picture().removeTouchListener(this);
    parts_.clear();
    tool_ = Tool::none;
}

// A part that has the texture already lets the touch through to the one below it.
bool CombinationManager::touch(PaintedPart& part, const TouchEvent& event) {
    return tool_ == Tool::fill && event.phase == TouchPhase::began && part.contains({event.x, event.y}) &&
           part.fill(fillColor_);
}

// --- Documents

MorphDocument CombinationManager::serialize() const {
    MorphDocument document{{.typeName = roleName_, .combinationKey = combination_}};
    for (const PaintedPart& part : parts_) document.info.push_back(part.info());
    return document;
}

std::vector<DocumentFile> CombinationManager::getPaints() const {
    std::vector<DocumentFile> paints;
    for (const PaintedPart& part : parts_) paints.push_back(part.getPaint());
    return paints;
}

void CombinationManager::saveToFile(const SavedDrawing& entry, std::function<void(bool)> done) const {
    std::vector<DocumentFile> pictures = getPaints();
    pictures.push_back({thumbnailFile, captureThumbnail(*role_)});
    saveMorphDocument(entry, serialize(), std::move(pictures), std::move(done));
}

void CombinationManager::restore(const MorphDocument& document, const std::string& dataDir) {
    if (document.info.empty()) return;
    makeParts();
    for (PaintedPart& part : parts_) {
        // Matched by slot name, not by position. A part without an entry stays as it was made, and
        // an entry without a part is ignored.
        const auto saved = std::ranges::find(document.info, part.info().slotName, &SavedPart::slotName);
        if (saved != document.info.end()) part.restore(*saved, dataDir);
    }
}

}  // namespace ruxi::morphing
