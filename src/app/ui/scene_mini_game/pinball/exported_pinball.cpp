/*
 * Turns an exported level into a table for the Pinball base. buildTable() loads the level first,
 * because the plunger, the bumpers, the watch and the returned parts are all looked up in loader_
 * by name. Parts that the game can't do without go through required(), which throws; the groups of
 * bumpers and targets and the watch may be absent.
 */
#include "app/ui/scene_mini_game/pinball/exported_pinball.h"

#include "engine/base/random.h"
#include "engine/display/image.h"
#include "levels/exports/godot_loader.h"
#include "lib/system/screen.h"

namespace ruxi::mini_game {

namespace {

using levels::LevelPiece;

// Names the table and the object in the error, so a faulty export shows itself at the lookup and
// not later as a null reference.
template <class T>
Ref<T> required(const Ref<T>& found, const LevelPiece& table, const std::string& name) {
    if (!found) throw ProgramError("the table " + table.levelFile() + " lacks \"" + name + "\"");
    return found;
}

// A missing group counts as an empty one, so a table may do without rubbers, bolts or colours.
std::vector<Ref<DisplayObject>> childrenOf(const Ref<Group>& group) {
    return group ? group->children() : std::vector<Ref<DisplayObject>>{};
}

}  // namespace

ExportedPinball::ExportedPinball(const MachineSetup& setup)
    : ExportedPinball(setup, random().whole(1, tableCount)) {}

Pinball::Table ExportedPinball::buildTable() {
    loadTable();
    plunger_.emplace(sprite("stick"), *sprite("stick-cover"), scene_.timerMgr);
    initCollidedObjects();
    initWatch();
    // The gate's tolerance of 220.0 / 60 is about 3.7 degrees, so of its 90 degrees it counts as
    // open from about 86.3.
    return {.stick = sprite("stick"),
            .laneEnd = sprite("ball_detector")->contentBounds().yMin,
            .bottomY = sprite("outline-cover")->contentBounds().yMin,
            .leftPivot = joint("left_control"),
            .rightPivot = joint("right_control"),
            .gate = {{sprite("cover"), joint("cover_joint")}, 220.0 / 60},
            .eyePlaces = {addPlace("eyes", "eye1"), addPlace("eyes", "eye2")},
            .eyeFolder = "assets/levels/godot/game/pinball/",
            .scorePlace = addPlace("mouth_group", "score"),
            .scoreHeight = sprite("score")->height(),
            .mouthLine = sprite("line"),
            .pointsPerHit = 10};
}

void ExportedPinball::loadTable() {
    loader_ =
        new levels::GodotLoader("assets/levels/export/pinball" + std::to_string(tableNumber_) + ".json");
    insert(loader_->view());
    // On a tall screen the table stands on the lower edge of the content area.
    const Screen area = screen();
    // The y passed on is that of the table's middle. With H = 1000, RH = 1200 and a table 1100
    // high, it is 1000 - 550 = 450, which puts the lower edge at 1000. On a screen that isn't
    // taller than the content area, the table is centred.
    const double height = std::min(loader_->view()->contentHeight(), area.RH);
    loader_->addPhysics(area.CX, area.RH > area.H ? area.H - height / 2 : area.CY);
}

void ExportedPinball::initCollidedObjects() {
    for (const Ref<DisplayObject>& child : childrenOf(loader_->batchWithUniqueName("rubber"))) {
        // The longer prefixes are tested first, since "rubber-y1" also starts with "rubber" and
        // would otherwise be squashed both ways. What has none of these names is a plain target,
        // even in this group.
        if (child->name.starts_with("rubber-y"))
            addBumper(child, squashUpright);
        else if (child->name.starts_with("rubber-x"))
            addBumper(child, squashSideways);
        else if (child->name.starts_with("rubber"))
            addBumper(child, squashBoth);
        else
            addTarget(child);
    }
    for (const char* group : {"bolts", "color"})
        for (const Ref<DisplayObject>& child : childrenOf(loader_->batchWithUniqueName(group)))
            addTarget(child);
}

void ExportedPinball::initWatch() {
    const Ref<Group> group = loader_->batchWithUniqueName("watch_group");
    const Ref<DisplayObject> watch = LevelPiece::childWithUniqueName(group, "watch"),
                             pointer = LevelPiece::childWithUniqueName(group, "pointer");
    // Without both parts watch_ stays empty, and update() passes over it. A table that has both
    // must also have the joint, or joint() throws.
    if (!watch || !pointer) return;
    // watch_ is filled before the target is added, because the hit callback uses it unchecked.
    watch_.emplace(MotorArm{pointer, joint("watch_joint")});
    addTarget(watch, [this] { watch_->speedUp(); });
}

Ref<DisplayObject> ExportedPinball::createBall(const std::string& picture) {
    const Ref<DisplayObject> start = sprite("ball_start");
    // The ball joins the parent of its start mark, so the mark's x and y hold for it unchanged.
    const Ref<Image> ball = createIn<Image>(*start->parent(), picture, start->x, start->y);
    // A copy of the settings of the table's own "ball" sprite, which serves as the pattern.
    // Changing the type to dynamic in the copy leaves the pattern as it was.
    levels::PhysicProperties properties = levels::levelObject(sprite("ball"))->physicProperties.value();
    properties.objectType = physics::BodyType::dynamic;
    levels::createPhysicObject(*ball, properties);
    return ball;
}

void ExportedPinball::update() {
    Pinball::update();
    if (watch_) watch_->update();
}

Ref<DisplayObject> ExportedPinball::sprite(const std::string& name) const {
    return required(loader_->spriteWithUniqueName(name), *loader_, name);
}

Ref<physics::Joint> ExportedPinball::joint(const std::string& name) const {
    const levels::LevelJoint* entry = loader_->jointWithUniqueName(name);
    // A name that isn't there and an entry that holds no joint end in the same error.
    return required<physics::Joint>(entry ? entry->joint : nullptr, *loader_, name);
}

// The mark's x and y are taken over as they stand, so the mark has to share the group's
// coordinates.
Ref<Group> ExportedPinball::addPlace(const std::string& group, const std::string& mark) const {
    const Ref<DisplayObject> place = sprite(mark);
    return createIn<Group>(*required(loader_->batchWithUniqueName(group), *loader_, group), place->x,
                           place->y);
}

}  // namespace ruxi::mini_game
