/*
 * Draws random scribbles without a finger, to load the canvas with ever more content. On each tick
 * the base class takes places from step() and hands them to drawAt(), until the tick's limit or
 * the end of a segment; endSegment() then prepares the next one. Subclasses decide what a place
 * means: a point of a recorded stroke, the same with its brush packed into a stream, or a new
 * shape drawn into a texture. Their init() runs the base's first, which sets the starting point
 * and the counter.
 */
#include "devtools/experiments/canvas_stress.h"

#include "app/ui/corner_buttons.h"
#include "devtools/experiments/helpers.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "engine/display/mesh.h"
#include "engine/files/file.h"
#include "engine/time/frames.h"
#include "lib/graphics/colours.h"
#include "lib/system/touch_blockers.h"
#include "spare/strokes/user_canvas.h"

namespace ruxi::devtools {

namespace {

const std::vector<MeshVertex> triangle = {{0, 0}, {0, 100}, {50, 0}};

Ref<Shape> newTriangle() {
    return new Mesh(triangle, {0, 1, 2});
}

Ref<Shape> newStar() {
    return new Polygon({{0, -55},
                        {14, -18},
                        {52, -18},
                        {22, 8},
                        {32, 45},
                        {0, 22},
                        {-32, 45},
                        {-22, 8},
                        {-52, -18},
                        {-14, -18}});
}

// As one movement of a brush would make it: a wave of quads, each showing a cell of a 4 by 4 sheet.
Ref<Shape> newStampMesh() {
    std::vector<MeshVertex> vertices;
    std::vector<std::uint32_t> indices;
    for (std::uint32_t quad = 0; quad < 19; ++quad) {
        // The quads are 6 apart and 24 wide, so they overlap. Quad 5 stands at x 30 and shows cell
        // (1, 1), with texture coordinates from 0.25 to 0.5; quad 16 begins again at cell (0, 0).
        const Vec2 place{6.0 * quad, 20 * std::sin(quad / 3.0)}, cell(quad % 4, quad / 4 % 4);
        // Each quad owns four vertices: quad 2 adds the indices 8, 9, 10 and 9, 10, 11.
        for (const std::uint32_t index : {0, 1, 2, 1, 2, 3}) indices.push_back(4 * quad + index);
        for (const Vec2 share : {Vec2{0, 0}, {0, 1}, {1, 0}, {1, 1}}) {
            const Vec2 corner = place + share * 24, uv = (cell + share) * 0.25;
            vertices.push_back({corner.x, corner.y, uv.x, uv.y});
        }
    }
    return new Mesh(std::move(vertices), std::move(indices));
}

// Pairs a control's label with a function that makes a new shape on each call. The table lives as
// long as the program, so the controls may keep references to its entries.
constexpr std::pair<const char*, Ref<Shape> (*)()> shapes[] = {
    {"drawSimpleMesh", newTriangle},
    {"drawTrianglesMesh", []() -> Ref<Shape> { return new Mesh(triangle); }},
    {"drawCircle", []() -> Ref<Shape> { return new Circle(0, 0, 16); }},
    {"drawRect", []() -> Ref<Shape> { return new Rect(0, 0, 320, 320); }},
    {"drawPolygon", newStar},
    {"drawMesh", newStampMesh},
};

}  // namespace

void CanvasStress::init(const std::any&) {
    backdrop().setFillColor(white);
    blockTouches(backdrop());
    currentPoint_ = {screen().CX, screen().CY};
    // On a plate above the layer: the log would soon be lost in the scribbles.
    const Ref<Group> plate = createIn<Group>(*this, screen().R - 280, rightCorner().y);
    createIn<Rect>(*plate, 0, 0, 480, 110, 40)->setFillColor(house::ink);
    counter_ = createIn<Text>(*plate, {.size = 48, .font = Font::rounded});
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { onTick(); });
}

void CanvasStress::onTick() {
    // What is drawn may raise the limit, but only for the next tick.
    for (int left = stepMax_; left > 0; --left) {
        // An empty place marks the end of a segment. The tick stops there, even if its limit would
        // allow more points.
        const std::optional<Vec2> place = step();
        if (!place) {
            endSegment();
            break;
        }
        drawAt(*place);
        ++count_;
    }
    counter_->setText(status());
}

std::optional<Vec2> CanvasStress::step() {
    // Whole numbers from 1 to the given limit, whose fraction is cut off.
    const auto upTo = [](double most) -> double { return random().whole(1, static_cast<int>(most)); };
    if (!nextPoint_) nextPoint_ = Vec2{upTo(screen().RW), upTo(screen().RH)};
    const Vec2 way = *nextPoint_ - currentPoint_;
    distance_ += transitionSpeed_;
    // With 100 to go and a speed of 40, places come at 40 and 80; at 120 the target is passed,
    // becomes the new start, and no place is returned. With a speed above 0, a target equal to the
    // start also ends here, before the division by its length.
    if (distance_ > way.length()) {
        // Emptying nextPoint_ makes the next call choose another target.
        currentPoint_ = *std::exchange(nextPoint_, std::nullopt);
        distance_ = 0;
        transitionSpeed_ = random().whole(16, 100);
        return std::nullopt;
    }
    const Vec2 along = way * (1 / way.length()), across{-along.y, along.x};
    // The sideways offset comes from the call before, and a new one of 1 to 300 is stored for the
    // next. It shifts the returned place alone: currentPoint_ stays on the straight path, so
    // offsets don't add up.
    return currentPoint_ + along * distance_ + across * std::exchange(perpendicularOffset_, upTo(300));
}

// --- Strokes

void RecordStress::init(const std::any& params) {
    CanvasStress::init(params);
    const Screen area = screen();
    canvas_ = createCanvas({area.RW, area.RH, newThinPen()});
    putAt(*canvas_, {area.CX, area.CY});
    canvas_->setDrawable(false);
    // The first stroke starts in the middle, where the base's init() has put currentPoint_.
    stroke_ = canvas_->beginStroke(canvas_->brush(), {area.CX, area.CY});
}

Ref<RecordCanvas> RecordStress::createCanvas(CanvasOptions options) {
    return createIn<RecordCanvas>(layer(), std::move(options));
}

void RecordStress::drawAt(Vec2 place) {
    // endSegment() leaves stroke_ null, so the next place begins a stroke instead of joining the
    // last one to it.
    if (stroke_)
        canvas_->moveStroke(*stroke_, place);
    else
        stroke_ = canvas_->beginStroke(canvas_->brush(), place);
}

void RecordStress::endSegment() {
    // The colour changes between strokes: after the old one has ended and before drawAt() begins
    // another.
    if (stroke_) canvas_->endStroke(*std::exchange(stroke_, nullptr));
    canvas_->brush().setColor(randomColour());
}

Ref<RecordCanvas> StreamStress::createCanvas(CanvasOptions options) {
    // The canvas gets the same packer that drawAt() writes brushes to and onRemove() reads the
    // stream from.
    return createIn<spare::UserCanvas>(layer(), {options.width, options.height, options.brush, 1, packer_});
}

// The brush is written again for every point, so that the stream grows as fast as it can.
void StreamStress::drawAt(Vec2 place) {
    // The brush goes in ahead of the point it belongs to. At the start of a stroke there is none
    // yet to take it from.
    if (stroke_) packer_->packBrush(stroke_->step.brush, stroke_->layer, stroke_->fingerId);
    RecordStress::drawAt(place);
}

std::string StreamStress::status() const {
    return RecordStress::status() + ", " + std::to_string(canvas_->texture()->count());
}

void StreamStress::onRemove() {
    RecordStress::onRemove();
    // The stream is written as a whole on leaving; a failure is logged and nothing else depends on
    // it.
    if (!writeFile("pack", packer_->stream(), Folder::temporary)) log("could not write pack");
}

// --- Objects

void TextureStress::init(const std::any& params) {
    CanvasStress::init(params);
    const Screen area = screen();
    texture_ = new CanvasTexture(area.RW, area.RH);
    // One picture shows the whole texture, so the shapes don't become objects of the layer.
    createIn<Image>(layer(), Picture(texture_), area.RW, area.RH, area.CX, area.CY);
    // A default is needed because drawing starts before a control has been tapped.
    newShape_ = newTriangle;
    for (const auto& shape : shapes) addControl(shape.first, [this, &shape] { newShape_ = shape.second; });
}

void TextureStress::drawAt(Vec2 place) {
    const Ref<Shape> shape = newShape_();
    shape->setFillColor(randomColour());
    // The texture has its origin in its middle: the centre of the screen becomes (0, 0).
    putAt(*shape, place - Vec2{screen().CX, screen().CY});
    texture_->draw(shape);
    texture_->invalidate();
    stepMax_ = 100;
}

}  // namespace ruxi::devtools
