/*
 * Builds a pinball table in code from a layout: it gives the layers bodies, ties them with joints
 * and hands the parts to the Pinball base. buildTable() loads the layout into root_ first, since
 * the helpers look their layers up there. Fixed bodies come from addBox(), addDisc() and
 * addTraced(), and moving parts are changed or jointed afterwards. A lost ball just starts the
 * next play; it is the score, checked in update(), that completes the game.
 */
#include "app/ui/scene_mini_game/pinball/older_pinball.h"

#include "app/ui/scene_mini_game/traced_body.h"
#include "engine/display/image.h"
#include "engine/physics/body.h"
#include "lib/start/debug_overlay.h"
#include "lib/system/screen.h"

namespace ruxi::mini_game {

namespace {

using physics::BodyType;
using physics::Fixture;

// The parts of the table, in group -1, pass through each other. The gate meets only the ball.
const Fixture wall{.density = 0.8, .friction = 0.5, .bounce = 0.2, .filter = {.mask = 31, .group = -1}};
const Fixture target{.density = 0.8, .friction = 0.5, .bounce = 0.2, .filter = {.group = -1}};
// A bounce above 1 sends the ball off faster than it came.
const Fixture bumper{.density = 0.8, .friction = 0.5, .bounce = 1.5, .filter = {.group = -1}};
const Fixture flipper{.density = 4, .friction = 0.5, .bounce = 0.2, .filter = {.group = -1}};
const Fixture ball{.density = 1.2, .friction = 0.6, .bounce = 0.5, .filter = {.category = 2, .mask = 31}};
// The rails stay out of group -1, so that they do meet the plunger and keep it on its way.
const Fixture rail{.density = 4, .friction = 0.05, .bounce = 0.2, .filter = {.mask = 31}};
const Fixture plunger{.density = 32, .friction = 0.05, .bounce = 0.2, .filter = {.group = -1}};
// Ball and gate share category 2. The ball's mask 31 is 1 + 2 + 4 + 8 + 16 and so includes it, and
// the gate's mask is just that 2, so both sides agree to touch.
const Fixture gate{.density = 16, .friction = 0.1, .bounce = 0.2, .filter = {.category = 2, .mask = 2}};

constexpr double flipperTorque = 900000, flipperSwing = 50;
constexpr double plungerOvershoot = 60;  // how far it can rise above its rest place

Fixture shaped(Fixture material, physics::FixtureShape shape) {
    material.shape = std::move(shape);
    return material;
}

Vec2 placeOf(const DisplayObject& object) {
    return {object.x, object.y};
}

}  // namespace

Pinball::Table OlderPinball::buildTable() {
    root_ = addLayout("root");
    // The outline's shape is traced from a picture of its own, not from the one that is shown.
    addTraced("outline", wall, imagePath("physic"));
    addTraced("left-arm", wall);
    initTargets();
    // The gate's tolerance of 110.0 / 60 is about 1.8 degrees, so it counts as open from about
    // 88.2 of 90.
    return {.stick = initSpringStick(),
            .laneEnd = root_->require("ball-detect")->contentBounds().yMin,
            .bottomY = screen().B,
            .leftPivot = addFlipper("left", -flipperSwing, 0),
            .rightPivot = addFlipper("right", 0, flipperSwing),
            .gate = {initCover(), 110.0 / 60},
            .eyePlaces = {root_->require<Group>("eyes/1"), root_->require<Group>("eyes/2")},
            .eyeFolder = "assets/images/scene/game/pinball/images/",
            .scorePlace = root_->require<Group>("box/score"),
            .scoreHeight = root_->info("box/score").height,
            .mouthLine = root_->require("box/mouth/line"),
            .pointsPerHit = 100};
}

void OlderPinball::initTargets() {
    const std::string bolt = "bolt/bolt", rubber = "rubber/rubber";
    for (const char* number : {"1", "2", "3", "4"}) addTarget(addDisc(bolt + number, target));

    for (const char* number : {"1", "2", "3"}) addBumper(addDisc(rubber + number, bumper), squashBoth);
    for (const char* number : {"4", "5"}) addBumper(addTraced(rubber + number, bumper), squashUpright);
    // These two give way like the rubbers above, but with the target's bounce of 0.2 they don't
    // speed the ball up.
    for (const char* number : {"6", "7"}) addBumper(addTraced(rubber + number, target), squashUpright);
    for (const char* path : {"gear", "lights/red", "lights/orange", "lights/yellow", "lights/green"})
        addTarget(addBox(path, target));
}

// The stick hangs on two joints to the fixed box: a spring that brings it back, and a guide that
// keeps it upright on its line. A finger pulls it through the dragger, and the spring shoots it up
// when it is let go.
Ref<DisplayObject> OlderPinball::initSpringStick() {
    const Ref<DisplayObject> box = addBox("stick-box", wall);
    // A sensor holds the joints without being an obstacle, so the stick can move through the box.
    physics::bodyOf(*box)->setSensor(true);
    addBox("stick-left", rail);
    addBox("stick-right", rail);
    const Ref<LayoutNode> stick = root_->require<LayoutNode>("stick");
    stick->centering();
    // The body takes its size from the box, not from the stick's picture. A box shape is given by
    // half its width and height.
    physics::addBody(*stick,
                     {.fixtures = {shaped(plunger, physics::BoxShape{box->width() / 2, box->height() / 2})},
                      .bullet = true});

    // The spring runs from the lower edge of the box to a point above the stick's middle: for a
    // stick 200 high, 80 above it.
    const Ref<physics::Joint> spring = physics::distanceJoint(
        box, stick, {box->x, box->y + box->height() / 2}, {stick->x, stick->y - 0.4 * stick->height()});
    // So little damping lets the stick swing past its rest place a few times before it settles.
    spring->dampingRatio = 0.1;
    spring->frequency = 10;
    // A finger is strong enough to tear it out of its rails, and no spring would bring it back.
    const Ref<physics::Joint> guide = physics::pistonJoint(box, stick, placeOf(*stick), {0, 1});
    guide->isLimitEnabled = true;
    // The axis (0, 1) points down, so a negative limit bounds the way up.
    guide->lowerLimit = -plungerOvershoot;

    dragger_ = new PhysicMtouchDragger();
    dragger_->addObject(stick);
    return stick;
}

// The cover turns about the anchor's place. It starts as a fixed body, which is the resting state
// that LaneGate expects, and becomes dynamic when the gate first turns.
MotorArm OlderPinball::initCover() {
    const Ref<DisplayObject> anchor = addBox("cover-anchor", gate), cover = root_->require("cover");
    physics::bodyOf(*anchor)->setSensor(true);
    // The bar is 6 shorter than the picture at both ends: a cover 100 wide gets a half width of
    // 44, so 88 in all.
    const physics::BoxShape bar{cover->width() / 2 - 6, cover->height() / 2};
    physics::addBody(*cover, {.type = BodyType::fixed, .fixtures = {shaped(gate, bar)}, .bullet = true});
    return {cover, physics::pivotJoint(anchor, cover, placeOf(*anchor))};
}

// The limits are relative to the pose in the layout. The left flipper rises with a negative speed,
// so it runs from 0 to -50, and the right one from 0 to 50; the motor keeps pressing the arm
// against one end or the other.
Ref<physics::Joint> OlderPinball::addFlipper(const std::string& side, double lowerLimit, double upperLimit) {
    const Ref<DisplayObject> anchor = addBox(side + "-anchor", wall), arm = addTraced(side, flipper);
    // addTraced() makes a fixed body, which the motor couldn't turn.
    physics::bodyOf(*arm)->setType(BodyType::dynamic);
    // As a bullet, the arm is checked along its whole way between two ticks, so a fast swing
    // doesn't skip over the ball.
    physics::bodyOf(*arm)->setBullet(true);
    const Ref<physics::Joint> pivot = physics::pivotJoint(anchor, arm, placeOf(*anchor));
    pivot->isMotorEnabled = pivot->isLimitEnabled = true;
    pivot->maxMotorTorque = flipperTorque;
    pivot->setLimits(lowerLimit, upperLimit);
    return pivot;
}

Ref<DisplayObject> OlderPinball::addBox(const std::string& path, const Fixture& material) {
    const Ref<DisplayObject> layer = root_->require(path);
    physics::addBody(*layer, {.type = BodyType::fixed, .fixtures = {material}});
    return layer;
}

Ref<DisplayObject> OlderPinball::addDisc(const std::string& path, Fixture material) {
    // The radius is a little less than half the width: a layer 100 wide gets 45, so the ball sinks
    // slightly into the edge of the picture before it bounces.
    return addBox(path, shaped(std::move(material), physics::CircleShape{0.45 * root_->info(path).width}));
}

Ref<DisplayObject> OlderPinball::addTraced(const std::string& path, const Fixture& material,
                                           const std::string& picture) {
    const Ref<DisplayObject> layer = root_->require(path);
    // Without a picture of its own for the shape, the layer's visible picture is traced.
    const std::string& traced = picture.empty() ? root_->info(path).filePath : picture;
    physics::addBody(*layer, {.type = BodyType::fixed, .fixtures = traceFixtures(traced, layer, material)});
    return layer;
}

Ref<DisplayObject> OlderPinball::createBall(const std::string& picture) {
    const Ref<DisplayObject> start = root_->require("ball-start");
    const Ref<Image> image = createIn<Image>(*this, picture, start->x, start->y);
    // An image 80 wide gets a radius of 34. The ball is a bullet too, since at speed it could pass
    // through thin parts between two ticks.
    physics::addBody(
        *image, {.fixtures = {shaped(ball, physics::CircleShape{0.425 * image->width()})}, .bullet = true});
    return image;
}

void OlderPinball::onDrained() {
    logOnScreen("stopPlay");
    startPlay();
}

void OlderPinball::update() {
    Pinball::update();
    // The test is "at least", because points come in steps and may carry the score past the
    // maximum.
    if (score() >= maxScore) complete();
}

}  // namespace ruxi::mini_game
