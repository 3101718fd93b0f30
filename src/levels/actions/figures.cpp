/*
 * Puts animated roles in the place of level objects and plays their animations. The first `spine`
 * order on an object makes or takes over a role, fits it to the object, moves the object's orders
 * to it and makes it the action's target; later orders on that role only change what it plays.
 * Each role is recorded in the context's spineObjects under its id, through which it is paused,
 * stopped and cleared. The replacement has to be complete before the animation starts, because the
 * target is looked up again in between.
 */
#include "engine/base/error.h"
#include "levels/actions/action_table.h"
#include "levels/runtime/custom_class_parser.h"
#include "levels/runtime/helper.h"
#include "levels/runtime/order_string.h"
#include "levels/runtime/role_body.h"
#include "lib/graphics/display.h"
#include "lib/system/split.h"

namespace ruxi::levels {

namespace {

// Passes the context's removal, pause and stop on to a role. The `disappear` order also reaches
// the role through this record.
class RoleRecord : public LevelPart {
  public:
    explicit RoleRecord(Ref<Role> role) : role_(std::move(role)) {}

    void removeSelf() override { role_->clear(); }
    void setPaused(bool isPaused) override { isPaused ? role_->onGamePause() : role_->onGameResume(); }
    void stopUpdate() override { role_->stopUpdate(); }

  private:
    Ref<Role> role_;
};

// Without the orders that must not run a second time, for the role. Those nested in braces stay.
std::string withoutFigureOrders(std::string orders) {
    // White space goes everywhere, within values too. Each order that is kept gets its semicolon
    // back, so the result can be parsed like the original text.
    std::erase_if(orders, [](unsigned char letter) { return std::isspace(letter); });
    std::string kept;
    for (const std::string_view order : splitOrders(orders)) {
        const std::string name = readOrder(order).name;
        if (name != "spine" && name != "place_pintamo" && name != "pintamo_complete")
            kept += std::string(order) + ";";
    }
    return kept;
}

// From "{walk=wave,wave=walk}".
SpineAnimation::Exceptions mixExceptionsIn(const std::string& list) {
    SpineAnimation::Exceptions pairs;
    for (const std::string& pair : namesIn(list))
        if (const std::vector<std::string> names = splitText(pair, '='); names.size() == 2)
            pairs.emplace_back(names[0], names[1]);
    return pairs;
}

// From a list with x, y, half width and half height for each.
std::vector<physics::BoxShape> boxesIn(const std::string& list) {
    std::vector<double> numbers;
    // A word that is no number counts as 0 instead of being dropped, which would shift all later
    // numbers into the wrong box.
    for (const std::string& word : namesIn(list)) numbers.push_back(Value(word).toNumber().value_or(0));
    std::vector<physics::BoxShape> boxes;
    // From 10, 20, 30, 40 comes a box with half width 30 and half height 40 around the point 10,
    // 20. Left-over numbers are ignored: six make one box. The sum stands on the left because
    // size() - 3 would wrap around for a shorter list.
    for (std::size_t i = 0; i + 3 < numbers.size(); i += 4)
        boxes.push_back({numbers[i + 2], numbers[i + 3], {numbers[i], numbers[i + 1]}});
    return boxes;
}

std::optional<physics::BodyType> bodyTypeOf(const Action& action) {
    const std::string name = action.text("physics");
    // "none" gives an empty result, which means no body at all. An unknown word throws.
    if (name == "none") return {};
    if (name == "static") return physics::BodyType::fixed;
    if (name == "kinematic") return physics::BodyType::kinematic;
    if (name == "dynamic") return physics::BodyType::dynamic;
    throw ProgramError("physics " + name + " is no body type, target=" + uniqueNameOf(action.target));
}

// Turned, mirrored and at most as wide as the object, on its lower edge. Sizes are taken on the stage,
// where no camera zooms.
void standIn(Role& role, DisplayObject& object, double scale) {
    // A mirrored object has a negative scale, so the sign is dropped for the size: width 100 at
    // scale -2 counts as 200. The sign comes back further down, on the role and not on its spine,
    // whose scale the fitting has set.
    const Vec2 size{object.width() * std::abs(object.xScale), object.height() * std::abs(object.yScale)};
    stage().insert(&role);
    role.spine->rotate(object.rotation);
    zoomObject(*role.spine, size, ZoomMode::clampToWidth);
    role.spine->scale(scale, scale);
    role.scale(object.xScale < 0 ? -1 : 1, object.yScale < 0 ? -1 : 1);
    role.isVisible = true;
    role.x = object.x;
    // Moves the role down by half the difference in height, so that the lower edges meet. An
    // object 200 high and a role 120 high give 40: both then end 100 below the object's centre.
    role.y = object.y + (size.y - role.contentHeight()) / 2;
    // Taking the object's own index keeps the drawing order. The object stays, hidden, and its
    // body becomes a sensor, so that it no longer pushes against the role or anything else.
    object.parent()->insert(object.parent()->indexOf(&object), &role);
    object.isVisible = false;
    if (const Ref<physics::Body> body = physics::bodyOf(object)) body->setSensor(true);
}

void replaceByRole(LevelContext& ctx, Action& action) {
    const Ref<DisplayObject> object = action.target;
    // Read before anything is changed, so a wrong word in `physics` throws while the object is
    // still whole.
    const std::optional<physics::BodyType> bodyType = bodyTypeOf(action);
    // A role handed over in `ext_role` is used as it is; only without one is a new role made from
    // `name`.
    Ref<Role> role = action.extension["ext_role"].object().as<Role>();
    if (!role)
        role = newRole({ctx.host->name, ctx}, stage(), action.text("name"), 1,
                       mixExceptionsIn(action.text("mixException")));
    ctx.spineObjects.add(new RoleRecord(role), role->idText());
    standIn(*role, *object, action.number("scale"));
    role->takeOver(object);
    if (role->loaderID) role->loaderID->replaceSprite(object, role);
    // Comes after standIn(), when the role has its final place and size. It is skipped for "none"
    // and in a host without physics.
    if (bodyType && ctx.host->hasPhysics)
        addRoleBody(*role, {.type = *bodyType,
                            .boxes = boxesIn(action.extension["ext_grids"].toText()),
                            .isTraced = action.extension["is_spine_physics"].toFlag().value_or(false)});
    role->watchScreen(action.flag("autoPath"));

    // The orders are cut before parseAndRegister() below gets the role, or the order that is
    // running now would be started again for it.
    for (auto& [key, orders] : role->lhUserCustomInfo)
        if (key == "onLoad") orders = withoutFigureOrders(orders);
    // From here on the role is the target. spine() relies on this when it looks for the role to
    // animate.
    action.target = role;
    ctx.parser().clearSignal(object);
    ctx.parser().replaceTarget(object, role);
    ctx.parser().parseAndRegister({role});
}

void playAnimation(LevelContext& ctx, Action& action, Role& role) {
    const int track = static_cast<int>(action.number("track"));
    const std::string animation = action.text("play"), after = action.text("after");
    // An empty `play` clears the track. An animation that already runs there is left alone, so
    // repeating an order neither restarts it nor applies new options.
    if (animation.empty()) return role.spine->state.clearTrack(track);
    if (role.spine->getCurrentName(track) == animation) return;

    const PlayOptions last{.loop = action.flag("loops"), .timeScale = action.number("timeScale")};
    PlayOptions first = last;
    // With something to play afterwards, the first animation must not loop, or its turn would not
    // end. `last` keeps the loop as ordered: with `loops` on, "jump" followed by "walk" jumps once
    // and then walks on and on.
    first.loop &= after.empty();
    first.onComplete = [ctx = Ref(&ctx), orders = action.properties["onComplete"], &role, after, last,
                        track](TrackEntry&) {
        // The orders may remove the role, so a reference keeps it alive until the test below. A
        // removed role gets no further animation.
        const Ref<Role> alive = &role;
        parseAndRun(*ctx, orders, alive);
        if (!role.isRemoved()) role.playAnim(after, last, track);
    };
    role.playAnim(animation, first, track);
}

void spine(LevelContext& ctx, Action& action) {
    if (!action.target->parent()) return;
    if (!roleOf(action.target)) replaceByRole(ctx, action);
    // Looked up anew, since replaceByRole() has changed the target and the orders registered there
    // may already have removed the role.
    if (const Ref<Role> role = roleOf(action.target); role && !role->isRemoved())
        playAnimation(ctx, action, *role);
}

}  // namespace

ActionTypes figureActions() {
    return {
        {"spine",
         Listed::inVocabulary,
         {textProperty("name"), textProperty("play"), textProperty("after"), textProperty("mixException"),
          flagProperty("mix", false), numberProperty("track", 0, 0, 10000),
          numberProperty("timeScale", 1, 0, 10), numberProperty("scale", 1, 0, 100),
          textProperty("physics", "none"), flagProperty("loops", true), flagProperty("autoPath", false),
          textProperty("onComplete", "", 1, 100000)},
         runs(spine)},
    };
}

}  // namespace ruxi::levels
