/*
 * Runs the egg machine as a chain of timers and transitions, with a check of the balls on every
 * frame. The lever calls startMix, which leads through stopMix to openGate; from then on update
 * looks for the first ball below the upper gate and hands it to complete. A copy of that ball
 * follows it into the tray, and openPrize turns the copy into a result. state_ decides what a ball
 * in the shaft means, and gates and mixer open or close by switching their bodies between sensor
 * and solid.
 */
#include "app/ui/scene_mini_game/egg_machine.h"

#include "app/ui/scene_mini_game/traced_body.h"
#include "engine/base/random.h"
#include "engine/display/container.h"
#include "engine/display/image.h"
#include "engine/physics/world.h"
#include "engine/time/frames.h"
#include "lib/math/geometry.h"
#include "lib/motion/animation.h"
#include "lib/ui/component/button.h"

namespace ruxi::mini_game {

namespace {

using physics::BodyType;

constexpr int ballCount = 10;
constexpr double ballSize = 218, ballRadius = ballSize * 0.8 / 2;
constexpr double leverAngle = 80;
// The mixer runs for 2500 ms plus 100 to 1500, so between 2600 and 4000 ms, at a speed from 410 to
// 600.
constexpr double mixTimeMin = 2500, mixSpeedMin = 400, mixerTorque = 900000;
constexpr int mixTimeRandomRange = 15, mixSpeedRandomRange = 20;
constexpr double jamTime = 3000;  // an open gate that no ball has passed by then is blocked
constexpr double trayMargin = 32;

const physics::Fixture bowlWall{.density = 0.8, .friction = 0.05, .bounce = 0.3};
const physics::Fixture mixerArm{.density = 4, .friction = 0.2, .bounce = 0.3, .filter = {.group = -1}};
const physics::Fixture shell{
    .shape = physics::CircleShape{ballRadius}, .density = 0.7, .friction = 0.2, .bounce = 0.5};

double randomWhole(int low, int high) {
    return random().whole(low, high);
}

}  // namespace

// --- Building

EggMachine::EggMachine(const MachineSetup& setup)
    : Machine(setup, "assets/images/scene/morphing/tabs/images/bg-texture.png") {}

void EggMachine::init() {
    // Created before the layout, so that the glass and the balls lie behind the housing.
    const Ref<Group> backGroup = createIn<Group>(*this);
    const Ref<LayoutNode> layout = addLayout();
    backGroup->insert(layout->require("glass"));
    const LayoutRecord& box = layout->info("box");
    tray_ = createIn<Container>(*layout->require<Group>("box"), 0, 0, box.width, box.height);

    // The world has to run before the balls get their bodies, and the per-frame check comes last
    // because it needs the balls, the shaft and the bowl's centre.
    initPhysics(*layout->require<LayoutNode>("machine"));
    initBalls(*backGroup, layout->info("machine/ball_range"));
    initTrigger(layout->require("trigger"), leverAngle, [this] { startMix(); });
    enterFrame().add([this](const FrameEvent&) { update(); }, this);
}

void EggMachine::onRemove() {
    physics::stop();
    Machine::onRemove();
}

void EggMachine::initPhysics(const LayoutNode& machine) {
    physics::start({.unitsPerMetre = 60, .gravity = {0, 19.6}});
    const Ref<DisplayObject> bowl = machine.require("body"), mixer = machine.require("mixer");
    physics::addBody(
        *bowl, {.type = BodyType::fixed, .fixtures = traceFixtures(imagePath("physic"), bowl, bowlWall)});

    const Ref<DisplayObject> upper = machine.require("block"), lower = machine.require("block2");
    upperGate_ = physics::addBody(*upper, {.type = BodyType::fixed, .fixtures = {bowlWall}});
    lowerGate_ = physics::addBody(*lower, {.type = BodyType::fixed, .fixtures = {bowlWall}});
    shaft_ = upper->contentBounds().united(lower->contentBounds());
    gateLevel_ = upper->contentBounds().yMax;

    // Tracing leaves the mixer a little lopsided: with weight it would swing for ever.
    mixer_ = physics::addBody(*mixer, {.fixtures = traceFixtures(imagePath("mixer"), mixer, mixerArm),
                                       .isSensor = true,
                                       .gravityScale = 0});
    bowlCentre_ = {mixer->x, mixer->y};
    // The mixer needs something fixed to turn against. This unseen square holds the pivot at the
    // mixer's centre, and it stays a sensor in the mixer's own filter group so that it does not
    // get in the way of balls or mixer.
    const Ref<Rect> anchor = createIn<Rect>(*this, mixer->x, mixer->y, 16, 16);
    anchor->isVisible = false;
    physics::addBody(*anchor,
                     {.type = BodyType::fixed, .fixtures = {{.filter = mixerArm.filter}}, .isSensor = true});
    motor_ = physics::pivotJoint(anchor, mixer, bowlCentre_);
    motor_->maxMotorTorque = mixerTorque;
}

void EggMachine::initBalls(Group& backGroup, const LayoutRecord& range) {
    const int columns = static_cast<int>(range.width / ballSize),
              rows = static_cast<int>(range.height / ballSize);
    const Vec2 corner{range.x - range.width / 2, range.y - range.height / 2};
    for (int number = 0; number < ballCount; ++number) {
        const std::string picture = imagePath(std::to_string(number));
        // The range is given by its centre, and the places start one ball size in from its corner.
        // For a width of 872 centred on 0 there are 4 columns and the corner is at -436, so x is
        // -218, 0, 218 or 436. Two balls may draw the same place.
        const Vec2 place = corner + Vec2{randomWhole(1, columns), randomWhole(1, rows)} * ballSize;
        const Ref<Image> image = createIn<Image>(backGroup, picture, place.x, place.y);
        image->name = std::to_string(number);
        // No bullets: walls stop them anyway, and the mixer would cost many times as much.
        physics::addBody(*image, {.fixtures = {shell},
                                  .linearVelocity = {randomWhole(-800, 800), randomWhole(-800, 800)},
                                  .angularVelocity = randomWhole(1, 60)});
        // current_ points into this vector, so it must not grow or shrink once the game can start.
        balls_.push_back({image, picture, place});
    }
}

// --- Mixing

void EggMachine::startMix() {
    // The jam timer also enters here, with the gate open, so the gate has to be shut again before
    // the balls are thrown up. The mixer stays passable for 200 ms while they rise, and only then
    // becomes solid and turns.
    state_ = State::closed;
    upperGate_->setSensor(false);
    for (const Ball& ball : balls_)
        physics::bodyOf(*ball.image)->setLinearVelocity({randomWhole(-100, 100), -100 * randomWhole(20, 30)});
    scene_.timerMgr.setTimeout(200, [this] {
        mixer_->setSensor(false);
        motor_->isMotorEnabled = true;
        motor_->motorSpeed = mixSpeedMin + 10 * randomWhole(1, mixSpeedRandomRange);
        scene_.timerMgr.setTimeout(mixTimeMin + 100 * randomWhole(1, mixTimeRandomRange),
                                   [this] { stopMix(); });
    });
}

void EggMachine::stopMix() {
    // The transition writes straight into the joint's speed, so the mixer runs down over half a
    // second instead of stopping dead.
    scene_.transMgr.add(
        this, {.time = 500, .values = {{&motor_->motorSpeed, 0}}, .onComplete = [this] { openGate(); }});
}

void EggMachine::openGate() {
    motor_->isMotorEnabled = false;
    mixer_->setAngularVelocity(0);
    mixer_->setSensor(true);
    upperGate_->setSensor(true);
    state_ = State::open;
    jamTimer_ = scene_.timerMgr.setTimeout(jamTime, [this] { startMix(); });
}

void EggMachine::update() {
    // The ball that came out is skipped, or it would be put back while it falls. When two balls
    // are below the gate in the same frame, the first one wins: complete changes the state, and
    // the second is put back.
    for (const Ball& ball : balls_)
        if (&ball != current_) checkBall(ball);
    if (state_ == State::falling || state_ == State::offered) followCurrent();
}

void EggMachine::checkBall(const Ball& ball) {
    const Vec2 place{ball.image->x, ball.image->y};
    const bool isInShaft = shaft_.contains(place);
    // In the shaft the gate's lower edge is the limit; elsewhere it is a circle round the bowl's
    // centre that reaches down to the same level. With the centre at y = 0 and the gate's edge at
    // 500, a ball 510 below the centre in the shaft has passed, while one 510 to the side has
    // escaped.
    const bool isInBowl =
        isInShaft ? place.y <= gateLevel_ : distance(place, bowlCentre_) <= gateLevel_ - bowlCentre_.y;
    if (isInBowl) return;
    if (isInShaft && state_ == State::open)
        complete(ball);
    else
        putBack(ball);
}

void EggMachine::putBack(const Ball& ball) {
    ball.image->x = ball.initPos.x;
    ball.image->y = ball.initPos.y;
    physics::bodyOf(*ball.image)->setLinearVelocity({});
}

// --- The prize

void EggMachine::complete(const Ball& ball) {
    // Without this the jam timer would start another mix while the prize is falling.
    scene_.timerMgr.clearTimer(jamTimer_);
    state_ = State::falling;
    current_ = &ball;
    resultBall_ = createIn<Image>(*tray_, ball.picture);
    resultBall_->name = "prize";
    component::add<component::Button>(*resultBall_, {.overScale = 0.99, .onPress = [this] { openPrize(); }});
    // The ball first meets a closed lower gate. That gate opens after 100 ms, and the upper one
    // shuts at 150 ms; a ball that slips through in between is put back by checkBall.
    scene_.timerMgr.setTimeout(100, [this] {
        lowerGate_->setSensor(true);
        scene_.timerMgr.setTimeout(50, [this] { upperGate_->setSensor(false); });
    });
}

void EggMachine::followCurrent() {
    const Vec2 place = tray_->contentToLocal(current_->image->localToContent({}));
    resultBall_->x = place.x;
    resultBall_->y = place.y;
    resultBall_->rotation = current_->image->rotation;
    if (state_ == State::offered) return;
    // The copy can be tapped only once it lies wholly inside the tray, at least 32 from each edge.
    // It goes on following the ball after that, until it is tapped.
    if (!liesWithin(resultBall_->contentBounds(), inset(tray_->contentBounds(), trayMargin))) return;
    state_ = State::offered;
    breath(resultBall_, 800, 0.05, scene_.transMgr);
}

void EggMachine::openPrize() {
    if (state_ != State::offered) return;
    // Leaving the offered state stops followCurrent, so the copy grows where it was tapped. Its
    // breathing is cancelled because that works on the same scale.
    state_ = State::taken;
    component::disable<component::Button>(*resultBall_);
    scene_.transMgr.cancel(resultBall_);
    playSound("select");
    const auto opened = [this] {
        // Until the ball is back in the bowl current_ has to keep pointing to it, since update
        // would otherwise treat it as an escaped one. Clearing it lets the ball take part in the
        // next mix.
        scene_.timerMgr.setTimeout(250, [this] { putBack(*std::exchange(current_, nullptr)); });
        tray_->removeChildren();
        showResult(randomCharacter());
    };
    scene_.transMgr.add(resultBall_, {.time = 300,
                                      .transition = Easing::outCubic,
                                      .xScale = 2.5,
                                      .yScale = 2.5,
                                      .alpha = 0,
                                      .onComplete = opened});
}

void EggMachine::resetState() {
    // The upper gate was already shut in complete, so only the lower one is still open here.
    state_ = State::closed;
    lowerGate_->setSensor(false);
}

}  // namespace ruxi::mini_game
