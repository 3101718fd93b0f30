#include "app/car/painting/canvas_layer.h"

#include <utility>

#include "app/car/document/car_fit.h"
#include "app/car/document/car_sticker.h"
#include "app/car/document/course_layout.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "lib/config/app.h"
#include "lib/graphics/display.h"
#include "lib/system/screen.h"
#include "lib/ui/component/draggable.h"

namespace ruxi::car {

namespace {

constexpr double cellSize = 50;
const std::string defaultWheel(course::defaultWheelPath);

// A grid over the canvas with a cell corner on `corner`, so that at scale 1 saved cells do not move.
GridInfo gridThrough(Vec2 corner, Vec2 canvas) {
    const auto start = [](double line, double edge) {
        return line - std::ceil((line - edge) / cellSize) * cellSize;
    };
    const Vec2 half = canvas * 0.5;
    return {{start(corner.x, -half.x), start(corner.y, -half.y), half.x, half.y}, cellSize, cellSize};
}

void setDraggable(const std::vector<Ref<Sticker>>& stickers, bool isDraggable) {
    for (const Ref<Sticker>& sticker : stickers) {
        component::disable<component::Draggable>(*sticker);
        if (isDraggable) component::enable<component::Draggable>(*sticker);
    }
}

}  // namespace

// --- Building

void CanvasLayer::build() {
    // Whole units, since the picture has a pixel for each.
    area_ = {std::min(std::round(screen().RW), largestCanvas),
             std::min(std::round(options_.bottom - screen().T), largestCanvas)};
    x = screen().bounds().centre().x;
    car_ = createIn<Group>(*this);
    car_->name = "car";
    body_ = createIn<Group>(*car_);
    setBoundsBottom(screen().B);
    options_.course.empty() ? buildFree() : buildCourse();
    listenToCanvas();
}

void CanvasLayer::addCanvas(Vec2 size, Vec2 place) {
    canvas_ = createIn<GridCanvas>(*body_, {size.x, size.y});
    canvas_->name = "canvas";
    canvas_->translate(place.x, place.y);
    canvas_->cells = std::make_shared<PaintedCells>(gridThrough(area_ * -0.5, area_));
}

void CanvasLayer::buildFree() {
    constexpr double axle = 430;  // from the middle
    y = options_.bottom - area_.y / 2;
    courseSize_ = area_;
    addCanvas(area_, {});
    for (const double side : {-axle, axle})
        createIn<Wheel>(*car_, {"default", defaultWheel})->translate(side, area_.y / 2);
}

void CanvasLayer::buildCourse() {
    constexpr double canvasOffset = 32, outlineCoarseness = 8;
    const auto file = [this](const char* name) { return courseFile(options_.course, name); };
    const bool hasSketch = recordedSize(file("sketch.png")).has_value();
    const bool isMasked = hasSketch && app().config.has_painting_mask;
    const double lift = isMasked ? 0 : canvasOffset;

    grey_ = createIn<Image>(*this, file("grey.png"), 0, -lift);
    sendToBack(grey_);
    courseSize_ = {grey_->width(), grey_->height()};
    y = options_.bottom - courseSize_.y / 2;
    if (isMasked) {
        addCanvas(courseSize_, {});
        canvas_->setMask(loadMask(file("mask.png")));
        canvas_->polygon = Poly::createByImage(file("grey.png"), outlineCoarseness, grey_);
    } else {
        addCanvas(area_, {0, (courseSize_.y - area_.y) / 2});
    }

    if (hasSketch) {
        grey_->alpha = 0.5;
        sketch_ = createIn<Image>(*car_, file("sketch.png"), 0, -lift);
        sketch_->alpha = 0.3;
    } else {  // the template is the car's first coat
        canvas_->paint(std::exchange(grey_, nullptr), localToContent({}));
        canvas_->cells->markAll();
        nextStepTimer_ = 0;
        countStarted_ = true;
    }
    for (const CourseElement& element : loadCourseLayout(file("layout.json"))) {
        const Vec2 place = element.localPos.value_or(Vec2{});
        if (sketch_ && element.key == "sketch") sketch_->translate(place.x, place.y);
        if (!element.isWheel()) continue;
        const WheelOptions named{element.name, wheelImages + element.name + ".png"};
        const Ref<Wheel> wheel = createIn<Wheel>(
            *car_, isStockWheel(named.filename) ? named : WheelOptions{"defalut", defaultWheel});
        wheel->translate(place.x, place.y);
        zoomObject(*wheel, element.size);
    }
}

// --- Reopening

void CanvasLayer::restore(const OpenedCar& car) {
    const CarDocument& saved = car.document;
    const Fit picture = fitPicture(car, area_);
    const double scale = picture.scale;
    const Vec2 size = saved.canvasSize * scale;
    const Fit fit{scale, picture.shift - saved.canvasTransform.position * scale};

    canvas_->paint(createIn<Image>(*canvas_, Picture(car.body), size.x, size.y),
                   canvas_->localToContent(picture.shift));
    const Bounds& region = saved.shapeInfo.info.region;
    canvas_->cells =
        std::make_shared<PaintedCells>(gridThrough(picture(Vec2{region.xMin, region.yMin}), area_));
    for (const GridCell& cell : saved.shapeInfo.grids) canvas_->cells->mark(picture(cell.centre));

    for (const Ref<Sticker>& wheel : rack_->attachments()) wheel->removeSelf();
    for (WheelRecord wheel : saved.wheels) {
        wheel.transform = fit(wheel.transform);
        wheel.size = wheel.size * scale;
        addWheel(wheel, car.entry);
    }
    for (const AttachmentRecord& sticker : saved.attachments)
        fit(sticker.transform).applyTo(*createIn<CarSticker>(*body_, findAttachment(sticker.name).value()));
    unknownAttachments_ = saved.unknownAttachments;
    for (AttachmentRecord& sticker : unknownAttachments_) sticker.transform = fit(sticker.transform);

    nextStepTimer_ = 0;
    countStarted_ = true;
}

// A painted wheel whose picture is lost becomes the plain one.
void CanvasLayer::addWheel(const WheelRecord& record, const SavedDrawing& entry) {
    const WheelOptions options{record.name, record.filename,
                               record.size.y / std::abs(record.transform.scale.x)};
    const Ref<Texture> painting = record.custom ? loadCarPicture(entry, record.name) : nullptr;
    const Ref<Wheel> wheel = painting ? Ref<Wheel>(createIn<WheelCustom>(*car_, options, painting))
                                      : createIn<Wheel>(*car_, options);
    record.transform.applyTo(*wheel);
    if (record.level) wheel->setInflatingLevel(*record.level);
}

// --- Painting

void CanvasLayer::listenToCanvas() {
    canvas_->stamped.add([this] { beginStroke(); });
    canvas_->drawReleased.add([this] { endStroke(); });
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { countDown(); }, this);
}

void CanvasLayer::beginStroke() {
    countStarted_ = isChanged_ = true;
    if (strokeSince_) return;
    strokeSince_ = engineTime();
    setWheelAlpha(0.2);
    onStrokeBegan.emit();
}

void CanvasLayer::endStroke() {
    constexpr double longStroke = 350, pause = 500;  // another stroke is likely to follow a long one
    if (!strokeSince_) return;
    const double length = engineTime() - *std::exchange(strokeSince_, std::nullopt);
    setWheelAlpha(1);
    onStrokeEnded.emit(length > longStroke ? pause : 0);
}

void CanvasLayer::countDown() {
    if (!countStarted_ || mode_ != Mode::draw) return;
    nextStepTimer_ -= tickTime;
    if (nextStepTimer_ >= 0) return;
    isPaintReady_ = true;
    onPaintReady.emit();
    everyTick_.reset();
}

void CanvasLayer::setWheelAlpha(double alpha) {
    for (const Ref<Sticker>& wheel : rack_->attachments()) wheel->alpha = alpha;
}

void CanvasLayer::setMode(Mode mode) {
    mode_ = mode;
    const bool isDrawing = mode == Mode::draw;
    isChanged_ = isChanged_ || !isDrawing;
    if (!isDrawing) canvas_->endAllFingers();
    canvas_->setDrawable(isDrawing);
    for (const Ref<Image>& guide : {grey_, sketch_})
        if (guide) guide->isVisible = isDrawing;
    setWheelVisible(!isDrawing);
    setDraggable(rack_->attachments(), mode == Mode::wheel);
    setDraggable(attachments(), mode == Mode::attach);
}

void CanvasLayer::setAttachmentVisible(bool isVisible) {
    for (const Ref<Sticker>& sticker : attachments()) sticker->isVisible = isVisible;
}

void CanvasLayer::setWheelVisible(bool isVisible) {
    for (const Ref<Sticker>& wheel : rack_->attachments()) wheel->isVisible = isVisible;
}

// --- Bounds

double CanvasLayer::getWheelYMax() const {
    double lowest = canvas_->contentBounds().yMax + course::defaultWheelRadius / 2 * xScale;
    for (const Ref<Sticker>& wheel : rack_->attachments())
        lowest = std::max(lowest, wheel->contentBounds().yMax);
    return lowest;
}

void CanvasLayer::createInitCarBounds() {
    if (carBounds_) carBounds_->removeSelf();
    const Vec2 centre = contentToLocal(getViewableBounds().centre());
    carBounds_ = createIn<Rect>(*this, centre.x, centre.y, car_->width(), car_->height());
    carBounds_->isVisible = false;
}

Bounds CanvasLayer::withBottom(double y) {
    return {screen().L, screen().T, screen().R, y};
}

// --- Saving

CarDocument CanvasLayer::toData() const {
    const Vec2 size{car_->width(), car_->height()};
    const Vec2 canvasSize{canvas_->texture()->width(), canvas_->texture()->height()};
    CarDocument document{.size = size,
                         .scale = std::min(size.x / canvasSize.x, size.y / canvasSize.y),
                         .position = {x, y},
                         .shapeInfo = canvas_->toData(),
                         .canvasSize = canvasSize,
                         .courseSize = courseSize_,
                         .canvasTransform = Placement::of(*canvas_),
                         .unknownAttachments = unknownAttachments_};
    for (const Ref<Sticker>& sticker : attachments()) document.attachments.push_back(sticker->toRecord());
    for (const Ref<Wheel>& wheel : rack_->getAllWheels()) document.wheels.push_back(wheel->toData());
    return document;
}

std::vector<DocumentFile> CanvasLayer::capturePictures() {
    constexpr double widestThumb = 896;
    std::vector<DocumentFile> files;
    files.push_back(
        {"body.png", canvas_->mask() ? captureObject(*canvas_) : capturePixels(*canvas_->texture())});

    const bool showsSketch = sketch_ && std::exchange(sketch_->isVisible, false);
    const double scale =
        std::min({1.0, widestThumb / car_->contentWidth(), largestCanvas / 2 / car_->contentHeight()});
    files.push_back({"thumb.png", captureObject(*car_, scale)});
    if (showsSketch) sketch_->isVisible = true;

    for (const Ref<Wheel>& wheel : rack_->getAllWheels())
        if (const Ref<WheelCustom> painted = wheel.as<WheelCustom>())
            files.push_back({painted->name + ".png", painted->capturePainting()});
    return files;
}

}  // namespace ruxi::car
