/*
 * Builds a test screen with a large drawing sheet, a smaller second one and three groups of tools,
 * of which one is shown at a time. init() makes the sheets first, because the paint tools and the
 * wheel tools are built on the large one, and adds the buttons afterwards. A tap either switches
 * the group through showOnly() or calls the sheet or the paint tools directly. What comes out goes
 * to the log.
 */
#include "devtools/recorder/recorder_parts.h"

#include "devtools/trials/trial_button.h"
#include "engine/display/helpers.h"
#include "lib/system/screen.h"

namespace ruxi::recorder {

namespace {

template <class Sheet>
Ref<Sheet> addPaper(Group& parent, Vec2 size, Vec2 place) {
    const Ref<Sheet> sheet = createIn<Sheet>(parent, size);
    putAt(*sheet, place);
    // The rectangle is made after whatever the sheet put into itself, so it has to go behind that
    // to serve as the paper.
    sheet->sendToBack(createIn<Rect>(*sheet, 0, 0, size.x, size.y));
    return sheet;
}

}  // namespace

void RecorderParts::init(const std::any&) {
    backdrop().setFillColor(Colour::fromHex("#e4e4e4"));
    addSheet();
    addWheelTools();
    addCombination();
    // Along the right edge: the tools take the bottom of the screen.
    double place = screen().T - 40;
    // The height is raised before it is used, so the first button stands at T + 80, the second at
    // T + 200, and so on downwards.
    const auto add = [&](const char* control, std::function<void()> onTap) {
        devtools::addTrialButton(layer(), control, {screen().R - 160, place += 120}, std::move(onTap));
    };
    add("draw", [this] { showOnly(paintTools_); });
    add("wheels", [this] { showOnly(wheelTools_); });
    add("combination", [this] { showOnly(combination_); });
    add("undo", [this] { sheet_->undo(); });
    add("toData", [this] {
        const Json info = sheet_->toData();
        log("records", info["data"][0].size(), info["data"][1].size(), "wheels",
            info["layout"]["wheels"].size());
        const Json other = otherSheet_->toData({})["data"];
        log("other sheet", other[0].size(), other[1].size());
    });
    add("selectByIndex", [this] { paintTools_->selectByIndex(0); });
    add("resetToDefaultBrush", [this] { paintTools_->resetToDefaultBrush(); });
    add("setCanvasLayer", [this] { paintTools_->setCanvasLayer(*otherSheet_); });
    // Needs all three groups, so it comes after the calls that make them.
    showOnly(paintTools_);
}

void RecorderParts::addSheet() {
    sheet_ = addPaper<LayeredCanvasManager>(layer(), {1160, 800}, {screen().CX - 150, screen().CY});
    otherSheet_ = addPaper<CanvasManager>(layer(), {400, 300}, {screen().CX + 230, screen().CY - 580});
    sheet_->onTimeUp.add([this] { log("time is up"); });
    paintTools_ = createIn<RecorderTools>(layer(), *sheet_);
}

void RecorderParts::addWheelTools() {
    wheelTools_ = createIn<Group>(layer());
    const auto manager = createIn<WheelManagerNew>(
        *wheelTools_, *this, *sheet_, [] { return 0; }, [this](bool canGo) { log("can go on", canGo); });
    const Ref<Slider> slider = createIn<Slider>(*wheelTools_, {.top = car::buttonImages + "sizeButton.png",
                                                               .bottom = car::buttonImages + "size.png"});
    putAt(*slider, {screen().L + 60, screen().CY - 200});
    // The callback holds a bare pointer, which relies on the manager staying in wheelTools_.
    sizes_.emplace(transMgr, slider,
                   [manager = manager.get()](DisplayObject& wheel) { manager->checkBounds(wheel); });
    sizes_->makeScaleSliderVisible(false);
    const auto picker = createIn<WheelPicker>(
        *wheelTools_, 1, [this] { log("add_wheel"); }, layer(), *manager, *sizes_);
    sheet_->replcaeWheelsTouchListener(*picker);
}

void RecorderParts::addCombination() {
    const std::string role = "animal";
    // The manager is made inside the member, so the reference given to the scene still holds when
    // this method has returned.
    const auto scene = createIn<CombinationScene>(layer(), *this, role, combinationMgr_.emplace(role));
    scene->onAllDropped.add([this] { log("every part was dropped"); });
    combination_ = scene;
}

// With the paint tools both sheets show and the large one is ready for drawing. With the wheels
// only the large sheet stays, ready for wheels. With the combination both sheets are hidden.
void RecorderParts::showOnly(const Ref<Group>& tools) {
    for (const Ref<Group>& each : {Ref<Group>(paintTools_), wheelTools_, combination_})
        each->isVisible = each == tools;
    sheet_->isVisible = tools != combination_;
    otherSheet_->isVisible = tools.get() == paintTools_.get();
    otherSheet_->isVisible ? sheet_->prepareToDraw() : sheet_->prepareToWheel();
}

}  // namespace ruxi::recorder
