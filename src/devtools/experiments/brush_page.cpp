/*
 * Lets a tester change one brush in several ways while drawing with it. The canvas and the
 * controls share brush_, so a change reaches the canvas without being passed on. Choosing a preset
 * or the eraser loads new settings into that same brush; loadPreset() therefore refreshes the
 * toggles, and chooseColour() applies mode, colour and slider again afterwards.
 */
#include "devtools/experiments/brush_page.h"

#include "app/car/document/car_config.h"
#include "app/ui/corner_buttons.h"
#include "devtools/experiments/helpers.h"
#include "devtools/trials/trial_button.h"
#include "engine/display/helpers.h"
#include "lib/graphics/display.h"
#include "lib/ui/component/button.h"
#include "lib/ui/component/tab_control.h"

namespace ruxi::devtools {

namespace {

constexpr double tileSide = 100, tilePitch = 105, nudge = 10;
constexpr double buttonSide = 128, togglePitch = 150, rowHeight = 180;

Ref<Group> addTile(Group& parent, const std::string& name, Vec2 place, double side) {
    const Ref<Group> tile = createIn<Group>(parent, place.x, place.y);
    // The name is more than a label: choosePreset() reads the preset's name from it.
    tile->name = name;
    createIn<Rect>(*tile, 0, 0, side, side)->setFillColor(black);
    return tile;
}

void addTip(Group& tile, const BrushPreset& preset) {
    // A preset without pictures is shown as a circle of its own diameter, others by their first
    // picture.
    if (preset.fills.empty())
        newCircle(tile, 0, 0, preset.size / 2, 1.5 / preset.size);
    else
        createIn<Image>(tile, "assets/images/brushes/" + std::string(preset.fills.front()));
}

}  // namespace

BrushTest::BrushTest()
    : BrushPage("BrushTest",
                {.presets = {"default", "brush01", "brush02", "brush03", "brush04", "brush05", "brush06",
                             "brush08", "brush09", "brush10", "brush11", "brushCrayon"},
                 .sliderFolder = car::drawImages + "brush_menu/",
                 .scrolls = true}) {}

TestCanvasObject::TestCanvasObject()
    : BrushPage("TestCanvasObject",
                {.presets = {"default", "brush01", "brush02", "brush03", "brush04", "brush05", "brush06",
                             "brush08", "brush09", "brush10", "brushCrayon"},
                 .sliderFolder = car::buttonImages}) {}

void BrushPage::init(const std::any&) {
    const Screen area = screen();
    backdrop().setFillColor(Colour::fromHex("#ededed"));
    const Ref<BaseCanvas> canvas = createIn<BaseCanvas>(layer(), {area.RW, area.RH, brush_});
    putAt(*canvas, {area.CX, area.CY});
    brush_->setColor(red);
    addSliderAndColours();

    addSquareButton(layer(), "clear", rightCorner(), buttonSide, {0.4, 0.2, 0}, [canvas] {
        // Strokes under a finger are ended first, so that none goes on across the cleared canvas.
        canvas->endAllFingers();
        canvas->clear();
    });
    addPresets();
    addToggle("Track Dir", &BaseBrush::trackDirection);
    addToggle("Random", &BaseBrush::randomDirection);
}

void BrushPage::addSliderAndColours() {
    const Screen area = screen();
    slider_ = createIn<Slider>(layer(), {.top = setup_.sliderFolder + "sizeButton.png",
                                         .bottom = setup_.sliderFolder + "size.png",
                                         .onMove = [this] { applySlider(); }});
    slider_->top->name = "size";
    putAt(*slider_, {rightCorner().x, area.CY});
    colours_ = createIn<car::ColorPicker>(layer(), Vec2{area.RW, rowHeight});
    putAt(*colours_, {area.bounds().centre().x, area.B - rowHeight / 2});
    // The listener is added after this first choice, so chooseColour() does not run for it; init()
    // has already set red.
    colours_->select(0);  // the red one
    colours_->onSelect.add([this] { chooseColour(); });
}

void BrushPage::addPresets() {
    const Ref<Container> window =
        createIn<Container>(layer(), leftCorner().x, screen().CY, tileSide, 0.78 * screen().H);
    // Centres the column: 12 presets span 11 steps of 105, so the first tile starts 577.5 above
    // the middle. The shift by -nudge is undone for the chosen tile, whose x becomes nudge: it
    // stands at 0 and the others at -10.
    column_ =
        createIn<Group>(*window, -nudge, -tilePitch * static_cast<double>(setup_.presets.size() - 1) / 2);
    for (const std::string& module : setup_.presets)
        addTip(*addTile(*column_, module, {0, tilePitch * column_->count()}, tileSide),
               findBrushPreset(module));
    const auto choose = [this](const component::TabEvent& event) {
        choosePreset(*event.tab);
        return true;
    };
    component::add<component::TapControl>(
        *column_,
        {.onTriggered = choose, .otherTabsCall = [](const component::TabEvent& event) { event.tab->x = 0; }});
}

// At most one toggle is on.
void BrushPage::addToggle(const std::string& label, bool BaseBrush::*flag) {
    // The number of toggles so far sets the place, so it must be read before push_back() below.
    const Vec2 place =
        rightCorner() + Vec2{0, cornerStep + togglePitch * static_cast<double>(toggles_.size())};
    const Ref<Group> tile = addTile(layer(), label, place, buttonSide);
    toggles_.push_back({flag, createIn<Text>(*tile, {.text = label, .size = 30, .width = buttonSide})});
    const auto flip = [this, flag] {
        BaseBrush& brush = *brush_;
        // Own flag flips, the others go off. If "Random" is on, a tap on "Track Dir" sets the
        // first flag and clears the second; another tap clears both. The flag is read just at its
        // own entry, so it flips once.
        for (const Toggle& toggle : toggles_) brush.*toggle.flag = toggle.flag == flag && !(brush.*flag);
        showToggles();
    };
    component::add<component::Button>(*tile, {.onRelease = flip});
}

void BrushPage::choosePreset(DisplayObject& tile) {
    tile.x = nudge;
    preset_ = tile.name;
    loadPreset(preset_);
    // The middle of the slider is scale 1 in applySlider(), the preset's own size.
    slider_->setSliderValue(0.5);
    if (setup_.scrolls) scrollTo(tile);
}

void BrushPage::chooseColour() {
    const std::optional<Colour> colour = colours_->getCurrentColor();
    // No colour means the eraser. The test for eraser mode must come before setMode(), which would
    // hide that the chosen preset has to be brought back.
    if (!colour)
        loadPreset("brushEraser");
    else if (brush_->isEraserMode())
        loadPreset(preset_);
    brush_->setMode(colour ? BrushMode::draw : BrushMode::erase);
    if (colour) brush_->setColor(*colour);
    applySlider();
}

// A preset may set the directions too.
void BrushPage::loadPreset(const std::string& module) {
    brush_->loadPreset(findBrushPreset(module));
    showToggles();
}

void BrushPage::applySlider() {
    // Slider value 0 gives size scale 1.5, 0.5 gives 1, and 1 gives 0.125. The steeper factor 1.75
    // makes the lower half shrink faster, yet the scale stays above 0. The swatches go along more
    // gently, from 1.1 to 0.9.
    const double above = 0.5 - slider_->value();
    colours_->setSwatchScale(1 + 0.2 * above);
    brush_->setSizeScale(1 + (above >= 0 ? above : 1.75 * above));
}

void BrushPage::scrollTo(const DisplayObject& tile) {
    const Bounds window = column_->parent()->contentBounds(), column = column_->contentBounds();
    const double below = tile.worldPlace().y - screen().CY;
    // y grows downwards. A tile above the middle moves the column down, but no further than its
    // hidden part: 200 above the middle with 120 hidden gives 120. A tile below the middle does
    // the same upwards.
    const double way =
        below < 0 ? std::min(window.yMin - column.yMin, -below) : -std::min(column.yMax - window.yMax, below);
    // A scroll that is still running is dropped, so that two transitions don't pull at the same y.
    transMgr.cancel(column_);
    transMgr.add(column_, {.time = 300, .y = column_->y + way});
}

void BrushPage::showToggles() {
    for (const Toggle& toggle : toggles_) toggle.label->setFillColor(brush().*toggle.flag ? red : white);
}

}  // namespace ruxi::devtools
