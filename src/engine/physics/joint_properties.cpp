/*
 * Carries the plain fields of a joint into the library's joint, and gives access to those fields
 * by name. `applyProperties` compares the fields with what it handed over last, puts back values
 * that are not numbers, and lets `applyByKind` pick the setters for the kind. The small converters
 * clamp values and change their units on the way. `set` and `get` touch the fields only, so a
 * written value reaches the library with the next `applyProperties`.
 */
#include <algorithm>

#include "engine/physics/inner/simulation.h"

namespace ruxi::physics {

namespace {

using detail::bounded;
using detail::farthest;
using detail::JointState;
using detail::simulation;

// A name with a pointer to the member, so that one loop can serve all fields of a type.
template <class Value>
struct Field {
    std::string_view name;
    Value JointProperties::*member;
};

constexpr Field<bool> flags[] = {
    {"isMotorEnabled", &JointProperties::isMotorEnabled},
    {"isLimitEnabled", &JointProperties::isLimitEnabled},
};

// `applyProperties` also walks this table to replace NaN. A new number in `JointProperties` needs
// a line here, or it can neither be reached by name nor be repaired.
constexpr Field<double> numbers[] = {
    {"motorSpeed", &JointProperties::motorSpeed},
    {"maxMotorTorque", &JointProperties::maxMotorTorque},
    {"maxMotorForce", &JointProperties::maxMotorForce},
    {"lowerLimit", &JointProperties::lowerLimit},
    {"upperLimit", &JointProperties::upperLimit},
    {"frequency", &JointProperties::frequency},
    {"dampingRatio", &JointProperties::dampingRatio},
    {"springFrequency", &JointProperties::springFrequency},
    {"springDampingRatio", &JointProperties::springDampingRatio},
    {"length", &JointProperties::length},
    {"maxLength", &JointProperties::maxLength},
    {"maxForce", &JointProperties::maxForce},
    {"maxTorque", &JointProperties::maxTorque},
    {"ratio", &JointProperties::ratio},
    {"targetX", &JointProperties::targetX},
    {"targetY", &JointProperties::targetY},
};

constexpr double mostFrequency = 1000, mostDamping = 1000;
constexpr double leastRatio = 1e-3, mostRatio = 1e3;
constexpr double mostDegrees = 1e8;

// Negative values become 0 and infinity becomes the greatest strength. NaN would pass through the
// clamp, so it has to be replaced earlier.
float strength(double value) {
    return static_cast<float>(std::clamp(value, 0.0, detail::strongest));
}

// The default limits are infinite and become finite here: with 100 units to the metre, infinity
// turns into 1e6 units and then 10000 m.
float metres(double units) {
    return simulation()->scale.metres(std::clamp(units, -farthest, farthest));
}

// Serves both angles and speeds, so 90 gives about 1.571 radians, or radians a second.
float turn(double degrees) {
    return static_cast<float>(radians(std::clamp(degrees, -mostDegrees, mostDegrees)));
}

// `stiffnessOf` is the library's formula for a pull or for a twist.
template <class LibraryJoint, class Formula>
void setSpring(LibraryJoint& joint, double frequency, double dampingRatio, Formula stiffnessOf) {
    float stiffness = 0, damping = 0;
    // The formula uses the masses of both bodies, so the result is out of date once a mass
    // changes. Two bodies of 2 kg count as 1 kg in a pull, and 1 Hz then gives a stiffness of
    // about 39.5 N/m. At 0 Hz both results are 0, which makes a weld rigid and lets a wheel slide
    // freely.
    stiffnessOf(stiffness, damping, bounded(frequency, 0, mostFrequency),
                bounded(dampingRatio, 0, mostDamping), joint.GetBodyA(), joint.GetBodyB());
    joint.SetStiffness(stiffness);
    joint.SetDamping(damping);
}

// The library's pivot and wheel have these setters under the same names but share no base class
// with them, hence the template.
template <class LibraryJoint>
void setTurningMotor(LibraryJoint& joint, const JointProperties& wanted) {
    joint.EnableMotor(wanted.isMotorEnabled);
    joint.SetMotorSpeed(turn(wanted.motorSpeed));
    joint.SetMaxMotorTorque(strength(wanted.maxMotorTorque));
}

template <class LibraryJoint>
void setLimits(LibraryJoint& joint, const JointProperties& wanted, float (*convert)(double)) {
    // The library insists on lower <= upper, so limits of 30 and -10 are taken as -10 to 30.
    // `convert` must keep the order of its inputs, as both `turn` and `metres` do.
    const auto [lower, upper] = std::minmax(wanted.lowerLimit, wanted.upperLimit);
    joint.EnableLimit(wanted.isLimitEnabled);
    joint.SetLimits(convert(lower), convert(upper));
}

// The library clamps each bound to the other, so the lower one makes way first.
void setRange(b2DistanceJoint& joint, float shortest, float longest) {
    // Going from 5..5 straight to a longest length of 2, the old shortest would hold it at 5. With
    // the shortest out of the way it becomes 2, and the new shortest fits below it.
    joint.SetMinLength(0);
    joint.SetMaxLength(longest);
    joint.SetMinLength(shortest);
}

void applyPiston(b2PrismaticJoint& joint, const JointProperties& wanted) {
    joint.EnableMotor(wanted.isMotorEnabled);
    // A piston's speed is a distance for each second, so it is converted like a length and not
    // like an angle.
    joint.SetMotorSpeed(metres(wanted.motorSpeed));
    joint.SetMaxMotorForce(strength(wanted.maxMotorForce));
    setLimits(joint, wanted, metres);
}

void applyDistance(b2DistanceJoint& joint, const JointProperties& wanted) {
    // The library does not accept a length of 0 and returns the one it has taken, which then
    // serves as both ends of a rigid range.
    const float length = joint.SetLength(metres(wanted.length));
    // With a spring the range is wide open and the spring alone holds the length. Without one,
    // both ends are equal: 100 units at 50 to the metre give 2..2.
    wanted.frequency > 0 ? setRange(joint, 0, metres(farthest)) : setRange(joint, length, length);
    setSpring(joint, wanted.frequency, wanted.dampingRatio, b2LinearStiffness);
}

void applyTouch(b2MouseJoint& joint, const JointProperties& wanted) {
    joint.SetTarget({metres(wanted.targetX), metres(wanted.targetY)});
    joint.SetMaxForce(strength(wanted.maxForce));
    // A touch joint pulls by its spring alone, and at 0 Hz that would have no stiffness. The
    // highest frequency stands in for rigid.
    setSpring(joint, wanted.frequency > 0 ? wanted.frequency : mostFrequency, wanted.dampingRatio,
              b2LinearStiffness);
}

void applyRatio(JointState& state, double ratio) {
    // An idle gear has no joint and so gets past this line, which gives `make` another try.
    if (state.joint && !state.isStale && ratio == state.applied.ratio) return;
    if (state.joint) simulation()->world.DestroyJoint(state.joint);
    // Clamps the size and keeps the sign: -5000 becomes -1000, and 0.0001 becomes 0.001. Zero has
    // no sign or size to keep and counts as 1.
    const double size = ratio == 0 ? 1 : std::clamp(std::abs(ratio), leastRatio, mostRatio);
    // Null is a valid answer here and leaves a gear idle.
    state.joint = state.make(static_cast<float>(ratio < 0 ? -size : size));
}

// The casts rely on the makers in joint.cpp, which give each kind its library class; distance and
// rope share one. `joint` may be null for a pulley or gear, so those two go on without using it.
void applyByKind(Joint& wanted, JointState& state) {
    b2Joint* joint = state.joint;
    switch (wanted.kind()) {
        case JointKind::pivot:
            setTurningMotor(*static_cast<b2RevoluteJoint*>(joint), wanted);
            return setLimits(*static_cast<b2RevoluteJoint*>(joint), wanted, turn);
        case JointKind::weld:
            return setSpring(*static_cast<b2WeldJoint*>(joint), wanted.frequency, wanted.dampingRatio,
                             b2AngularStiffness);
        case JointKind::wheel:
            setTurningMotor(*static_cast<b2WheelJoint*>(joint), wanted);
            return setSpring(*static_cast<b2WheelJoint*>(joint), wanted.springFrequency,
                             wanted.springDampingRatio, b2LinearStiffness);
        case JointKind::piston:
            return applyPiston(*static_cast<b2PrismaticJoint*>(joint), wanted);
        case JointKind::distance:
            return applyDistance(*static_cast<b2DistanceJoint*>(joint), wanted);
        case JointKind::rope:
            return setRange(*static_cast<b2DistanceJoint*>(joint), 0, metres(wanted.maxLength));
        case JointKind::friction:
            static_cast<b2FrictionJoint*>(joint)->SetMaxForce(strength(wanted.maxForce));
            return static_cast<b2FrictionJoint*>(joint)->SetMaxTorque(strength(wanted.maxTorque));
        case JointKind::pulley:
        case JointKind::gear:
            return applyRatio(state, wanted.ratio);
        case JointKind::touch:
            return applyTouch(*static_cast<b2MouseJoint*>(joint), wanted);
    }
}

}  // namespace

void detail::applyProperties(Joint& joint) {
    JointState& state = *joint.state();
    // NaN is not equal to itself, so a field that holds it always gets past this check and is
    // repaired below.
    if (!state.isStale && state.applied == joint) return;
    // If 90 was handed over last and NaN is written, the field goes back to 90. Before the first
    // time, `applied` holds the defaults.
    for (const auto& [name, member] : numbers)
        if (std::isnan(joint.*member)) joint.*member = state.applied.*member;
    applyByKind(joint, state);
    // Copies just the properties out of the joint. It must come after the repair, or NaN would be
    // remembered as the value to go back to.
    state.applied = joint;
    state.isStale = false;
    // The library does not move sleeping bodies, so a new motor speed or target would show no
    // effect. A touch joint has no `a`.
    if (state.a) state.a->body->SetAwake(true);
    state.b->body->SetAwake(true);
}

void Joint::set(std::string_view name, double value) {
    if (!state_) return;
    // Names differ between the two tables, so at most one field is written. For a flag, anything
    // but 0 counts as true.
    for (const auto& flag : flags)
        if (flag.name == name) this->*flag.member = value != 0;
    for (const auto& number : numbers)
        if (number.name == name) this->*number.member = value;
}

// The fields outlive the library's joint, so they can still be read when it is gone, while angle
// and translation then give 0. An unknown name gives an empty answer.
std::optional<double> Joint::get(std::string_view name) const {
    if (name == "angle") return angle();
    if (name == "translation") return translation();
    for (const auto& flag : flags)
        if (flag.name == name) return this->*flag.member;
    for (const auto& number : numbers)
        if (number.name == name) return this->*number.member;
    return {};
}

}  // namespace ruxi::physics
