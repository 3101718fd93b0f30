/*
 * Tries out popups, a step bar and a loading sprite in one scene, with no real drawing behind
 * them. Two cells and the step bar lead to the popups, and what the user picks there comes back as
 * a callback that changes the text said_. The tray layout has to be loaded before the cells, which
 * are placed inside it.
 */
#include "devtools/trials/widgets_trial.h"

#include "engine/base/random.h"
#include "engine/display/image.h"
#include "lib/popups/calculater.h"
#include "lib/popups/draw_complete.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/logo.h"
#include "lib/ui/widget.h"

namespace ruxi::devtools {

void WidgetsTrial::onCreate() {
    tray_ = createIn<LayoutNode>(view(), "assets/images/scene/draw/tabs/layout.json");
    said_ = createIn<Text>(view(), {.text = "hello",
                                    .x = 768,
                                    .y = 1000,
                                    .size = 80,
                                    .font = Font::rounded,
                                    .colour = Colour::fromHex("4A2F3A")});
    makeCells();
    makeSteps();
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void WidgetsTrial::onShow(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo([] {});
}

void WidgetsTrial::makeCells() {
    addCell("gallery", -250, [this](Vec2 place) { openDrawing(place); });
    addCell("share", 250, [this](Vec2 place) { openGate(place); });
}

// A button that bounces and then opens something out of its place.
void WidgetsTrial::addCell(const std::string& name, double x, Callback<Vec2> open) {
    // The path names a group in layout.json and the result is used unchecked, so renaming that
    // group there breaks the cells.
    Group& room = *tray_->getChild("group/draw").as<Group>();
    const auto bounce = [this, open](ui::Button& button) {
        // The place is read after the bounce, in world coordinates, because the popup is opened in
        // the view and not in the tray's group.
        releaseAnimate(*this, &button, [open, &button] { open(button.worldPlace()); });
    };
    widget::newEasyButton(room, *this,
                          {.image = "assets/images/buttons/" + name + ".png", .onRelease = bounce})
        ->x = x;
}

void WidgetsTrial::makeSteps() {
    // The first step keeps the default settings; the second neither waits for the page nor can be
    // left.
    steps_ = createIn<StepController>(
        view(), *this,
        StepControllerOptions{
            .steps = {{.prepare = [this] { say("draw"); }},
                      {.prepare = [this] { say("add stickers"); }, .waitsForPage = false, .canLeave = false}},
            .onFinish = [this] { openDrawing(said_->worldPlace()); },
            .onHomeBack = [] { gotoSceneBehindLoading({"tour"}, transition::back()); }});
    // Nothing has to be drawn here first, so the way to the next step is open at once.
    steps_->setCanGoToNextStep(true);
}

void WidgetsTrial::openDrawing(Vec2 place) {
    // Made without a parent, since the popup receives it through its options.
    const Ref<Image> drawing = ruxi::create<Image>("assets/images/scene/loading/loading.png");
    const Ref<DrawComplete> popup = createIn<DrawComplete>(
        view(), *this,
        DrawCompleteOptions{
            .drawing = drawing, .onBack = [this] { save(); }, .onClose = [this] { say("go on"); }});
    popup->popupMotion->popup(PopupFrom{place.x, place.y});
}

// As if it took a moment.
void WidgetsTrial::save() {
    loading_sprite::show();
    timerMgr.setTimeout(600, [this] {
        loading_sprite::hide();
        say("saved");
    });
}

void WidgetsTrial::openGate(Vec2 place) {
    // Seeded on each opening and before the gate is made, so that opening it again gives the same
    // question.
    random().seed(4);  // so that a played file knows the answer
    const Ref<Calculater> gate = ruxi::create<Calculater>([this] { say("passed"); });
    gate->popup({place.x, place.y});
}

}  // namespace ruxi::devtools
