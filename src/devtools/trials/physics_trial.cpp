/*
 * Shows one physics exhibit at a time, chosen by a row of buttons along the top. An exhibit is a
 * function that fills a group, and open calls it after close has cleared the one before. Exhibits
 * get exhibitContext_ for their timers and transitions, apart from those of the page, so that
 * close can cancel them all without touching the page.
 */
#include "devtools/trials/physics_trial.h"

#include "app/ui/scene_mini_game/machines.h"
#include "app/ui/scene_mini_game/pinball/exported_pinball.h"
#include "devtools/trials/playground.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/text.h"
#include "lib/graphics/display.h"
#include "lib/scenes/loading.h"
#include "lib/start/logo.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

namespace {

struct Exhibit {
    const char* control;
    PhysicsTrial::Open open;
};

// The number is a template argument because Open passes just a group and a context. Each table
// thus becomes a function that fits the list below.
template <int table>
void openTable(Group& parent, Context& context) {
    createIn<mini_game::ExportedPinball>(parent, mini_game::MachineSetup{context, "pinball", "animal"},
                                         table);
}

// Each gets a control of its name. The page opens on the first.
constexpr Exhibit exhibits[] = {
    {"sample", [](Group& parent, Context&) { createIn<Playground>(parent); }},
    {"egg",
     [](Group& parent, Context& context) {
         mini_game::createMachine(parent, {context, "egg_machine", "animal"});
     }},
    {"table1", openTable<1>},
    {"table2", openTable<2>},
    {"table3", openTable<3>},
    {"older",
     [](Group& parent, Context& context) {
         mini_game::createMachine(parent, {context, "pinball2", "animal"});
     }},
};

constexpr double controlWidth = 196, controlHeight = 92, controlGap = 18;

}  // namespace

void PhysicsTrial::onCreate() {
    addFullScreenColorBackground(view(), house::paper);
    exhibit_ = createIn<Group>(view());
    // Made after the exhibit group, which stays in place while its contents change, so the
    // outlines lie above each exhibit.
    outlines_ = createIn<physics::Outlines>(view());
    outlines_->isVisible = false;

    int place = 0;
    addControl("outlines", place++, [this] { outlines_->isVisible = !outlines_->isVisible; });
    // The buttons keep a reference to their entry, which is sound because the list is static and
    // outlives the page.
    for (const Exhibit& exhibit : exhibits)
        addControl(exhibit.control, place++, [this, &exhibit] { open(exhibit.open); });
    open(exhibits[0].open);
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void PhysicsTrial::onShow(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo([] {});
}

void PhysicsTrial::onHide(ScenePhase phase) {
    // Its world must have stopped before the next screen can start one.
    if (phase == ScenePhase::will) close();
}

void PhysicsTrial::addControl(const std::string& name, int place, std::function<void()> action) {
    // Steps of 214 from a margin of 36: the middles of the first two are 134 and 348 from the
    // left.
    const double x = screen().L + (controlWidth + controlGap) * place + 2 * controlGap + controlWidth / 2;
    const Ref<Group> control = createIn<Group>(view(), x, screen().T + controlHeight);
    control->name = name;
    const Ref<Rect> face = createIn<Rect>(*control, 0, 0, controlWidth, controlHeight, 32);
    face->strokeWidth = 8;
    face->strokeColour = house::ink;
    createIn<Text>(*control, {.text = name, .size = 40, .font = Font::rounded, .colour = house::ink});
    control->addTouchListener([this, action = std::move(action)](TouchEvent& event) {
        // Acts as soon as the finger is down, and leaves the other phases to whoever else listens.
        if (event.phase != TouchPhase::began) return false;
        sndMgr.tap();
        action();
        return true;
    });
}

void PhysicsTrial::open(Open exhibit) {
    close();
    exhibit(*exhibit_, exhibitContext_);
}

void PhysicsTrial::close() {
    // Timers and transitions go before the objects, so that none of them runs on something already
    // removed.
    exhibitContext_.timerMgr.cancelAll();
    exhibitContext_.transMgr.cancelAll();
    exhibit_->removeChildren();
}

}  // namespace ruxi::devtools
