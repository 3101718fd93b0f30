// Actions that make, drive and remove joints.

#include "levels/actions/action_table.h"
#include "levels/actions/body_lookup.h"

namespace ruxi::levels {

namespace {

using physics::BodyType;

// The values of `type` in `bind` orders. They are also the limits in its schema, so a further type
// needs a wider range there.
constexpr int weldType = 1, pivotType = 2;
constexpr double firmFrequency = 60;

// Lets the context remove a joint together with its other parts. The joint may be null when none
// could be made; the entry is then kept all the same and its removal does nothing.
class HeldJoint : public LevelPart {
  public:
    explicit HeldJoint(Ref<physics::Joint> joint) : joint_(std::move(joint)) {}
    void removeSelf() override {
        if (joint_) joint_->removeSelf();
    }

  private:
    Ref<physics::Joint> joint_;
};

Ref<physics::Joint> weld(physics::Joined a, physics::Joined b, Vec2 anchor, double frequency,
                         double damping) {
    const Ref<physics::Joint> joint = physics::weldJoint(a, b, anchor);
    if (!joint) return {};
    joint->frequency = frequency;
    joint->dampingRatio = damping;
    return joint;
}

// The two bodies that `bind` and `unbind` name.
struct Pair {
    Ref<DisplayObject> a, b;
    bool hasVehicle = false;  // b is the body of one that drives by itself

    // The ids are joined in the order a, b: 12 and 7 give "127", the other way round "712". So
    // `unbind` must name the two objects in the same order as `bind` did.
    std::string key() const { return a->idText() + b->idText(); }
};

Vehicle& playerOf(const LevelContext& context, const Action& action) {
    // Unlike the car orders, which are skipped without a car, a joint that names the player cannot
    // do without one, so this throws.
    if (!context.car) throw ProgramError(std::string(action.actionName) + " needs a car");
    return *context.car;
}

Pair pairOf(const LevelContext& context, const Action& action) {
    const std::string first = action.text("obj1"), second = action.text("obj2");
    // An empty `obj1` means the target, "_PLAYER_" the body of the player's car, and other text
    // the object of that name.
    const Ref<DisplayObject> a = first.empty()         ? action.target
                                 : first == "_PLAYER_" ? playerOf(context, action).getBody()
                                                       : action.require(first);
    if (second.empty()) {
        Vehicle& car = playerOf(context, action);
        // The head is made dynamic whenever `obj2` is left empty, for `unbind` as well, since both
        // orders find their pair here.
        car.changeHeadPhysicType(BodyType::dynamic);
        return {a, car.getBody()};
    }
    const Ref<DisplayObject> b = action.require(second), vehicle = getNpcCarBodyByTarget(context, b);
    // If the named object belongs to a car that drives by itself, that car's body takes its place,
    // in the key too.
    return vehicle ? Pair{a, vehicle, true} : Pair{a, b};
}

void bindPair(LevelContext& context, Action& action) {
    const Pair pair = pairOf(context, action);
    for (const Ref<DisplayObject>& object : {pair.a, pair.b})
        if (!physics::bodyOf(*object))
            physics::addBody(*object, {.type = BodyType::kinematic, .isSensor = true});
    // The body of a self-driving car goes first into the joint, and the anchor is taken from the
    // other object. The key is not affected by this swap, as it is built from the pair itself.
    const Ref<DisplayObject> first = pair.hasVehicle ? pair.b : pair.a,
                             second = pair.hasVehicle ? pair.a : pair.b;
    const Vec2 anchor = anchorOf(action, second);
    // `frequency` and `dampingRatio` are read for a weld only, with 0 and 1 when they are missing
    // or no numbers.
    const Ref<physics::Joint> joint =
        action.number("type") == pivotType
            ? physics::pivotJoint(first, second, anchor)
            : weld(first, second, anchor, action.extension["frequency"].toNumber().value_or(0),
                   action.extension["dampingRatio"].toNumber().value_or(1));
    context.physicsJoints.add(new HeldJoint(joint), pair.key());
}

void unbindPair(LevelContext& context, Action& action) {
    context.physicsJoints.remove(pairOf(context, action).key());
}

void createJoint(LevelContext& context, Action& action) {
    const Ref<DisplayObject> target = action.target;
    // A target has at most one joint made by this order, kept under its id. The old one goes
    // first, even if the kind turns out to be unknown and no new one follows.
    context.physicsJoints.remove(target->idText());
    Ref<DisplayObject> other = action.require(action.text("other"));
    if (const Ref<DisplayObject> vehicle = getNpcCarBodyByTarget(context, other)) other = vehicle;
    // The target must be dynamic for the joint to move it. The other object keeps the type it has.
    setBodyType(*target, BodyType::dynamic);
    const Vec2 anchor = anchorOf(action, target);
    const std::string kind = action.text("name");
    if (kind != "weld" && kind != "pivot") return;
    const Ref<physics::Joint> joint = kind == "weld" ? weld(target, other, anchor, firmFrequency, 1)
                                                     : physics::pivotJoint(target, other, anchor);
    context.physicsJoints.add(new HeldJoint(joint), target->idText());
}

// Writes to the joints that matched its pattern when it ran.
class JointControl : public Action {
  public:
    using Action::Action;

    void onControlUpdate(const ControlUpdate& update) override {
        write("isMotorEnabled", update.isMotorEnabled);
        write("maxMotorTorque", update.maxMotorTorque);
        write("motorSpeed", update.motorSpeed);
    }

  private:
    void run(LevelContext&) override {
        // The matching joints are collected once. Control updates go to this list, so they do
        // nothing before the action has run, or when it has no piece.
        if (piece()) joints_ = piece()->jointsWithPattern(text("pattern"));
        for (const auto& [name, value] : extension) {
            // A flag is written as a number, true as 1 and false as 0. A value that is neither
            // flag nor number gives an empty amount, which write() ignores.
            const std::optional<bool> isOn = value.toFlag();
            write(name, isOn ? std::optional<double>(*isOn) : value.toNumber());
        }
    }

    void write(std::string_view name, std::optional<double> amount) const {
        for (const LevelJoint& entry : joints_)
            if (entry.joint && amount) entry.joint->set(name, *amount);
    }

    std::vector<LevelJoint> joints_;
};

void removeJoint(LevelContext& context, Action& action) {
    // Without a name, this removes the joint that `lh_create_joint` made for the target. With a
    // name, it removes a joint of the level piece. Joints from `bind` lie under the key of their
    // pair and are removed by `unbind`.
    if (const std::string name = action.text("name"); name.empty())
        context.physicsJoints.remove(action.target->idText());
    else if (action.piece())
        action.piece()->removeJoint(name);
}

}  // namespace

ActionTypes jointActions() {
    using enum Listed;
    return {
        {"bind",
         inVocabulary,
         {textProperty("obj1", "", 1, 100), textProperty("obj2", "", 1, 100), textProperty("anchor"),
          numberProperty("type", weldType, weldType, pivotType)},
         runs(bindPair)},
        {"unbind",
         inVocabulary,
         {textProperty("obj1", "", 0, 100), textProperty("obj2", "", 0, 100)},
         runs(unbindPair)},
        {"lh_create_joint",
         inVocabulary,
         {textProperty("name", {}, 0, 100).required(), textProperty("other", {}, 0, 100).required(),
          textProperty("anchor", "", 0, 100)},
         runs(createJoint)},
        {"lh_joint_ctrl",
         inVocabulary,
         {textProperty("pattern", {}, 0, 100).required()},
         makes<JointControl>()},
        {"remove_joint", inVocabulary, {textProperty("name")}, runs(removeJoint)},
    };
}

}  // namespace ruxi::levels
