// The action `prop`: the settings of an object that data may write. Any other key becomes a mark.

#include <map>

#include "levels/actions/action_table.h"
#include "levels/actions/body_lookup.h"
#include "levels/exports/godot_bezier_track.h"

namespace ruxi::levels {

namespace {

using physics::Body;

// Bounds for values that come from data, given to parseProperty() with each number.
constexpr double mostSpeed = 100000, farthest = 1e6, mostFactor = 1000;

// One item of the order.
struct Item {
    // References into the order being read: an Item is good for the one setter call and must not
    // be kept.
    const Ref<DisplayObject>& object;
    std::string_view key;
    const Value& value;

    // Takes the value separately because setVelocity() passes in halves of a text. If parsing
    // yields no number, the result is 0, and that 0 is written; flag() instead leaves the old
    // state.
    double numberOf(const Value& given, double min, double max) const {
        return parseProperty(numberProperty(key, {}, min, max), given, *object).toNumber().value_or(0);
    }
};
using Setter = std::function<void(const Item&)>;
using Setters = std::map<std::string_view, Setter>;

// The setters are shared by all objects, so they capture the field and its limits, and get the
// object from the item.
Setter number(double DisplayObject::*field, double min, double max) {
    return [=](const Item& item) { (*item.object).*field = item.numberOf(item.value, min, max); };
}

// The body is looked up at the call, as an object may gain or lose it between two orders. Without
// a body nothing is set.
Setter number(void (Body::*set)(double), double min, double max) {
    return [=](const Item& item) {
        const double value = item.numberOf(item.value, min, max);
        if (const Ref<Body> body = physics::bodyOf(*item.object)) ((*body).*set)(value);
    };
}

// What is neither true nor false changes nothing.
Setter flag(bool DisplayObject::*field) {
    return [=](const Item& item) {
        (*item.object).*field = item.value.toFlag().value_or((*item.object).*field);
    };
}

// Needs both a readable flag and a body; if either is missing, nothing changes.
Setter flag(void (Body::*set)(bool)) {
    return [=](const Item& item) {
        const Ref<Body> body = physics::bodyOf(*item.object);
        if (const std::optional<bool> value = item.value.toFlag(); value && body) ((*body).*set)(*value);
    };
}

// An object that is not a Shape has no tint to set and is passed over.
void setColour(const Item& item) {
    if (const Ref<Shape> shape = item.object.as<Shape>()) shape->tint = Colour::fromHex(item.value.toText());
}

// "100_-50"
void setVelocity(const Item& item) {
    const std::string text = item.value.toText();
    // For "100_-50" the gap is 3, which gives "100" and "-50". For "100" the gap is clamped to the
    // length, 3, and the second start from 4 to 3, so the second half is empty; substr() would
    // throw for a start beyond the end.
    const std::size_t gap = std::min(text.find('_'), text.size());
    const Vec2 velocity{item.numberOf(text.substr(0, gap), -mostSpeed, mostSpeed),
                        item.numberOf(text.substr(std::min(gap + 1, text.size())), -mostSpeed, mostSpeed)};
    if (const Ref<Body> body = physics::bodyOf(*item.object)) body->setLinearVelocity(velocity);
}

// An object without level fields, or an unknown command, is ignored.
void commandPath(const Item& item) {
    LevelObject* object = levelObject(item.object);
    if (!object) return;
    const std::string command = item.value.toText();
    if (command == "start") object->startPathMovement();
    if (command == "pause") object->pausePathMovement();
    if (command == "stop") object->stopPathMovement();
}

// Null means that the key has no setter for this object, and setProperties() then decides whether
// it becomes a mark. The pointers stay good because the maps are static and are not changed after
// they are built.
const Setter* findSetter(std::string_view key, bool isTrack) {
    static const Setters forAll = {
        {"color", setColour},
        {"sensor", flag(&Body::setSensor)},
        {"visible", flag(&DisplayObject::isVisible)},
        {"alpha", number(&DisplayObject::alpha, 0, 1)},
        {"gravityScale", number(&Body::setGravityScale, -mostFactor, mostFactor)},
        {"angularVelocity", number(&Body::setAngularVelocity, -mostFactor, mostFactor)},
        {"angularDamping", number(&Body::setAngularDamping, 0, mostFactor)},
        {"linearDamping", number(&Body::setLinearDamping, 0, mostFactor)},
        {"isHitTestable", flag(&DisplayObject::isHitTestable)},
        {"isFixedRotation", flag(&Body::setFixedRotation)},
        {"anchorX", number(&DisplayObject::anchorX, -1, 1)},
        {"anchorY", number(&DisplayObject::anchorY, -1, 1)},
        {"linearVelocity", setVelocity},
        {"lhPath", commandPath},
        {"removePhysics", [](const Item& item) { physics::dropBody(*item.object); }},
    };
    // On a bezier track these keys find no setter. So "visible" works on a track while "isVisible"
    // does not, although both set the same field elsewhere.
    static const Setters notForTracks = {
        {"x", number(&DisplayObject::x, -farthest, farthest)},
        {"y", number(&DisplayObject::y, -farthest, farthest)},
        {"xScale", number(&DisplayObject::xScale, -mostFactor, mostFactor)},
        {"yScale", number(&DisplayObject::yScale, -mostFactor, mostFactor)},
        {"rotation", number(&DisplayObject::rotation, -farthest, farthest)},
        {"isVisible", flag(&DisplayObject::isVisible)},
        {"isSensor", flag(&Body::setSensor)},
        {"isBullet", flag(&Body::setBullet)},
        {"isSleepingAllowed", flag(&Body::setCanSleep)},
        {"bodyType", [](const Item& item) { setBodyType(*item.object, bodyTypeNamed(item.value.toText())); }},
    };
    if (const auto found = forAll.find(key); found != forAll.end()) return &found->second;
    const auto found = notForTracks.find(key);
    return isTrack || found == notForTracks.end() ? nullptr : &found->second;
}

void setProperties(LevelContext&, Action& action) {
    const bool isTrack = static_cast<bool>(action.target.as<GodotBezierTrack>());
    LevelObject* object = levelObject(action.target);
    for (const auto& [key, value] : action.extension) {
        // Empty values, functions and objects are neither settings nor marks.
        if (value.isNone() || value.function() || value.object()) continue;
        // On a track, a key without a setter is kept only if it starts with "ext": "x" is dropped
        // there, "ext_x" becomes a mark. Without level fields there is nowhere to keep marks.
        if (const Setter* set = findSetter(key, isTrack))
            (*set)({action.target, key, value});
        else if (object && (!isTrack || key.starts_with("ext")))
            object->marks.set(key, value);
    }
}

}  // namespace

ActionTypes propActions() {
    return {{"prop", Listed::inVocabulary, {}, runs(setProperties)}};
}

}  // namespace ruxi::levels
