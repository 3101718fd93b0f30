/*
 * Turns the order texts of level objects into actions and connects them to what sets them off.
 * parse() goes through an object's keys, and parseKey() prepares the source, creates the actions
 * and lets them listen at the context's signal hub. Contacts, touches, buttons, counters and the
 * car then emit triggers into that hub; load orders bypass it and run straight from
 * parseAndRegister(). The entries in `parsed_` hold the actions, subscriptions and counter values
 * until removeSelf(), and the other methods look objects up there.
 */
#include "levels/runtime/custom_class_parser.h"

#include "engine/time/frames.h"
#include "levels/runtime/helper.h"
#include "levels/runtime/order_string.h"
#include "lib/system/logger.h"
#include "lib/ui/component/button.h"

namespace ruxi::levels {

namespace {

constexpr double carTriggerDelay = 20;

// What fires a trigger. Those without a source are emitted by actions and games.
enum class Source { none, load, car, namedObject, touch, button, counter };

// A missing side means any side. A misspelt one must not mean the same, so it becomes `unknown`,
// which is none of the sides that fireCarTriggers() names.
Side sideNamed(const std::optional<std::string>& name) {
    if (!name) return Side::any;
    constexpr std::pair<std::string_view, Side> sides[] = {
        {"left", Side::left}, {"right", Side::right}, {"top", Side::top}, {"bottom", Side::bottom}};
    for (const auto& [word, side] : sides)
        if (word == *name) return side;
    return Side::unknown;
}

// Removes blanks everywhere, also inside names and values: "a b" becomes "ab".
std::string withoutBlanks(std::string text) {
    std::erase_if(text, [](char letter) { return letter == ' ' || (letter >= '\t' && letter <= '\r'); });
    return text;
}

void executeAll(const std::vector<Ref<Action>>& actions) {
    for (const Ref<Action>& action : actions) action->execute();
}

}  // namespace

struct CustomClassParser::Key {
    std::string_view name;
    TriggerKind kind;
    Source source;
};

// Keys ending in 1 share the kind of their twin, so an object can have two sets of orders for one
// event, such as one for each side. The order of the rows is the order in which an object's keys
// are parsed; counters() relies on the two counter rows being neighbours.
const CustomClassParser::Key CustomClassParser::keys[] = {
    {"onLoad", TriggerKind::load, Source::load},
    {"setTag", TriggerKind::setTag, Source::none},
    {"onRoleCollied", TriggerKind::collide, Source::car},
    {"onRoleCollied1", TriggerKind::collide, Source::car},
    {"onCarEnd", TriggerKind::collideEnded, Source::car},
    {"onCarEnd1", TriggerKind::collideEnded, Source::car},
    {"onRepeatableCollided", TriggerKind::repeatableCollide, Source::car},
    {"onRepeatableCollided1", TriggerKind::repeatableCollide, Source::car},
    {"onReCarEnd", TriggerKind::repeatableCollideEnded, Source::car},
    {"onReCarEnd1", TriggerKind::repeatableCollideEnded, Source::car},
    {"onCollidedWith", TriggerKind::collideWithBegan, Source::namedObject},
    {"onCollidedWithEnded", TriggerKind::collideWithEnded, Source::namedObject},
    {"onRptCollidedWith", TriggerKind::repeatableCollideWithBegan, Source::namedObject},
    {"onRptCollidedWithEnded", TriggerKind::repeatableCollideWithEnded, Source::namedObject},
    {"onTouch", TriggerKind::touch, Source::touch},
    {"onButtonPress", TriggerKind::buttonPress, Source::button},
    {"onButtonRelease", TriggerKind::buttonRelease, Source::button},
    {"onPlayerTrigger", TriggerKind::playerTrigger, Source::none},
    {"onCamera", TriggerKind::camera, Source::none},
    {"onCounter", TriggerKind::counter, Source::counter},
    {"onRptCounter", TriggerKind::repeatableCounter, Source::counter},
};

void CustomClassParser::parseAndRegister(const std::vector<Ref<DisplayObject>>& objects) {
    if (ctx_.isRemoved()) return;
    // Load orders may remove the level, and this parser must outlast the loop.
    const Ref<LevelContext> alive = &ctx_;
    // All objects are parsed before the first load order runs, so that such an order finds the
    // listeners and counters of later objects in place.
    for (const Ref<DisplayObject>& object : objects) parse(object);
    // Not through the hub, which would catch their errors.
    for (const Ref<DisplayObject>& object : objects) {
        // Looked up afresh each time, since an earlier load order may have emptied `parsed_` or
        // cancelled this object's load through clearSignal().
        const auto found = parsed_.find(object.get());
        // The flag is cleared before the orders run, so they run once even if the same object is
        // passed in again.
        if (found != parsed_.end() && std::exchange(found->second.awaitsLoad, false))
            executeAll(actionsOf(object, "onLoad"));
    }
}

void CustomClassParser::registerWithCar(const std::vector<Ref<DisplayObject>>& objects) {
    // Subscribed before parsing, so contacts caused by load orders are not missed. Sub-levels need
    // no subscription of their own, because onCarCollision() hands each contact down to them.
    carCollisions_ = ctx_.car->collided.subscribe(
        [this, &car = *ctx_.car](const physics::Collision& collision) { onCarCollision(collision, car); });
    parseAndRegister(objects);
}

void CustomClassParser::parse(const Ref<DisplayObject>& object) {
    const LevelObject* fields = levelObject(object);
    // An object is parsed once; a second time would double its listeners.
    if (!fields || parsed_.contains(object.get())) return;
    // A document lists all keys of an object, most of them empty.
    std::vector<const CustomInfo::value_type*> given;
    for (const auto& entry : fields->lhUserCustomInfo)
        if (!entry.second.empty()) given.push_back(&entry);
    if (given.empty()) return;

    Parsed& parsed = parsed_[object.get()];
    parsed.object = object;
    // The table leads, not the object's own list, which makes the order of listeners independent
    // of how the level data is sorted.
    for (const Key& key : keys)
        for (const auto* entry : given)
            if (entry->first == key.name) parseKey(parsed, key, withoutBlanks(entry->second));
}

void CustomClassParser::parseKey(Parsed& parsed, const Key& key, std::string orders) {
    Trigger trigger{parsed.object, key.kind};
    switch (key.source) {
        case Source::none:
            break;
        case Source::load:
            parsed.awaitsLoad = true;
            break;
        case Source::car:
            trigger.side = sideNamed(takeControlItem(orders, "from"));
            // All car keys of an object share one counter, because they watch the same contacts.
            parsed.carContacts = ContactCounter();
            // Gathered with |=, so that a later key of another kind does not clear what an earlier
            // one has set.
            parsed.awaitsCarStart |= key.kind == TriggerKind::collide;
            parsed.awaitsCarEnd |= key.kind == TriggerKind::collideEnded;
            break;
        case Source::namedObject:
            watchNamedObject(parsed, trigger, takeControlItem(orders, "with").value_or(""));
            break;
        case Source::touch:
            watchTouch(parsed, trigger);
            break;
        case Source::button:
            watchButton(parsed, trigger);
            break;
        case Source::counter:
            // Without a value nothing is watched, though the actions are still created and listen
            // for the trigger.
            if (const auto awaited = takeControlItem(orders, "value"))
                watchCounter(parsed, trigger, *awaited);
            break;
    }
    std::vector<Ref<Action>> actions = createActions(ctx_, orders, parsed.object);
    // The listener copies the list but shares the actions themselves, so a target changed by
    // replaceTarget() also holds for orders set off from here.
    if (key.source != Source::load) ctx_.customSignal.listen(trigger, [actions] { executeAll(actions); });
    parsed.actions.emplace_back(key.name, std::move(actions));
}

void CustomClassParser::watchNamedObject(Parsed& parsed, const Trigger& trigger, const std::string& name) {
    // The other object must exist by now; one that is created later is not found.
    const Ref<DisplayObject> other = findLevelObject(ctx_, name, pieceOf(parsed.object));
    if (!other)
        throw ProgramError("OnCollidedWith target " + name + " not exist in " + levelNameOf(parsed.object));
    using enum TriggerKind;
    const bool isEnd = trigger.kind == collideWithEnded || trigger.kind == repeatableCollideWithEnded;
    const bool isOnce = trigger.kind == collideWithBegan || trigger.kind == collideWithEnded;
    const ContactWatch watch{parsed.object, other,
                             isEnd ? physics::CollisionPhase::ended : physics::CollisionPhase::began,
                             !isOnce};
    // The subscription lives in the entry of the object, so the contacts are watched until that
    // entry goes.
    parsed.sources.push_back(
        watchContacts(ctx_, watch, [this, trigger] { ctx_.customSignal.emit(trigger); }));
}

void CustomClassParser::watchTouch(Parsed& parsed, const Trigger& trigger) {
    parsed.touchListener =
        parsed.object->addTouchListener([this, trigger, isSpent = false](TouchEvent& event) mutable {
            // The phase is tested first, so that only a beginning touch uses up the single shot.
            if (event.phase == TouchPhase::began && !std::exchange(isSpent, true))
                ctx_.customSignal.emit(trigger);
            return false;
        });
}

void CustomClassParser::watchButton(Parsed& parsed, const Trigger& trigger) {
    const Ref<component::Button> button = component::add<component::Button>(*parsed.object);
    const auto fire = [this, trigger](TouchEvent&) {
        // During a pause the trigger is handed to a timer that is paused at once, so it waits for
        // the context's timers to go on instead of being lost.
        if (!ctx_.paused) return ctx_.customSignal.emit(trigger);
        // A finger that was on the button before the pause can still be lifted during it.
        ctx_.timerMgr.setTimeout(1, [this, trigger] { ctx_.customSignal.emit(trigger); })->pause();
    };
    if (trigger.kind == TriggerKind::buttonPress) {
        parsed.sources.push_back(button->onPress.subscribe(fire));
        return;
    }
    // Either signal counts as letting go, so both fire the same trigger.
    parsed.sources.push_back(button->onRelease.subscribe(fire));
    parsed.sources.push_back(button->onEnsure.subscribe(fire));
}

void CustomClassParser::watchCounter(Parsed& parsed, const Trigger& trigger, const std::string& awaited) {
    // Both counter keys of an object share this value, and `counters_` keeps a pointer to it, so
    // the entry must stay where it is while it is watched. The count starts at 0, so an awaited 0
    // matches at the first check.
    parsed.counterValue = 0;
    // What is no number matches nothing.
    counters_.push_back({trigger, &*parsed.counterValue, Value(awaited).toNumber().value_or(std::nan(""))});
    // One subscription serves all counters.
    if (!everyTick_.isActive())
        everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { checkCounters(); });
}

// Compares once a frame and only for equality: a counter that goes from 2 to 4 between two checks
// passes an awaited 3 unnoticed. A repeatable counter fires in every frame in which its value
// still matches, the other kind leaves the list at its first match.
void CustomClassParser::checkCounters() {
    if (ctx_.paused) return;
    // Triggers are collected first and emitted afterwards, because their orders may add or clear
    // counters, which must not happen while the list is being walked.
    std::vector<Trigger> due;
    std::erase_if(counters_, [&](const Counter& counter) {
        if (*counter.value != counter.awaited) return false;
        if (counter.trigger.object->isRemoved()) return true;
        due.push_back(counter.trigger);
        return counter.trigger.kind == TriggerKind::counter;
    });
    // An order may remove the level; the reference keeps the context for the remaining triggers.
    const Ref<LevelContext> ctx = &ctx_;
    for (const Trigger& trigger : due) ctx->customSignal.emit(trigger);
}

void CustomClassParser::onCarCollision(const physics::Collision& collision, const Vehicle& car) {
    for (const Ref<LevelContext>& subLevel : ctx_.subLevels())
        subLevel->parser().onCarCollision(collision, car);
    const auto found = parsed_.find(collision.other.get());
    if (found == parsed_.end()) return;
    Parsed& parsed = found->second;
    // The car touches with many fixtures; only the first contact and the end of the last get
    // through.
    if (parsed.carContacts && parsed.carContacts->count(collision.phase))
        fireCarTriggers(parsed, collision.phase == physics::CollisionPhase::began, car);
}

// Chooses between the first-time and the repeatable kind, and emits for any side and for the two
// sides on which the car is. An object with both kinds of key answers its first contact with the
// first-time kind alone, and later ones with the repeatable kind.
void CustomClassParser::fireCarTriggers(Parsed& parsed, bool hasBegun, const Vehicle& car) {
    using enum TriggerKind;
    bool& awaitsFirst = hasBegun ? parsed.awaitsCarStart : parsed.awaitsCarEnd;
    const TriggerKind kind = hasBegun ? (awaitsFirst ? collide : repeatableCollide)
                                      : (awaitsFirst ? collideEnded : repeatableCollideEnded);
    // Here y grows downwards. With the car's centre at (300, 100) and the object at (200, 150) the
    // difference is (100, -50), so the sides are right and top.
    const Vec2 towardsCar = car.contentBounds().centre() - parsed.object->localToContent({});
    std::vector<Trigger> heard = {{parsed.object, kind},
                                  {parsed.object, kind, towardsCar.x > 0 ? Side::right : Side::left},
                                  {parsed.object, kind, towardsCar.y > 0 ? Side::bottom : Side::top}};
    std::erase_if(heard, [&](const Trigger& trigger) { return !ctx_.customSignal.hasListener(trigger); });
    // Returning before the flag is cleared keeps the first time open: if the orders ask for the
    // left and the car comes from the right, the next contact is tried as the first again.
    if (heard.empty()) return;

    awaitsFirst = false;
    // The sides are settled at the contact and not worked out again after the delay, when the car
    // may have moved on.
    ctx_.timerMgr.setTimeout(carTriggerDelay, [ctx = Ref(&ctx_), heard] {
        if (heard.front().object->isRemoved()) return;
        for (const Trigger& trigger : heard) ctx->customSignal.emit(trigger);
    });
}

// Leaves the listeners for the first parting from the car and for the camera in place, so those
// orders still run.
void CustomClassParser::clearSignal(const Ref<DisplayObject>& object) {
    using enum TriggerKind;
    for (const Key& key : keys)
        if (key.kind != collideEnded && key.kind != camera) ctx_.customSignal.clear({object, key.kind});
    for (const TriggerKind kind : {placePintamo, pintamoComplete}) ctx_.customSignal.clear({object, kind});
    // Load orders do not listen at the hub, so a load still to come has to be cancelled by its
    // flag.
    if (const auto found = parsed_.find(object.get()); found != parsed_.end())
        found->second.awaitsLoad = false;
}

// Changes only what the actions work on. The triggers stay with the objects that carry the orders,
// even if the old target is one of them.
void CustomClassParser::replaceTarget(const Ref<DisplayObject>& old, const Ref<DisplayObject>& replacement) {
    for (const auto& [object, parsed] : parsed_)
        for (const auto& [key, actions] : parsed.actions)
            for (const Ref<Action>& action : actions) {
                if (action->target != old) continue;
                Log.debug("FIND " + action->text("name"));
                action->target = replacement;
            }
}

// Returns a copy of the list, so the caller can run the actions even if they empty `parsed_`.
std::vector<Ref<Action>> CustomClassParser::actionsOf(const Ref<DisplayObject>& object,
                                                      std::string_view key) const {
    if (const auto found = parsed_.find(object.get()); found != parsed_.end())
        for (const auto& [name, actions] : found->second.actions)
            if (name == key) return actions;
    return {};
}

// Points to the very number that checkCounters() compares, so a change takes effect at its next
// check. Null for an object without a watched counter; the pointer must not be used after
// removeSelf().
double* CustomClassParser::actionCounterValue(const Ref<DisplayObject>& object) {
    const auto found = parsed_.find(object.get());
    return found != parsed_.end() && found->second.counterValue ? &*found->second.counterValue : nullptr;
}

// Lists only counters still being watched: one that fires once is gone from here after its match.
std::vector<Ref<DisplayObject>> CustomClassParser::counters(const LevelPiece* piece) const {
    std::vector<Ref<DisplayObject>> objects;
    for (const Counter& counter : counters_) {
        const Ref<DisplayObject>& object = counter.trigger.object;
        // The two counters of one object stand next to each other.
        if (pieceOf(object) == piece && (objects.empty() || objects.back() != object))
            objects.push_back(object);
    }
    return objects;
}

// The tick and the car are cut off first, and `counters_` goes before `parsed_`, into which it
// points.
void CustomClassParser::removeSelf() {
    everyTick_.reset();
    carCollisions_.reset();
    counters_.clear();
    // The map is emptied before the loop, so anything that asks for an object during the clearing
    // finds nothing.
    for (const auto& [object, parsed] : std::exchange(parsed_, {})) {
        if (parsed.touchListener) parsed.object->removeTouchListener(parsed.touchListener);
        component::remove<component::Button>(*parsed.object);
    }
}

}  // namespace ruxi::levels
