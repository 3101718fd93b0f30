#include "devtools/widgets_trial.h"

#include "engine/base/random.h"
#include "engine/display/image.h"
#include "lib/popups/calculater.h"
#include "lib/popups/draw_complete.h"
#include "lib/popups/loading.h"
#include "lib/system/logo.h"
#include "lib/ui/widget.h"

namespace ruxi {

void WidgetsTrial::onCreate() {
    tray_ = createIn<LayoutNode>(view(), "assets/images/scene/draw/tabs/layout.json");
    said_ = createIn<Text>(view(), {.text = "hello",
                                    .x = 768,
                                    .y = 1000,
                                    .size = 80,
                                    .font = Font::rounded,
                                    .colour = Colour::fromHex("4A2F3A")});
    makeCells();
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void WidgetsTrial::onShow(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo([] {});
}

void WidgetsTrial::makeCells() {
    Group& room = *tray_->getChild("group/draw").as<Group>();
    const auto cell = [&](const char* name, double x, void (WidgetsTrial::*open)(DisplayObject&)) {
        const std::string image = std::string("assets/images/buttons/") + name + ".png";
        widget::newEasyButton(
            room, *this,
            {.image = image, .onRelease = [this, open](ui::Button& button) { (this->*open)(button); }})
            ->x = x;
    };
    cell("gallery", -250, &WidgetsTrial::openDrawing);
    cell("share", 250, &WidgetsTrial::openGate);
}

void WidgetsTrial::openDrawing(DisplayObject& cell) {
    const Ref<Image> drawing = ruxi::create<Image>("assets/images/scene/loading/loading.png");
    const Ref<DrawComplete> popup = createIn<DrawComplete>(
        view(), *this,
        DrawCompleteOptions{
            .drawing = drawing, .onBack = [this] { say("saved"); }, .onClose = [this] { say("go on"); }});
    const Vec2 place = cell.worldPlace();
    popup->popupMotion->popup(PopupFrom{place.x, place.y});
}

void WidgetsTrial::openGate(DisplayObject& cell) {
    random().seed(4);  // so that a played file knows the answer
    const Ref<Calculater> gate = ruxi::create<Calculater>([this] { say("passed"); });
    const Vec2 place = cell.worldPlace();
    gate->popup({place.x, place.y});
}

}  // namespace ruxi
