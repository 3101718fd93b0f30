// Actions that break objects into pieces.

#include "engine/base/random.h"
#include "levels/actions/action_table.h"
#include "levels/actions/body_lookup.h"
#include "levels/destruction/destructible_group.h"

namespace ruxi::levels {

namespace {

// What a context knows of an object that can be broken. The pieces go with it.
class Destructible : public LevelPart {
  public:
    // mark files the record under this key and command looks it up by the same one, so both
    // actions must have the same target.
    static std::string keyOf(const Action& action) { return action.target->idText() + " destructible"; }

    std::optional<DestructibleParams> params;  // until the pieces are built
    Ref<DestructibleGroup> group;              // from then until they are cleared

    // The params are used up here: a second call does nothing until mark sets them again. replace
    // may give null, and then group is empty and the object counts as having no pieces.
    void createDestruction(const Ref<DisplayObject>& object, LevelContext& context) {
        if (!params) return;
        group = DestructibleGroup::replace(object, *std::exchange(params, std::nullopt), context.transMgr);
        if (group) built_.push_back(group);
    }
    void removeSelf() override {
        // built_ still holds the pieces that a clear has dropped from group, so they go as well.
        // It is emptied first, so a second call finds nothing.
        for (const Ref<DestructibleGroup>& pieces : std::exchange(built_, {})) pieces->removeSelf();
    }

  private:
    std::vector<Ref<DestructibleGroup>> built_;
};

// A record that exists is kept and given new params, so marking again lets the object be broken
// again, while pieces built before stay in the record.
void mark(LevelContext& context, Action& action) {
    const std::string key = Destructible::keyOf(action);
    if (!context.enterFrames.find(key)) context.enterFrames.add(new Destructible, key);
    context.enterFrames.find<Destructible>(key)->params =
        DestructibleParams{.detachable = action.flag("detachable"),
                           .gridW = action.number("gridW"),
                           .isSolid = action.number("filterType") == 1,
                           .bodyType = bodyTypeNamed(action.text("bodyType")),
                           .density = action.number("density")};
}

void blast(DestructibleGroup& group, const Action& action) {
    const std::string centreName = action.text("blastCenter");
    Vec2 centre = centreName.empty() ? group.contentToLocal(group.contentBounds().centre())
                                     : placeOf(action.require(centreName));
    double strength = action.number("impulse");
    // An impulse of 1000 becomes 600 to 1200, in steps of 100, and the centre shifts by up to 60
    // on each axis, in steps of 3.
    if (action.flag("random")) {
        const auto stray = [] { return random().whole(-20, 20) * 3.0; };
        strength *= random().whole(6, 12) * 0.1;
        centre = centre + Vec2{stray(), stray()};
    }
    group.blast(centre, strength);
}

void command(LevelContext& context, Action& action) {
    const Ref<Destructible> record = context.enterFrames.find<Destructible>(Destructible::keyOf(action));
    // Nothing happens unless destructible has run on this target before.
    if (!record) return;
    const std::string state = action.text("state");
    const auto hasPieces = [&] { return record->group && !record->group->isRemoved(); };
    // A blast on an unbroken object builds the pieces and then goes on to the blast below.
    // hasPieces is asked afresh each time, since this step may change the answer.
    if (state == "create" || (state == "blast" && !hasPieces()))
        record->createDestruction(action.target, context);
    if (!hasPieces()) return;
    if (state == "blast") blast(*record->group, action);
    if (state == "remove_physics") record->group->removePhysics();
    // The record lets go of the pieces, so a later command finds none; to break the object again
    // it must be marked anew.
    if (state == "clear") std::exchange(record->group, {})->dispear();
}

// Damages what a body hits, up to a number: a piece breaks off, and a level object whose mark
// "damageHandler" holds a function has that called.
class Wrecker : public LevelPart {
  public:
    Wrecker(LevelContext& context, DisplayObject& body, double count)
        : context_(context),
          hitsLeft_(count),
          collisions_(
              physics::collisionsOf(body).subscribe([this](const physics::Collision& hit) { onHit(hit); })) {}

    void removeSelf() override { collisions_.reset(); }

  private:
    static constexpr double strength = 10000;
    static constexpr std::string_view handlerMark = "damageHandler", wasHitMark = "_damageHandlerFlag";

    void onHit(const physics::Collision& hit) {
        // The phase comes first because claimHit marks the object as hit. Only claimed hits count.
        if (hit.phase != physics::CollisionPhase::began || !claimHit(hit.other)) return;
        // The damage runs from a timer, after this event, and doesn't capture the wrecker, so it
        // still comes when the last hit has ended the subscription.
        context_.timerMgr.setTimeout(1, [victim = hit.other, body = hit.target] { damage(victim, body); });
        // A count of 1 ends after the first claimed hit, and so does 0.
        if (--hitsLeft_ <= 0) removeSelf();
    }

    // Returns whether the object can be damaged, which happens once at most, by whichever body.
    static bool claimHit(const Ref<DisplayObject>& object) {
        if (const Ref<DestructiblePiece> piece = object.as<DestructiblePiece>())
            return piece->isDestructiblePiece && !std::exchange(piece->wasHit, true);
        LevelObject* fields = levelObject(object);
        if (!fields || !fields->marks[handlerMark].function() || !fields->marks[wasHitMark].isNone())
            return false;
        fields->marks.set(wasHitMark, true);
        return true;
    }

    static void damage(const Ref<DisplayObject>& victim, const Ref<DisplayObject>& body) {
        if (victim->isRemoved()) return;
        if (const LevelObject* fields = levelObject(victim)) {
            // A copy, since the handler may change the marks.
            if (const Value handler = fields->marks[handlerMark]; handler.function()) (*handler.function())();
            return;
        }
        // A victim without level fields got past claimHit only as a piece.
        const Ref<DestructiblePiece> piece = victim.as<DestructiblePiece>();
        auto* group = dynamic_cast<DestructibleGroup*>(piece->parent());
        if (!group || !piece->isDestructiblePiece) return;
        group->checkConnection(piece);
        // The body's place is read now, not at the moment of the hit.
        piece->pushAwayFrom(placeOf(body), strength);
    }

    LevelContext& context_;
    double hitsLeft_;
    Subscription collisions_;
};

// No key is given, so running the action again adds a second wrecker with its own count.
void addDamage(LevelContext& context, Action& action) {
    if (!action.target->isRemoved())
        context.enterFrames.add(new Wrecker(context, *action.target, action.number("count")));
}

}  // namespace

ActionTypes breakingActions() {
    using enum Listed;
    return {
        {"destructible",
         outside,
         {flagProperty("detachable", true), numberProperty("gridW", 64, 0, 1000),
          numberProperty("filterType", 1, 0, 1000), textProperty("bodyType", "static", 0, 1000),
          numberProperty("density", 10, 0, 1000)},
         runs(mark)},
        {"destructible_mgr",
         outside,
         {textProperty("state", "clear", 0, 1000), textProperty("blastCenter", "", 0, 1000),
          numberProperty("impulse", 1000, 0, 1000000), flagProperty("random", true)},
         runs(command)},
        {"add_damage_collision", outside, {numberProperty("count", 1, 0, 1000)}, runs(addDamage)},
    };
}

}  // namespace ruxi::levels
