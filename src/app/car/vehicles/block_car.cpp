#include "app/car/vehicles/block_car.h"

#include "engine/base/random.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "lib/config/app.h"
#include "lib/physics/shape_helper.h"
#include "strokes/shapes/poly.h"

namespace ruxi::car {

namespace {

constexpr double bodyFriction = 0.1, damperSize = 32;
constexpr double wheelCoarseness = 2, wheelOutlineScale = 0.95;
constexpr double boostShare = 0.2, boostedSpeedDelta = 30;
constexpr double glidingSpeed = 500, arrival = 10;

VehicleTuning blockTuning() {
    const double smallness = 0.7 / app().config.game.sceneScale / app().config.game.carScale;
    return {.unitsPerMetre = BlockCar::unitsPerMetre,
            .bodyMass = 5.9,
            .wheelMass = 1.8,
            .tyreRadius = 0.46,
            .bodyGravity = 1,
            .wheelGravity = 1,
            .bodyAngularDamping = 3,
            .wheelAngularDamping = 5 * smallness,
            .chassisDamping = 0.01,
            .loadedDamping = 0.01,
            .maxSpeed = 40 * std::ceil(smallness),
            .speedDelta = 10,
            .jump = -220,
            .rightingStrength = 3.5,
            .rightingInterval = 10,
            .rightingSteps = 36};
}

Bounds boxInParent(const DisplayObject& object) {
    return object.boundsThrough(object.transform()).value_or(Bounds{});
}

}  // namespace

BlockCar::BlockCar(levels::LevelContext& ctx, BlockCarOptions options)
    : SprungVehicle(ctx, blockTuning()), options_(std::move(options)) {}

// --- Assembly

void BlockCar::build() {
    name = "block car";
    const Ref<Group> blocks = std::exchange(options_.blocks, nullptr);
    isMirrored_ = blocks->xScale < 0;
    body_ = createIn<Group>(*this);
    std::optional<Bounds> frame;  // of all that carries
    const auto carry = [&frame](const Bounds& box) { frame = box.united(frame.value_or(box)); };

    for (const Ref<DisplayObject>& block : blocks->children()) {
        removeAllEvent(*block);
        const BlockType type = options_.catalogue->getBlockType(block->name);
        if (type == BlockType::wheel) {
            addWheelBlock(block);
            continue;
        }
        changeParent(block, *body_);
        bodyBlocks_.push_back(block);
        if (type == BlockType::body) carry(boxInParent(*block));
    }
    pictureBox_ = body_->localBounds().value_or(Bounds{});
    for (const Ref<DisplayObject>& wheel : wheels()) {
        const Ref<Rect> damper = createIn<Rect>(*body_, wheel->x, wheel->y, damperSize, damperSize);
        damper->name = "damper";
        damper->isVisible = false;
        carry(boxInParent(*damper));
    }
    if (!frame) throw ProgramError("a block car needs a wheel or a body block");
    addChassis({frame->centre().x, frame->yMax}, {frame->width(), frame->height()});

    for (const Ref<DisplayObject>& block : body_->children()) boxes_.push_back(boxInParent(*block));
    if (options_.hasSimpleShape) boxes_ = {*body_->localBounds()};
}

void BlockCar::addWheelBlock(const Ref<DisplayObject>& block) {
    changeParent(block, *this);
    if (bodyBlocks_.empty()) sendToBack(block);
    const Vec2 size{block->width() * block->xScale, block->height() * block->yScale};
    SprungWheel& wheel = addWheel(block, std::abs(size.x));
    if (!options_.catalogue->checkEllipticalWheel(block->name)) return;

    const std::string path = options_.catalogue->getBlockPath(block->name);
    const PictureSize picture = recordedSize(path).value();
    const double coarseness = wheelCoarseness * picture.width / std::abs(size.x);  // as the wheel is shown
    const Poly outline = Poly::createByImage(path, coarseness, block, wheelOutlineScale);
    std::vector<Vec2> points;
    for (const Vec2 point : outline.polygon().vertices())
        points.push_back({point.x * size.x / picture.width, point.y * size.y / picture.height});
    wheel.shapes.clear();
    for (const physics::Fixture& triangle : shape_helper::triangulate(points))
        wheel.shapes.push_back(triangle.shape);
}

std::vector<physics::Fixture> BlockCar::createBodyShape() const {
    std::vector<physics::Fixture> fixtures;
    for (const Bounds& box : boxes_) fixtures.push_back({.shape = boxOf(box), .friction = bodyFriction});
    return fixtures;
}

void BlockCar::showPicture() {
    if (bodyBlocks_.empty()) return;
    for (const Ref<DisplayObject>& block : std::exchange(bodyBlocks_, {})) block->removeSelf();
    Texture& texture = *options_.bodyPicture;
    const double width = pictureBox_.width(), height = width * texture.pixelHeight() / texture.pixelWidth();
    const Vec2 place = pictureBox_.centre();
    createIn<Image>(*body_, Picture(options_.bodyPicture), width, height, place.x, place.y)->xScale =
        isMirrored_ ? -1 : 1;
}

void BlockCar::start() {
    showPicture();
    startPlaces_.clear();
    for (const Ref<DisplayObject>& member : members())
        startPlaces_.push_back({member, Placement::of(*member)});
    SprungVehicle::start();
    setCanJump(true);
}

// --- Driving

void BlockCar::setSpeed(double value) {
    if (isUnderControl_) setAutoSpeed(value);
}

void BlockCar::speedUp(double delta, bool /*now*/) {
    SprungVehicle::speedUp(boostShare * delta);
    speedDelta_ = delta == 0 ? tuning_.speedDelta : boostedSpeedDelta;
}

void BlockCar::setGravityScale(double factor) {
    gravityScale_ = factor;
    eachBody([factor](physics::Body& part) {
        part.setGravityScale(factor);
        part.wake();
    });
}

void BlockCar::setWheelCollideFilter(const FilterFields& fields) {
    wheelFilter_ = {fields.category.value_or(wheelFilter_.category), fields.mask.value_or(wheelFilter_.mask),
                    fields.group.value_or(wheelFilter_.group)};
}

bool BlockCar::touch(TouchEvent& event) {
    return isUnderControl_ && SprungVehicle::touch(event);
}

void BlockCar::resetStatus() {
    collided.clear();
    speedUp(0);
    setPower(false);
    setControllable(true);
    stopRighting();
}

// --- Endings

void BlockCar::stopAt(const Ref<DisplayObject>& target, Callback<> onStopped) {
    setPower(false);
    setControllable(false);
    const auto glide = [this, target](double) {
        const double way = contentToLocal({target->contentBounds().xMin, 0}).x - body_->x;
        setLinearSpeed({std::copysign(glidingSpeed, way), 0});
        return std::abs(way) < arrival;
    };
    stopWhen(glide, std::move(onStopped));
}

void BlockCar::broken(double speed, double spin) {
    removeJoints();
    stopRighting();
    eachBody([=](physics::Body& part) {
        part.setLinearVelocity({random().between(-speed, speed), random().between(-speed, speed)});
        part.setAngularVelocity(random().between(-spin, spin));
    });
}

void BlockCar::repaired() {
    if (startPlaces_.empty() || isRemoved()) return;
    for (const auto& [member, place] : startPlaces_) place.applyTo(*member);
    SprungVehicle::start();
    setGravityScale(gravityScale_);
}

}  // namespace ruxi::car
