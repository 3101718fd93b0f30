#include "services/server/audit_buttons.h"

#include <array>

#include "engine/display/shape.h"
#include "engine/display/text.h"
#include "lib/config/app.h"
#include "lib/start/debug_overlay.h"
#include "lib/ui/component/button.h"
#include "services/server/requests.h"

namespace ruxi::services {

namespace {

struct Verdict {
    const char *label, *action;
    int status;
};
constexpr std::array verdicts{Verdict{"推荐", "recommend", 2}, Verdict{"拒绝", "reject", -1},
                              Verdict{"通过", "pass", 1}};
constexpr double side = 140, gap = 12;

class AuditButtons : public Group {
  public:
    explicit AuditButtons(const OnlineItem& item) : item_(item) {}

  protected:
    void build() override {
        for (const Verdict& verdict : verdicts) {
            const Ref<Group> button = createIn<Group>(*this, (count() - 1) * (side + gap), 0);
            button->name = verdict.action;
            squares_.push_back(createIn<Rect>(*button, 0, 0, side, side));
            createIn<Text>(*button, {.text = verdict.label, .size = 40, .colour = {0, 0, 0, 0.2}});
            component::add<component::Button>(*button, {.onRelease = [this, verdict] { send(verdict); }});
        }
        select(item_.status);
    }

  private:
    void select(int status) {
        for (std::size_t i = 0; i < verdicts.size(); ++i)
            squares_[i]->setFillColor(verdicts[i].status == status ? Colour{0, 0.6, 0, 0.1}
                                                                   : Colour{1, 0, 0, 0.1});
    }

    void send(const Verdict& verdict) {
        const Ref<DisplayObject> button = child(verdict.action);
        button->isVisible = false;
        const auto end = [self = Ref(this), button, verdict](const Outcome& outcome) {
            if (self->isRemoved()) return;
            button->isVisible = true;
            if (outcome.isOk()) self->select(verdict.status);
            logOnScreen(std::string("[") + verdict.action + (outcome.isOk() ? "] 成功!" : "] 失败!"));
        };
        link({.url = urlOf(Endpoint::audit),
              .body = {{"act", verdict.action}, {"id", item_.id}},
              .onComplete = end,
              .onBlock = end});
    }

    OnlineItem item_;
    std::vector<Ref<Rect>> squares_;
};

}  // namespace

void createAuditButtons(Group& cell, double frameHeight, const OnlineItem& item) {
    if (!app().config.testMode) return;
    const Ref<AuditButtons> buttons = createIn<AuditButtons>(cell, item);
    buttons->y = frameHeight / 2 + 0.35 * side;
    cell.sendToBack(buttons);
}

}  // namespace ruxi::services
