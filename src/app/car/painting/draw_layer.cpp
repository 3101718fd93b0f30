/*
 * Puts a figure to be painted over a level and reports the result back to it. build() assembles
 * canvas, paint tools, preview, small copy and confirm button once and leaves the sheet parked
 * below the screen. show() slides it in and switches drawing on; stamps on the canvas then lead to
 * offerConfirm(), and a tap on the button runs confirm(), which hides the sheet before it hands
 * the painted shapes to the level. The sound exists from show() until clear(), so the canvas
 * callbacks test for it.
 */
#include "app/car/painting/draw_layer.h"

#include "app/car/painting/paint_tools.h"
#include "engine/dialogs/house_look.h"
#include "engine/files/folders.h"
#include "levels/runtime/helper.h"
#include "lib/graphics/display.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/widget.h"

namespace ruxi::car {

namespace {

constexpr double layoutDelay = 1500;
constexpr double margin = 40;
constexpr double smallCopyScale = 0.25;
// Here areas are coloured, so the brush begins broad and red, not as the car page's black line.
constexpr int firstColour = 0;
constexpr double firstSize = 0.7;

// build() parks the sheet at this y and hide() slides it back there, while show() brings it to 0.
double hiddenY() {
    return screen().RH * 1.05;
}

}  // namespace

DrawLayer::DrawLayer(levels::LevelContext& ctx, std::string figure, Ref<DisplayObject> tag)
    : ctx_(&ctx), jsonName_(std::move(figure)), tag_(std::move(tag)) {}

void DrawLayer::build() {
    name = "painting";
    const Screen area = screen();
    blockTouches(*addFullScreenColorBackground(*this, house::paper));
    const Ref<PaintTools> tools = createIn<PaintTools>(*this);
    // The tools are built before the canvas because their colour bar limits its height. With
    // area.T at 0 and the bar's edge at 600, the canvas layer is 600 high and centred at 300.
    const double bottom = tools->barTop();

    canvasLayer_ = createIn<SpineCanvasLayer>(*this, jsonName_, Vec2{area.RW, bottom - area.T});
    canvasLayer_->translate(area.bounds().centre().x, (area.T + bottom) / 2);
    canvasLayer_->stamped.add([this] { offerConfirm(); });
    // The sound gets the squared distance, so a move of 3 and 4 passes 25 and no root is taken.
    canvasLayer_->drawMoved.add([this](double dx, double dy) {
        if (sound_) sound_->paint(dx * dx + dy * dy);
    });
    canvasLayer_->drawReleased.add([this] {
        if (sound_) sound_->stopPaint();
    });
    tools->setCanvasLayer(*canvasLayer_);
    tools->pick(firstColour, firstSize);
    addPreview();
    addSmallCopy(bottom);
    addConfirmButton();
    // The tools were created before the canvas layer and would otherwise lie beneath it.
    bringToFront(tools);

    slide_.emplace(this, context_.transMgr);
    y = hiddenY();
    isVisible = false;
}

void DrawLayer::addPreview() {
    const std::string path = canvasLayer_->figure().getSkinRootPath() + "preview.png";
    const std::optional<PictureSize> size = recordedSize(path);
    // A figure without a recorded preview size just goes without the picture.
    if (!size) return;
    createIn<Image>(*this, path, screen().R - margin - size->width / 2,
                    screen().T + margin + size->height / 2);
}

void DrawLayer::addSmallCopy(double bottom) {
    // The clone draws from the same canvas textures as the big figure, so it carries the same
    // paint.
    const Ref<SpineAnimation> copy = clonePainting(*this);
    copy->name = "small copy";
    copy->scale(smallCopyScale, smallCopyScale);
    copy->x = screen().L + margin + copy->contentWidth() / 2;
    copy->y = bottom - margin - copy->contentHeight() / 2;
}

void DrawLayer::addConfirmButton() {
    const std::string images = "assets/images/scene/common/";
    go_ = widget::newNeedToConfirmButton(*this, context_, images + "next.png", images + "confirm.png",
                                         [this] { confirm(); });
    go_->translate(screen().R - margin - go_->width() / 2, screen().CY);
    go_->isVisible = false;
}

// It stays, also when paint is erased again.
void DrawLayer::offerConfirm() {
    // Runs on stamps and again from show(): confirm() has hidden the button, and a figure that is
    // still fully painted must offer it at once when the sheet returns.
    if (canvasLayer_->isAllPainted()) go_->isVisible = true;
}

void DrawLayer::show(double time) {
    // When the slide refuses to start, neither visibility, sound nor drawing is touched.
    if (!slide_->in({.time = time, .y = 0})) return;
    isVisible = true;
    if (!sound_) sound_.emplace().init();
    canvasLayer_->setDrawable(true);
    offerConfirm();
}

void DrawLayer::hide() {
    if (!isVisible) return;
    canvasLayer_->setDrawable(false);
    canvasLayer_->endAllFingers();
    // The sheet has to stay visible while it slides, so the flag falls when the slide ends.
    // clear() below cancels timers but no transitions and therefore leaves this slide running.
    slide_->out({.y = hiddenY(), .onComplete = [this] { isVisible = false; }});
    clear();
}

void DrawLayer::start() {
    // clear() cancels this timer, so a sheet hidden within the 1500 ms does not lay its figure
    // out.
    context_.timerMgr.setTimeout(layoutDelay, [this] { canvasLayer_->figure().layOut(); });
}

void DrawLayer::confirm() {
    // The level may drop the layer while it handles the report; this reference keeps the object
    // alive until the method returns.
    const Ref<DrawLayer> alive = this;
    go_->isVisible = false;
    go_->switchBack();
    hide();
    // The temporary references hold context and tag for the whole call, even if onRemove() empties
    // ctx_ in the middle of it.
    levels::reportPainting(*Ref(ctx_), Ref(tag_), {this, canvasLayer_->getFinalPhysicShapes()});
}

void DrawLayer::clear() {
    context_.timerMgr.cancelAll();
    if (sound_) sound_->destroy();
    sound_.reset();
}

void DrawLayer::onRemove() {
    clear();
    slide_.reset();
    ctx_ = nullptr;
}

Ref<levels::PaintingLayer> newDrawLayer(levels::LevelContext& ctx, const std::string& figure,
                                        const Ref<DisplayObject>& tag) {
    // The name becomes part of file paths further down, so it is checked before anything is built
    // from it.
    if (!isSafeName(figure)) throw ProgramError("\"" + figure + "\" is not the name of a role");
    // Held by this group alone, a layer that fails half built is removed with it.
    const Ref<Group> cradle = new Group;
    const Ref<DrawLayer> layer = createIn<DrawLayer>(*cradle, ctx, figure, tag);
    stage().insert(layer);
    return layer;
}

}  // namespace ruxi::car
