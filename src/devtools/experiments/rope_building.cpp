/*
 * Builds ropes from taps. The first node becomes the start and later ones the ends, and the button
 * appears once there is at least one of each. Creating the rope hands the nodes over and empties
 * both fields, so the next tap begins another rope. Nodes and the yellow square are fixed bodies
 * that turn dynamic while held; rope segments go to the dragger without that treatment.
 */
#include "devtools/experiments/rope_building.h"

#include "devtools/trials/trial_button.h"
#include "engine/physics/world.h"
#include "lib/system/logger.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

namespace {

constexpr double dragForce = 1000, squareSide = 128, nodeRadius = 16;
constexpr RopeOptions ropeOptions{.density = 0.5};

}  // namespace

void TestJoint::init(const std::any&) {
    // Physics has to run before bodies are added, and the dragger must exist before addFixedBody
    // passes objects to it.
    physics::start();
    mdragger_ = new PhysicMtouchDragger(dragForce);
    mdragger_->addListener([this](const TouchEvent& event) { onDrag(event); });

    createRopeButton_ = addSquareButton(layer(), "rope", {screen().R - squareSide / 2, screen().CY},
                                        squareSide, {1, 0, 0}, [this] { createRope(); });
    createRopeButton_->isVisible = false;
    const Ref<Rect> square =
        createIn<Rect>(layer(), screen().L + squareSide, screen().CY, squareSide, squareSide);
    square->name = "square";
    square->setFillColor(1, 1, 0);
    // While held the square is dynamic, and a gravityScale of 0 keeps it from being pulled down
    // then.
    addFixedBody(square, {.type = physics::BodyType::fixed, .gravityScale = 0});

    backdrop().addTouchListener([this](TouchEvent& event) {
        // Reacting to the end alone gives one node per touch, however far the finger moved.
        if (event.phase == TouchPhase::ended) addNode({event.x, event.y});
        return true;
    });
    showLine("Tap two places or more, then the red square.");
}

void TestJoint::onRemove() {
    // The dragger may be null if the scene is removed before init has run.
    if (mdragger_) mdragger_->removeSelf();
    TestBase::onRemove();
}

void TestJoint::addFixedBody(const Ref<DisplayObject>& object, const physics::BodyOptions& options) {
    physics::addBody(*object, options);
    // Stored as a bare pointer, for identity alone; the set does not keep the object alive.
    fixedObjects_.insert(object.get());
    mdragger_->addObject(object);
}

void TestJoint::addNode(Vec2 place) {
    const Ref<Circle> node = createIn<Circle>(layer(), place.x, place.y, nodeRadius);
    node->setFillColor(0, 0.8, 0);
    // The node gets the same collision group as the rope that will hang from it.
    addFixedBody(node, {.type = physics::BodyType::fixed,
                        .fixtures = {{.filter = {.group = ropeOptions.groupIndex}}}});
    if (startObject_)
        endObjects_.push_back(node);
    else
        startObject_ = node;
    createRopeButton_->isVisible = !endObjects_.empty();
}

void TestJoint::createRope() {
    const PhysicsRope rope(std::exchange(startObject_, nullptr), std::exchange(endObjects_, {}),
                           RopeTexture::ofPicture(res("fqiao.png")), ropeOptions);
    // Segments can be dragged too, but they are left out of fixedObjects_, so onDrag does not
    // change their body type.
    for (const PhysicsRope::Segment& segment : rope.segments()) mdragger_->addObject(segment.object);
    createRopeButton_->isVisible = false;
}

void TestJoint::onDrag(const TouchEvent& event) {
    if (event.phase == TouchPhase::began) Log.debug("dragging " + event.target->idText());
    const Ref<physics::Body> body = physics::bodyOf(*event.target);
    if (!body || !fixedObjects_.contains(event.target.get())) return;
    // Dragging works by force, which does not move a fixed body, so the type changes for as long
    // as it is held. On release the body is fixed again at the place it has reached.
    const bool isHeld = mdragger_->mtouchTimers(*event.target) > 0;
    body->setType(isHeld ? physics::BodyType::dynamic : physics::BodyType::fixed);
}

}  // namespace ruxi::devtools
