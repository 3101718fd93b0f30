#include "app/ui/scene_mini_game/pinball/pinball.h"

#include "app/courses/spine_record.h"
#include "app/ui/scene_mini_game/sliding_card.h"
#include "engine/display/image.h"
#include "engine/physics/world.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "lib/graphics/display.h"

namespace ruxi::mini_game {

namespace {

constexpr double firstBallDelay = 300, squashTime = 180, printTime = 2800;
constexpr Vec2 wonCardSize{305, 425}, portraitSize{225, 345};

}  // namespace

// --- Building

// All tables share the sounds and pictures of this name.
Pinball::Pinball(const MachineSetup& setup) : Machine({setup.scene, "pinball", setup.typeName}) {}

void Pinball::init() {
    physics::start({.unitsPerMetre = 60,
                    .gravity = {0, 160},
                    .velocityIterations = 32,
                    .positionIterations = 60,
                    .stepsPerTick = 2});
    table_ = buildTable();
    flippers_ = createIn<Flippers>(*this, table_->leftPivot, table_->rightPivot);
    initEyes();
    scoreMonitor_ = addDigitDisplay(*table_->scorePlace, table_->scoreHeight, scoreText(0), "#60d249");
    table_->mouthLine->isVisible = false;
    enterFrame().add([this](const FrameEvent&) { update(); }, this);
    scene_.timerMgr.setTimeout(firstBallDelay, [this] { startPlay(); });
}

void Pinball::onRemove() {
    physics::stop();
    Machine::onRemove();
}

void Pinball::initEyes() {
    const std::string& folder = table_->eyeFolder;
    for (const Ref<Group>& place : table_->eyePlaces)
        eyes_.push_back(createIn<Eye>(*place, folder + "eye.png", folder + "eyeball.png"));
}

void Pinball::addTarget(const Ref<DisplayObject>& object, Callback<> onHit) {
    targets_[object.get()] = std::move(onHit);
}

void Pinball::addBumper(const Ref<DisplayObject>& object, Vec2 squash) {
    addTarget(object, [this, object, squash, own = Vec2{object->xScale, object->yScale}] {
        scene_.transMgr.cancel(object);
        object->xScale = own.x * squash.x;
        object->yScale = own.y * squash.y;
        scene_.transMgr.add(
            object, {.time = squashTime, .transition = Easing::outElastic, .xScale = own.x, .yScale = own.y});
    });
}

// --- The ball

void Pinball::startPlay() {
    ball_ = createBall(imagePath("ball"));
    ball_->name = "ball";
    physics::collisionsOf(*ball_).add([this](const physics::Collision& event) { collision(event); });
    table_->gate.open();
}

void Pinball::update() {
    table_->gate.update();
    if (!ball_) return;
    const Bounds ball = ball_->contentBounds();
    if (!isEntered_ && ball.yMax < table_->laneEnd) {
        enterTable();
    } else if (isEntered_ && ball.yMin > table_->bottomY) {
        stopPlay();
        if (!card_) onDrained();
    }
}

void Pinball::enterTable() {
    isEntered_ = true;
    const Vec2 left = eyes_[0]->localToContent({}), right = eyes_[1]->localToContent({});
    for (const Ref<Eye>& eye : eyes_) eye->stareAt({(left.x + right.x) / 2, right.y}, ball_);
    if (!card_) flippers_->enableControl();
    table_->gate.close();
}

// Hands the touches back to the plunger.
void Pinball::waitInLane() {
    isEntered_ = false;
    flippers_->disableControl();
    flippers_->release();
    for (const Ref<Eye>& eye : eyes_) eye->stopStaring();
}

void Pinball::stopPlay() {
    if (ball_) std::exchange(ball_, {})->removeSelf();
    hits_ = {};
    waitInLane();
}

void Pinball::collision(const physics::Collision& event) {
    if (card_) return;
    const DisplayObject* other = event.other.get();
    if (event.phase == physics::CollisionPhase::ended) return hits_.ended(other);
    if (isEntered_ && event.other == table_->stick) {
        // It has slipped back before the gate was shut.
        waitInLane();
        table_->gate.open();
    }
    const auto target = targets_.find(other);
    if (target == targets_.end() || !hits_.began(other, engineTime())) return;
    playSpinSound();
    setScore(score_ + table_->pointsPerHit);
    target->second();
}

void Pinball::setScore(int score) {
    score_ = score;
    scoreMonitor_->setText(scoreText(score));
}

// --- The end

void Pinball::complete() {
    if (card_) return;
    flippers_->disableControl();
    scoreMonitor_->isVisible = false;
    table_->mouthLine->isVisible = true;
    printCard();
}

void Pinball::printCard() {
    const Character character = randomCharacter();
    const Ref<DisplayObject> portrait = character.createRole();
    zoomObject(*portrait, portraitSize);
    const auto show = [this, character] {
        playSound("select");
        showResult(character);
    };
    const Ref<SlidingCard> card =
        createIn<SlidingCard>(*this,
                              {.size = wonCardSize,
                               .picture = {create<Image>(imagePath("photo")), portrait},
                               .fold = 0.9,
                               .onPress = show},
                              scene_.transMgr);
    const Vec2 mouth = table_->mouthLine->localToContent({});
    card->translate(mouth.x, mouth.y);
    card->anchorY = 0;
    playSound("processing");
    card->slide({.time = printTime, .values = card->unfolding()});
    card_ = card;
}

void Pinball::resetState() {
    std::exchange(card_, {})->removeSelf();
    stopPlay();
    setScore(0);
    scoreMonitor_->isVisible = true;
    table_->mouthLine->isVisible = false;
    startPlay();
}

}  // namespace ruxi::mini_game
