/*
 * Turns what is picked in the colour bar, brush column and size slider into the state of one
 * shared brush. Each of these controls ends in updateBrush(), which reads the picks afresh, sets
 * mode, preset and colour, lets apply() set the size and then refreshes the preview.
 * setCanvasLayer() hands that brush to a canvas, so later picks reach the canvas through the brush
 * itself. Most of the controls sit in a drawer that toggle() moves aside, while slide_ moves the
 * whole layout.
 */
#include "app/car/painting/paint_tools.h"

#include "engine/display/helpers.h"
#include "lib/config/app.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/component/button.h"

namespace ruxi::car {

void PaintTools::build() {
    layout_ = createIn<LayoutNode>(*this, "scene_draw");
    slide_.emplace(layout_, transMgr_);
    drawer_ = createIn<Group>(*layout_);
    // The hide button is not moved into the drawer, so it stays reachable when the drawer has slid
    // away; the drawer goes to the back to lie beneath it.
    layout_->sendToBack(drawer_);
    addColorBar();
    for (const char* key : {"bgToolbar", "slider", "brush"}) drawer_->insert(layout_->require(key));
    addBrushColumn();
    addSlider();
    addHideButton();
    // updateBrush() reads picker, slider, bubble and preview, so the picker is connected and the
    // slider set only when all of them exist.
    colorPicker_->onSelect.add([this] { updateBrush(); });
    slider_->setSliderValue(options_.size.value_or(app().config.has_painting_mask ? 0.5 : 0.2));
}

void PaintTools::addColorBar() {
    const Ref<DisplayObject> bar = layout_->require("bgColorBar"), toolbar = layout_->require("bgToolbar");
    drawer_->insert(bar);
    bar->setWidth(screen().RW);
    bar->x = screen().bounds().centre().x;
    // Measured once, after the bar has its width and while the drawer is in; barTop() therefore
    // gives the same edge when the tools are slid away.
    barTop_ = bar->contentBounds().yMin;
    blockTouches(*bar);
    blockTouches(*toolbar);

    constexpr double overlap = 16;  // the row runs in under the toolbar
    // With the toolbar's left edge at 900 and screen().L at 0, the row is 916 wide and centred at
    // 458.
    const double width = toolbar->contentBounds().xMin - screen().L + overlap;
    colorPicker_ =
        createIn<ColorPicker>(*drawer_, Vec2{width, bar->height()}, options_.palette, options_.pitch);
    colorPicker_->translate(screen().L + width / 2, bar->y + 10);
}

void PaintTools::addBrushColumn() {
    PopOutColumnOptions column{.onChoose = [this](int index) {
        brushTypeName_ = options_.brushes[index].preset;
        updateBrush();
    }};
    // Icons are added in the order of options_.brushes, because onChoose uses the button's index
    // to look up the preset there.
    for (const course::BrushButton& button : options_.brushes) column.icons.emplace_back(button.filename);
    brushColumn_ = createIn<PopOutColumn>(*layout_->require<Group>("brush"), column);
}

void PaintTools::addSlider() {
    bubble_ = layout_->require<Group>("brush-size");
    const LayoutRecord& room = layout_->info("brush-size/size");
    preview_ =
        createIn<BrushPreview>(*layout_->require<Group>("brush-size/size"), *brush_, room.width, room.height);
    resetGroupCenter(*bubble_);
    bubble_->alpha = 0;

    // Builds a callback that fades the size bubble, in on press and out on release. The running
    // fade is cancelled first, or after a quick tap two fades would work on the same alpha.
    const auto fadeTo = [this](double alpha) {
        return [this, alpha] {
            transMgr_.cancel(bubble_);
            transMgr_.add(bubble_, {.time = 200, .alpha = alpha});
        };
    };
    slider_ = createIn<Slider>(*layout_->require<Group>("slider"), {.top = buttonImages + "sizeBttn.png",
                                                                    .bottom = buttonImages + "sizeBase.png",
                                                                    .isHorizontal = true,
                                                                    .onPress = fadeTo(1),
                                                                    .onMove = [this] { updateBrush(); },
                                                                    .onRelease = fadeTo(0)});
}

void PaintTools::addHideButton() {
    const Ref<Group> button = layout_->require<Group>("hide-btn");
    resetGroupCenter(*button);
    component::add<component::Button>(*button, {.overScale = 0.99, .onRelease = [this] { toggle(); }});
}

void PaintTools::toggle() {
    constexpr double time = 300;
    // isShown_ flips at the start of a slide, so a tap in the middle would turn the drawer round;
    // it is dropped until the slide is over.
    if (toggling_ && !toggling_->isOver()) return;  // a second tap belongs to the first
    isShown_ = !isShown_;
    const Ref<DisplayObject> arrow = layout_->require("hide-btn/btnHideToolbarArrow");
    toggling_ = transMgr_.add(drawer_, {.time = time, .x = isShown_ ? 0 : screen().RW});
    transMgr_.add(arrow, {.time = time, .rotation = isShown_ ? 0 : 180});
}

void PaintTools::setCanvasLayer(GridCanvas& canvas) {
    canvas_ = &canvas;
    canvas.setBrush(brush_);
    // Brings the new canvas in line at once, since apply() also sets a flag on the canvas and not
    // just on the brush.
    updateBrush();
}

void PaintTools::pick(int colourIndex, double size) {
    colorPicker_->select(colourIndex);
    slider_->setSliderValue(size);
}

void PaintTools::apply(const PaintChoice& choice) {
    constexpr double smallest = 0.125, range = 1.75;
    // At a max_brush_scale of 1 the slider's 0, 0.5 and 1 give 0.125, 1 and 1.875. A smaller
    // factor can't push the brush below 0.125: at 0.5 the lowest value would be 0.0625 and is
    // raised.
    brush_->setSizeScale(std::max(smallest, (choice.size * range + smallest) * app().config.max_brush_scale));
    if (canvas_) canvas_->isLegacy = choice.preset == "default";
}

// The brush follows from what is picked, in whatever order that was.
void PaintTools::updateBrush() {
    // No colour means the eraser. brushTypeName_ keeps the chosen brush meanwhile, so picking a
    // colour again brings its preset back.
    const std::optional<Colour> colour = colorPicker_->getCurrentColor();
    brush_->setMode(colour ? BrushMode::draw : BrushMode::erase);
    brush_->loadPreset(findBrushPreset(colour ? brushTypeName_ : "brushEraser"));
    brush_->setColor(colour.value_or(Colour()));
    apply({colour, brushTypeName_, slider_->value()});

    bubble_->x = drawer_->contentToLocal(slider_->top->worldPlace()).x;  // as if the drawer were in
    preview_->refresh();
}

}  // namespace ruxi::car
