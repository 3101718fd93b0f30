#include "app/car/vehicles/car.h"

#include "app/car/document/car_fit.h"
#include "app/car/document/car_sticker.h"
#include "app/car/vehicles/particle_object.h"
#include "app/car/vehicles/wheel_maker.h"
#include "engine/dialogs/house_look.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "lib/system/path_info.h"
#include "lib/system/screen.h"

namespace ruxi::car {

namespace {

constexpr double wheelDampingAtFullSize = 5;
constexpr double cellFriction = 0.3, outlineFriction = 0.1;
constexpr double hubSize = 64;  // in a wheel's own units

// A car that is longer than an upright page is as large as one that fills that.
double scaleOf(const CarDocument& document, double carScale) {
    const double length = std::min(paintedBounds(document).width(), document.canvasSize.x);
    return carScale / document.scale * std::min(1.0, screen().W / length);
}

// How much of the canvas, from its middle, is the body. The empty sides of a wide page are none: the car
// would be heavy to turn, and a tap far beside it would make it jump.
Span bodySpan(const CarDocument& document) {
    constexpr double brushReach = 100;
    const Bounds painted = paintedBounds(document);
    const double middle = middleOf(document) - document.canvasTransform.position.x,
                 edge = document.canvasSize.x / 2;
    if (document.shapeInfo.grids.empty()) return {-edge, edge};  // a single dot has no cells
    const double reach =
        std::max(screen().W / 2, std::max(middle - painted.xMin, painted.xMax - middle) + brushReach);
    return {std::max(-edge, middle - reach), std::min(edge, middle + reach)};
}

physics::Fixture outlineOf(const Bounds& box, const Transform& toBody) {
    return {.shape =
                physics::PolygonShape{
                    {toBody.apply(Vec2{box.xMin, box.yMin}), toBody.apply(Vec2{box.xMax, box.yMin}),
                     toBody.apply(Vec2{box.xMax, box.yMax}), toBody.apply(Vec2{box.xMin, box.yMax})}},
            .friction = outlineFriction};
}

}  // namespace

// A lamp that is a skeleton plays its animation; one that is a picture pulses, in a glow.
class Car::Lamp : public CarSticker {
  public:
    explicit Lamp(const CatalogueEntry& entry)
        : CarSticker(entry), isAnimated_(entry.spine || entry.sprite) {}

    void setLit(bool isLit) {
        if (isAnimated_) return setPlaying(isLit);
        if (isLit == everyTick_.isActive()) return;
        time_ = 0;
        pulse();
        everyTick_.reset();
        if (isLit) everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { pulse(); }, this);
    }

    void setPaused(bool isPaused) override {
        CarSticker::setPaused(isPaused);
        isPaused_ = isPaused;
    }

  private:
    static constexpr double period = 600, swell = 0.22;

    void pulse() {
        const double strength = (1 - std::cos(2 * pi * time_ / period)) / 2;
        if (!isPaused_) time_ += tickTime;
        if (!glow_) {
            glow_ = createIn<Circle>(*this, 0, 0, std::max(width(), height()) * 0.9);
            glow_->setFillColor(house::sunflower);
            sendToBack(glow_);
        }
        glow_->alpha = 0.55 * strength;
        glow_->xScale = glow_->yScale = 0.4 + 0.6 * strength;
        child(1)->xScale = child(1)->yScale = 1 + swell * strength;
    }

    bool isAnimated_, isPaused_ = false;
    double time_ = 0;
    Ref<Circle> glow_;
    Subscription everyTick_;
};

Car::Car(levels::LevelContext& ctx, OpenedCar car, double carScale)
    : SprungVehicle(ctx, {}),
      car_(std::move(car)),
      ownWidth_(leaveSceneryBehind(car_.document)),
      carScale_(carScale),
      scaleRatio_(scaleOf(car_.document, carScale)) {
    tuning_.wheelAngularDamping = wheelDampingAtFullSize / scaleRatio_;
}

Car::~Car() = default;

// --- Building

void Car::build() {
    const CarDocument& document = car_.document;
    name = "car";
    ctx_->car = this;
    particleParent_ = createIn<Group>(*this);
    particleParent_->scale(carScale_, carScale_);

    body_ = createIn<Group>(*this);
    picture_ = createIn<Group>(*body_);
    const Vec2 place = document.canvasTransform.position * scaleRatio_;
    const Span body = bodySpan(document),
               shown{std::max(body.low, ownWidth_.low), std::min(body.high, ownWidth_.high)};
    const Vec2 page = document.canvasSize;
    canvasMiddle_ = {-shown.centre(), 0};
    bodyImage_ = createIn<Image>(
        *picture_, Picture(car_.body, {.x = shown.low / page.x + 0.5, .width = shown.length() / page.x}),
        shown.length(), page.y, place.x + shown.centre() * scaleRatio_, place.y);
    bodyImage_->scale(scaleRatio_, scaleRatio_);
    for (const AttachmentRecord& sticker : document.attachments) addSticker(sticker);
    for (const WheelRecord& wheel : document.wheels) addWheelOf(wheel);
    placeChassis(body.length() * scaleRatio_);
    addBoundary();
    bringToFront(particleParent_);
}

void Car::addSticker(const AttachmentRecord& record) {
    const std::optional<CatalogueEntry> entry = findAttachment(record.name);
    if (!entry) return;
    const std::optional<Pipe> pipe =
        entry->particle ? findPipe(pathinfo(record.name).basename) : std::nullopt;
    Ref<DisplayObject> sticker;
    if (pipe)
        sticker =
            pipes_.emplace_back(createIn<ParticleObject>(*picture_, *pipe, entry->source(), particleParent_));
    else if (entry->alarm)
        sticker = alarms_.emplace_back(createIn<Lamp>(*picture_, *entry));
    else
        sticker = animated_.emplace_back(createIn<CarSticker>(*picture_, *entry));
    sticker->name = record.name;
    const Placement& old = record.transform;
    Placement{old.position * scaleRatio_, old.scale * scaleRatio_, old.rotation}.applyTo(*sticker);
    outlines_.push_back(outlineOf(sticker->localBounds().value_or(Bounds{}), sticker->transform()));
}

// The body has a hub under each wheel, so that even a single dot of paint reaches from axle to axle.
void Car::addWheelOf(const WheelRecord& record) {
    const bool isPainted = record.custom || record.expandValue;
    const Ref<Texture> painting = isPainted ? loadCarPicture(car_.entry, record.name) : nullptr;
    for (const MadeWheel& wheel : makeWheels(record, painting, scaleRatio_, *this, *picture_)) {
        addWheel(wheel.object, wheel.diameter);
        outlines_.push_back(
            outlineOf({-hubSize / 2, -hubSize / 2, hubSize / 2, hubSize / 2}, wheel.object->transform()));
    }
}

// On the lowest axle, and as high as the larger of the first two wheels.
void Car::placeChassis(double leastWidth) {
    const Bounds body = *body_->localBounds();
    double height = wheels_.empty() ? body.height() : 0;
    axleY_ = wheels_.empty() ? body.centre().y : wheels_[0].object->y;
    for (std::size_t i = 0; i < wheels_.size(); ++i) {
        const DisplayObject& wheel = *wheels_[i].object;
        axleY_ = std::max(axleY_, wheel.y);
        if (i < 2) height = std::max(height, std::abs(wheel.height() * wheel.yScale));
    }
    addChassis({middleOf(car_.document) * scaleRatio_, axleY_}, {std::max(leastWidth, body.width()), height});
}

Vec2 Car::placeOf(const GridCell& cell) const {
    return bodyImage_->transform().apply(cell.centre + canvasMiddle_);
}

void Car::addBoundary() {
    std::optional<Bounds> all;
    const auto include = [&all](const std::optional<Bounds>& box) {
        if (box) all = all ? all->united(*box) : *box;
    };
    const ShapeInfo& shape = car_.document.shapeInfo;
    const Vec2 half = Vec2{shape.info.width, shape.info.height} * (scaleRatio_ / 2);
    for (const GridCell& cell : shape.grids) {
        const Vec2 centre = placeOf(cell);
        include(Bounds{centre.x - half.x, centre.y - half.y, centre.x + half.x, centre.y + half.y});
    }
    for (const std::vector<Ref<DisplayObject>>& parts : {picture_->children(), wheels()})
        for (const Ref<DisplayObject>& part : parts)
            if (part != bodyImage_) include(part->boundsThrough(part->transform()));

    const Bounds box = all.value_or(*body_->localBounds());
    boundary_ = createIn<Rect>(*picture_, box.centre().x, box.centre().y, box.width(), box.height());
    boundary_->isVisible = false;
}

std::vector<physics::Fixture> Car::createBodyShape() const {
    const ShapeInfo& shape = car_.document.shapeInfo;
    const Vec2 half = Vec2{shape.info.width, shape.info.height} * (scaleRatio_ / 2);
    std::vector<physics::Fixture> fixtures;
    for (const GridCell& cell : shape.grids)
        fixtures.push_back(
            {.shape = physics::BoxShape{half.x, half.y, placeOf(cell)}, .friction = cellFriction});
    fixtures.insert(fixtures.end(), outlines_.begin(), outlines_.end());
    return fixtures;
}

// --- On the road

void Car::start() {
    SprungVehicle::start();
    initCollisionListener();
    setCanJump(true);
    handleAllAnimations(true);
}

void Car::clearPhysics() {
    SprungVehicle::clearPhysics();
    everyTick_.reset();
    for (const Ref<ParticleObject>& pipe : pipes_) pipe->clearSelf();
}

void Car::onRemove() {
    particleParent_->removeSelf();
    if (ctx_->car.get() == this) ctx_->car = nullptr;
    SprungVehicle::onRemove();
}

void Car::handleAllAnimations(bool isOn) {
    for (const Ref<CarSticker>& sticker : animated_)
        if (sticker->name != "paster13.png" && sticker->name != "paster14.png") sticker->setPlaying(isOn);
    for (const Ref<ParticleObject>& pipe : pipes_) isOn ? pipe->startPlay() : pipe->stopPlay();
    everyTick_.reset();
    if (!isOn || pipes_.empty()) return;
    const auto steerSmoke = [this](const FrameEvent&) {
        for (const Ref<ParticleObject>& pipe : pipes_) pipe->follow(getSpeed(), getMaxSpeed());
    };
    everyTick_ = enterFrame().subscribe(steerSmoke, this);
}

void Car::setPaused(bool isPaused) {
    for (const Ref<CarSticker>& sticker : animated_) sticker->setPaused(isPaused);
    for (const Ref<Lamp>& lamp : alarms_) lamp->setPaused(isPaused);
}

void Car::setAlarm(bool isOn) {
    if (isRemoved()) return;
    for (const Ref<Lamp>& lamp : alarms_) lamp->setLit(isOn);
}

// About the axles, so that the picture stays on its wheels. A negative factor mirrors it.
void Car::setScale(double factor) {
    picture_->xScale = factor;
    picture_->yScale = std::abs(factor);
    picture_->y = axleY_ * (1 - picture_->yScale);
}

}  // namespace ruxi::car
