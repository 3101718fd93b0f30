/*
 * Shows buttons over a vehicle and, on a tap, emits a signal and runs an order. An action finds or
 * builds the buttons for its key, then shows or hides them according to its status. While they are
 * shown, a timer moves them after the vehicle, and they hold the action that showed them. A tap
 * uses that action and hides them before its order runs.
 */
#include "engine/display/image.h"
#include "engine/display/text.h"
#include "engine/files/folders.h"
#include "levels/actions/action_table.h"
#include "levels/runtime/helper.h"
#include "lib/system/logger.h"
#include "lib/ui/component/button.h"

namespace ruxi::levels {

namespace {

constexpr double fanRadius = 250, firstAngle = 210, fanAngle = 120;
constexpr double bubbleLift = 0.55;  // of its own height, above the vehicle
constexpr double followPeriod = 10;
const std::string pictures = "assets/images/scene/game/";

// A fan of buttons, one for each event, or one thought bubble.
enum class TipKind { fan, bubble };

// Buttons that stay over a vehicle. They are made once; each showing says anew what a tap does.
class TipButtons : public LevelPart {
  public:
    // The vehicle must exist and have a parent, which Tips::run() checks. The view is placed
    // beside the vehicle, not inside it, so it does not turn or scale with it.
    TipButtons(LevelContext& ctx, TipKind kind, const Action& action)
        : ctx_(ctx), kind_(kind), vehicle_(action.ROLE), view_(createIn<Group>(*vehicle_->parent())) {
        view_->name = "tips";
        // The bubble's event and order stay empty here, because tap() reads them from the action
        // that shows it.
        if (kind == TipKind::bubble) {
            createIn<Image>(addButton("", ""), pictures + "thinking.png");
            return;
        }
        const std::vector<std::string> events = namesIn(action.text("events"));
        for (std::size_t index = 0; index < events.size(); ++index) {
            // The first event uses "order", the next ones "order1", "order2" and so on, which are
            // not declared properties and so come from the extension.
            const std::string order = index == 0 ? action.text("order")
                                                 : action.extension["order" + std::to_string(index)].toText();
            Group& button = addButton(events[index], order);
            // Three events stand at 210, 270 and 330 degrees, the middle one straight above since
            // y grows downwards. The test of index keeps a single event from dividing by zero.
            const double angle = radians(firstAngle + (index ? index * fanAngle / (events.size() - 1) : 0));
            button.translate(fanRadius * std::cos(angle), fanRadius * std::sin(angle));
            drawEvent(button, events[index]);
        }
    }

    void show(const Ref<Action>& action) {
        // Hiding first clears an earlier ticker, which would otherwise run on beside the new one.
        // It also empties action_, so the new action must be stored afterwards.
        hide();
        action_ = action;
        view_->isVisible = true;
        ticker_ = ctx_.timerMgr.setInterval(followPeriod, [this] { follow(); });
        // Places the buttons at once instead of after the first period. The ticker must exist by
        // now, since follow() may hide and clear it.
        follow();
    }

    void hide() {
        view_->isVisible = false;
        action_ = nullptr;
        ctx_.timerMgr.clearTimer(std::exchange(ticker_, {}));
    }

    void removeSelf() override {
        hide();
        view_->removeSelf();
    }

  private:
    static void drawEvent(Group& button, const std::string& event) {
        const std::string picture = pictures + "tips/" + event + ".png";
        // An event without a picture is written as text on a common base.
        if (isSafeName(event) && recordedSize(picture)) return void(createIn<Image>(button, picture));
        createIn<Image>(button, pictures + "common/base.png");
        createIn<Text>(button, {.text = event, .size = 50, .colour = {0, 0, 0, 0.8}});
    }

    Group& addButton(const std::string& event, const std::string& order) {
        const Ref<Group> button = createIn<Group>(*view_);
        button->name = event.empty() ? "thinking" : event;
        component::add<component::Button>(*button,
                                          {.onRelease = [this, event, order] { tap(event, order); }});
        return *button;
    }

    void tap(std::string event, std::string order) {
        // Handlers of the signal may remove these buttons, and hide() empties action_, so both are
        // held here until the tap is done. The context is held below for the same reason.
        const Ref<TipButtons> alive = this;
        const Ref<Action> action = action_;
        if (!action) return;
        if (kind_ == TipKind::fan) {
            ctx_.host->sndMgr->play("click");
        } else {
            event = action->text("event");
            order = action->text("order");
            // A bubble's order is kept only in braces; a bare word is dropped, though the signal
            // is still sent.
            if (!order.starts_with('{') || !order.ends_with('}')) order.clear();
        }
        const Ref<LevelContext> ctx = &ctx_;
        action->GAME->signals().emit(event, signalArgument(*action));
        Log.debug("Tips = " + event);
        // Comes before the order, which may show these same buttons again.
        hide();
        parseAndRun(*ctx, order, action->target);
    }

    void follow() {
        if (!view_->parent() || vehicle_->isRemoved()) return hide();
        const Bounds frame = vehicle_->getOriginBoundary()->contentBounds();
        const bool isFan = kind_ == TipKind::fan;
        const Vec2 place =
            view_->parent()->contentToLocal({frame.centre().x, isFan ? frame.centre().y : frame.yMin});
        view_->x = place.x;
        // The bubble's y lies above the vehicle's top edge: with a height of 200 it is 110 less.
        view_->y = place.y - (isFan ? 0 : bubbleLift * view_->height());
    }

    LevelContext& ctx_;
    TipKind kind_;
    // Must be declared before view_, whose initialiser reads it.
    Ref<Vehicle> vehicle_;
    Ref<Group> view_;
    Ref<Action> action_;  // that shows them
    Ref<Timer> ticker_;
};

// A target has one fan, a vehicle one bubble.
class Tips : public Action {
  public:
    Tips(ActionSetup setup, TipKind kind) : Action(std::move(setup)), kind_(kind) {}

  private:
    void run(LevelContext& context) override {
        if (!GAME || !ROLE || !ROLE->parent()) return;
        // The two prefixes keep a fan and a bubble apart when the ids are equal, as in "tips 7"
        // and "tip 7".
        const std::string key = kind_ == TipKind::fan ? "tips " + target->idText() : "tip " + ROLE->idText();
        // Buttons that are found keep the events and orders of the action that built them; a later
        // fan action changes only the action behind a tap.
        Ref<TipButtons> buttons = context.enterFrames.find<TipButtons>(key);
        if (!buttons) {
            buttons = new TipButtons(context, kind_, *this);
            context.enterFrames.add(buttons, key);
        }
        // Any status other than "show" hides them, also when they were built just now.
        text("status") == "show" ? buttons->show(this) : buttons->hide();
    }

    TipKind kind_;
};

}  // namespace

ActionTypes tipActions() {
    const Property status = textProperty("status", "show"), order = textProperty("order");
    return {
        {"tips", Listed::outside, {textProperty("events"), status, order}, makes<Tips>(TipKind::fan)},
        {"tips2",
         Listed::outside,
         {textProperty("event", "cut"), status, order},
         makes<Tips>(TipKind::bubble)},
    };
}

}  // namespace ruxi::levels
