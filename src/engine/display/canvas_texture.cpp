#include "engine/display/canvas_texture.h"

#include <algorithm>
#include <utility>

#include "engine/display/canvas_list.h"
#include "engine/display/canvas_plan.h"
#include "engine/draw/graphics.h"

// Joins two halves: a list of what was drawn, and a plan that paints it. Objects are
// painted into the plan at once, since they may change before it is carried out.

namespace ruxi {

namespace {

// What all canvases show on which nothing was painted yet.
GlTexture& blankPicture() {
    static auto* blank = new GlTexture;
    static int opening = 0;
    needGraphics();
    if (std::exchange(opening, graphicsOpening()) != graphicsOpening()) *blank = GlTexture(1, 1, "\0\0\0\0");
    return *blank;
}

bool everything(int) {
    return true;
}

}  // namespace

CanvasTexture::CanvasTexture(double width, double height, double pixelsPerUnit)
    : width_(width), height_(height) {
    const double pixelWidth = roundHalfUp(width * pixelsPerUnit),
                 pixelHeight = roundHalfUp(height * pixelsPerUnit);
    if (!(pixelWidth >= 1 && pixelHeight >= 1 && pixelWidth <= 8192 && pixelHeight <= 8192))
        throw ProgramError("a canvas cannot have " + std::to_string(pixelWidth) + " x " +
                           std::to_string(pixelHeight) + " pixels");
    const Transform frame{pixelsPerUnit, 0, 0, pixelsPerUnit, pixelWidth / 2, pixelHeight / 2};
    list_ = std::make_unique<CanvasList>(frame);
    plan_ = std::make_unique<CanvasPlan>(*this, frame, static_cast<int>(pixelWidth),
                                         static_cast<int>(pixelHeight));
}

CanvasTexture::~CanvasTexture() = default;

// --- Drawing

void CanvasTexture::draw(const Ref<DisplayObject>& object) {
    list_->queue(object);
}

void CanvasTexture::draw(StampBatch stamps) {
    if (stamps.stamps.empty()) return;
    stamps.stamps.shrink_to_fit();
    list_->queue(std::make_shared<const StampBatch>(std::move(stamps)));
}

void CanvasTexture::invalidate() {
    if (!list_->hasQueued()) return;
    plan_->finishReader();
    const int first = count();
    list_->takeIn();
    std::optional<Bounds> changed;
    for (int i = first; i < count(); ++i) {
        const CanvasPaint paint = list_->paint(i);
        if (paint.area) changed = changed ? changed->united(*paint.area) : paint.area;
        plan_->add(paint);
    }
    if (!hasUndo()) erase(0, everything);
    if (changed) touchPart(*changed);
}

void CanvasTexture::redraw() {
    if (!hasUndo()) return;
    plan_->finishReader();
    plan_->dropCheckpointsAfter(list_->firstChanged(0, plan_->checkpoint().count));
    const int first = plan_->checkpoint().count;
    std::optional<Bounds> part = plan_->repairable(list_->costFrom(first));
    if (part && list_->firstChanged(first, count()) < count()) part.reset();
    if (part)
        touchPart(*part);
    else
        touchVersion();
    plan_->restart(part);
    for (int i = first; i < count(); ++i) plan_->add(list_->paint(i), part, !part || i + 1 == count());
}

void CanvasTexture::touchPart(const Bounds& pixels) {
    const double width = pixelWidth(), height = pixelHeight();
    touchVersion({pixels.xMin / width, pixels.yMin / height, pixels.xMax / width, pixels.yMax / height});
}

void CanvasTexture::repaint() {
    plan_->finishReader();
    touchVersion();
    plan_->differ({});
    // What the list remembers is how its objects look in the checkpoints.
    for (int i = 0; i < count(); ++i) plan_->add(list_->look(i));
}

// --- The list

void CanvasTexture::endUndo() {
    if (!hasUndo()) return;
    invalidate();
    plan_->endUndo();
    erase(0, everything);
}

bool CanvasTexture::hasUndo() const {
    return plan_->hasUndo();
}

int CanvasTexture::count() const {
    return list_->count();
}

const CanvasTexture::Entry& CanvasTexture::entry(int index) const {
    if (index < 0 || index >= count()) throw ProgramError("a canvas has no entry " + std::to_string(index));
    return list_->entry(index);
}

void CanvasTexture::removeLast(int count) {
    invalidate();
    remove(std::max(0, this->count() - count), count);
}

void CanvasTexture::remove(int first, int count) {
    invalidate();
    erase(first, [=](int index) { return index - first < count; });
}

void CanvasTexture::removeIf(const std::function<bool(const Entry&)>& test, int first) {
    invalidate();
    erase(first, [&](int index) { return test(list_->entry(index)); });
}

void CanvasTexture::removeAll() {
    invalidate();
    const bool wasBlank = plan_->isBlank();
    erase(0, everything);
    // A wiped canvas is that of an empty list: undo can begin here.
    if (wasBlank) plan_->restart();
}

void CanvasTexture::erase(int first, const std::function<bool(int)>& goes) {
    std::vector<int> going;
    for (int i = std::max(0, first); i < count(); ++i)
        if (goes(i)) going.push_back(i);
    if (going.empty()) return;
    if (hasUndo()) {
        plan_->forgetFrom(going.front());
        for (const int index : going) {
            const bool isObject = std::holds_alternative<Ref<DisplayObject>>(entry(index));
            plan_->differ(isObject ? std::nullopt : list_->look(index).area);  // it may have changed
        }
    }
    list_->erase(going);
}

// --- The picture

bool CanvasTexture::isBlank() const {
    return plan_->isUnpainted();
}

GlTexture& CanvasTexture::picture() {
    return plan_->picture();
}

bool CanvasTexture::allocateAhead() {
    return plan_->allocate();
}

int CanvasTexture::pixelWidth() {
    return plan_->width;
}
int CanvasTexture::pixelHeight() {
    return plan_->height;
}
unsigned CanvasTexture::glName() {
    return isBlank() ? blankPicture().name() : picture().name();
}
int CanvasTexture::checkpointCount() const {
    return plan_->checkpointCount();
}

void CanvasTexture::prepareSmall(int copies) {
    plan_->makeRoomForSmallerCopies();
    if (isBlank()) return;
    GlTexture& whole = picture();
    copyVersions_.resize(whole.mipmaps());  // none, when the picture was replaced
    for (int i = 0; i < std::min(copies, whole.mipmaps()); ++i)
        if (copyVersions_[i] != version())
            whole.renewMipmap(i + 1, changedSince(std::exchange(copyVersions_[i], version())));
    whole.makeMipmaps(copies);
    copyVersions_.resize(whole.mipmaps(), version());
}

}  // namespace ruxi
