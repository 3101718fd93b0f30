#include "devtools/recorder/recorder_parts.h"

#include "app/ui/corner_buttons.h"
#include "devtools/recorder/recorder_tools.h"
#include "devtools/trials/trial_button.h"

namespace ruxi::recorder {

void RecorderParts::init(const std::any&) {
    backdrop().setFillColor(Colour::fromHex("#e4e4e4"));
    addSheet();
    addWheelTools();
    addCombination();
    // Along the right edge: the tools take the bottom of the screen.
    double place = screen().T - 40;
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
    });
    showOnly(paintTools_);
}

void RecorderParts::addSheet() {
    const Vec2 size{1300, 800};

    sheet_ = createIn<LayeredCanvasManager>(layer(), size);
    putAt(*sheet_, {screen().CX, screen().CY});
    sheet_->sendToBack(createIn<Rect>(*sheet_, 0, 0, size.x, size.y));
    sheet_->onTimeUp.add([this] { log("time is up"); });
    paintTools_ = createIn<RecorderTools>(layer(), *sheet_);
}

void RecorderParts::addWheelTools() {
    wheelTools_ = createIn<Group>(layer());
    const auto manager = createIn<WheelManagerNew>(
        *wheelTools_, *this, sheet_->wheels(), [] { return 0; },
        [this](bool canGo) { log("can go on", canGo); });
    const Ref<Slider> slider = createIn<Slider>(*wheelTools_, {.top = car::buttonImages + "sizeButton.png",
                                                               .bottom = car::buttonImages + "size.png"});
    putAt(*slider, {screen().L + 60, screen().CY});
    sizes_.emplace(transMgr, slider,
                   [manager = manager.get()](DisplayObject& wheel) { manager->checkBounds(wheel); });
    sizes_->makeScaleSliderVisible(false);
    const auto picker = createIn<WheelPicker>(
        *wheelTools_, 1, [this] { log("add_wheel"); }, layer(), *manager, *sizes_);
    for (const Ref<Wheel>& wheel : sheet_->wheels().getAllWheels()) picker->makeDraggable(*wheel);
}

void RecorderParts::addCombination() {
    const std::string role = "animal";
    const auto scene = createIn<CombinationScene>(layer(), *this, role, combinationMgr_.emplace(role));
    scene->onAllDropped.add([this] { log("every part was dropped"); });
    combination_ = scene;
}

void RecorderParts::showOnly(const Ref<Group>& tools) {
    for (const Ref<Group>& each : {paintTools_, wheelTools_, combination_}) each->isVisible = each == tools;
    sheet_->isVisible = tools != combination_;
    tools == paintTools_ ? sheet_->prepareToDraw() : sheet_->prepareToWheel();
}

}  // namespace ruxi::recorder
