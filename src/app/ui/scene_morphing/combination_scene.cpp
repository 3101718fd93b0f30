/*
 * Runs the cycle of a drag: beginDrag() makes a copy of one part type from a cell, drop() decides
 * whether it goes home, vanishes or is built in, and morph() swaps in a whole new character. The
 * optional drag_ is the state between these steps and doubles as the lock against a second drag.
 * The index of a part type is shared by types_, the combination key and the variant lists, so
 * their order must agree. After each change of drag_ or of the character, updateCells() works out
 * anew which cells are hidden.
 */
#include "app/ui/scene_morphing/combination_scene.h"

#include <algorithm>

#include "app/ui/scene_morphing/morphing.h"
#include "app/ui/scene_morphing/role_size.h"
#include "lib/graphics/display.h"
#include "lib/math/geometry.h"
#include "lib/system/screen.h"
#include "lib/ui/component/draggable.h"

namespace ruxi::morphing {

namespace {

// Room that the character leaves free, on both sides together.
constexpr double sideRoom = 100, sideRoomWithoutSize = 200, verticalRoom = 64;
constexpr double edgeRoom = 16;  // the least above and below it
constexpr double flyBackTime = 300;

}  // namespace

CombinationScene::CombinationScene(Context& owner, std::string roleName, CombinationManager& combinationMgr)
    : owner_(owner),
      roleName_(std::move(roleName)),
      combinationInfo_(roleFolder(roleName_)),
      combinationMgr_(combinationMgr) {}

// The order counts: the tray's top bounds the room that fitRole() and placeRole() measure against,
// and dressRole() comes last because isUntouched() searches types_, which addPartType() fills.
void CombinationScene::build() {
    const Ref<SpinePartialRender> role = createRole(roleName_);
    combinationMgr_.setTarget(role, combinationInfo_.defaultCombination());
    const Ref<Tray> tray = createIn<Tray>(*this, roleName_);
    room_ = screen().bounds();
    room_.yMax = tray->top();
    fitRole(*role);
    placeRole(*role);
    for (const std::string& type : combinationInfo_.types()) addPartType(*tray, type);
    dressRole(*role);
}

Ref<SpinePartialRender> CombinationScene::createRole(const std::string& jsonFile) {
    const auto role = createIn<SpinePartialRender>(
        *this, jsonFile,
        PartialRenderOptions{.partials = getAllPartials(combinationInfo_), .renderFixed = true});
    role->name = "role";
    return role;
}

// One scale for all characters of the role, so that no change makes the others jump.
void CombinationScene::fitRole(SpinePartialRender& role) const {
    const double width = room_.width(), height = room_.height() - verticalRoom;
    // With a room 1000 wide and 664 high, a known largest size is fitted into 900 by 600. Without
    // one, the standard character itself is fitted into 800 by 600.
    if (const std::optional<Vec2> largest = largestRoleSize(combinationInfo_)) {
        const Vec2 scale = getObjectScaleValue(*largest, {width - sideRoom, height});
        role.scale(scale.x, scale.y);
    } else {
        zoomObject(role, {width - sideRoomWithoutSize, height});
    }
}

// All characters have their origin in the middle of the room, unless a tall hat would then be cut off
// or long legs would stand behind the tray.
void CombinationScene::placeRole(SpinePartialRender& role) const {
    role.x = screen().CX;
    role.y = room_.centre().y;
    // The box is grown by edgeRoom, then pushed back by what sticks out. If it passes the top by
    // 20 and nothing below, the role moves down 20; if it also passes the bottom by 30, it moves
    // up 10, which shares the conflict between both edges.
    const Bounds box = inset(role.contentBounds(), -edgeRoom);
    role.y += std::max(0.0, room_.yMin - box.yMin) - std::max(0.0, box.yMax - room_.yMax);
}

void CombinationScene::addPartType(Tray& tray, const std::string& name) {
    // Taken before the push_back below, so it is the index that this type is about to get.
    const int type = static_cast<int>(types_.size());
    AttachmentPicker& picker =
        tray.addTab(name, {.roleName = roleName_,
                           .variants = combinationInfo_.data().bones[type],
                           .partials = getTargetPartials(combinationInfo_, name),
                           .newCopy = [this, type](DisplayObject& cell) { return beginDrag(type, cell); }});
    picker.dragEnded.add([this](DisplayObject&) { drop(); });
    types_.push_back({name, &picker});
}

Bounds CombinationScene::landingPlace(const SpinePartialRender& role, const std::vector<Partial>&) const {
    return role.contentBounds();
}

// False also for a bone that no part type covers.
bool CombinationScene::isUntouched(const Bone& bone) const {
    return std::ranges::any_of(types_, [&](const PartType& type) {
        const std::vector<Partial> partials = getTargetPartials(combinationInfo_, type.name);
        return !type.wasDropped &&
               std::ranges::any_of(partials, [&](const Partial& each) { return each.covers(bone); });
    });
}

// --- Dragging

Ref<DisplayObject> CombinationScene::beginDrag(int type, DisplayObject& cell) {
    // Holds also while a refused copy still flies back, since drag_ is emptied only by its
    // endDrag().
    if (drag_) return nullptr;
    CombinationKey combination = combinationMgr_.currentCombinationKey();
    // The current character with one entry exchanged: from {a1, b1}, pulling b2 gives {a1, b2}.
    // The copy is built from the skeleton of that whole combination but shows just the parts of
    // its own type.
    combination[type] = cell.name;
    const SkeletonFile file = combinationInfo_.createCombinedJsonFile(combination);
    const auto copy = createIn<SpinePartialRender>(
        *this, file.path, PartialRenderOptions{getTargetPartials(combinationInfo_, types_[type].name)});
    copy->name = "dragged";
    copy->centreContents();
    copy->scale(combinationMgr_.role()->xScale, combinationMgr_.role()->yScale);
    // Set before updateCells(), which reads it to hide the cell that was pulled.
    drag_ = Drag{type, &cell, std::move(combination), file, copy};
    updateCells();
    return copy;
}

// Expects a drag in progress. A copy let go over the list or off the screen vanishes at once, one
// that misses the landing place flies back to its cell, and one that hits it counts as dropped.
void CombinationScene::drop() {
    SpinePartialRender& copy = *drag_->copy;
    PartType& type = types_[drag_->type];
    // From here the copy is moved by transitions, so the finger must no longer move it.
    component::remove<component::Draggable>(copy);

    Bounds aboveList = screen().bounds();
    aboveList.yMax = type.picker->picker().contentBounds().yMin;
    // Tests the copy's origin, which centreContents() has put in its middle, with one unit of
    // tolerance at the borders.
    if (!inset(aboveList, -1).contains(copy.localToContent({}))) return endDrag();
    const std::vector<Partial> parts = getTargetPartials(combinationInfo_, type.name);
    if (!copy.contentBounds().meets(landingPlace(*combinationMgr_.role(), parts))) return flyBack();
    type.wasDropped = true;
    dressRole(*combinationMgr_.role());
    if (std::ranges::all_of(types_, &PartType::wasDropped)) onEveryTypeDropped();
    // The variant that the character already wears: there is nothing to morph, but its type now
    // counts as dropped, so its cell stays hidden after endDrag().
    if (drag_->combination == combinationMgr_.currentCombinationKey()) return endDrag();
    morph();
}

void CombinationScene::flyBack() {
    const Vec2 home = contentToLocal(drag_->cell->localToContent({}));
    owner_.transMgr.add(drag_->copy,
                        {.time = flyBackTime, .x = home.x, .y = home.y, .onComplete = [this] { endDrag(); }});
}

void CombinationScene::morph() {
    // Emptied at once, so that the next variant can be pulled while this morph still runs. The
    // local copy keeps what the rest needs.
    const Drag drag = *std::exchange(drag_, std::nullopt);
    const Ref<SpinePartialRender> oldRole = combinationMgr_.role(), newRole = createRole(drag.file.path);
    // At the old role's index, so that the new one gets its depth.
    insert(indexOf(oldRole.get()), newRole);
    newRole->scale(oldRole->xScale, oldRole->yScale);
    placeRole(*newRole);
    dressRole(*newRole);
    // Invisible but already scaled and placed, because the morph reads its goals from this role.
    newRole->isVisible = false;
    // Before updateCells(), which takes the new key from the manager.
    combinationMgr_.setTarget(newRole, drag.combination);

    // Holds both roles by reference count, so neither depends on the manager still following it
    // when the morph ends.
    const auto exchange = [oldRole, newRole] {
        oldRole->removeSelf();
        newRole->isVisible = true;
    };
    const Morphing change{.oldRole = oldRole,
                          .newRole = newRole,
                          .draggedItem = drag.copy,
                          .changed = getTargetPartials(combinationInfo_, types_[drag.type].name),
                          .onComplete = exchange};
    change.start(owner_.transMgr);
    updateCells();
    onComplete.emit();
}

// Takes the drag out first; updateCells() then finds none and shows the cell again, unless its
// variant is now on the character and its type was dropped.
void CombinationScene::endDrag() {
    std::exchange(drag_, std::nullopt)->copy->removeSelf();
    updateCells();
}

void CombinationScene::updateCells() {
    std::vector<std::string> hidden;
    // Suppose the character is {a1, b2} and just the second type was dropped: b2 is hidden, a1 is
    // not. While a3 is being pulled, a3 is hidden as well.
    for (std::size_t i = 0; i < types_.size(); ++i)
        if (types_[i].wasDropped) hidden.push_back(combinationMgr_.currentCombinationKey()[i]);
    if (drag_) hidden.push_back(drag_->cell->name);
    for (const PartType& type : types_) type.picker->hideCells(hidden);
}

}  // namespace ruxi::morphing
