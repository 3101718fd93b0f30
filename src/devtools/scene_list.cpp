/*
 * Lays out the developer scenes as cards in three columns under their headings, inside a vertical
 * scroll view. A tap goes to the scene of that name and, when that succeeds, adds a small tab that
 * leads back here. The tab checks on every frame which scene is shown and removes itself once it
 * is not needed. On leaving, the place of the cards is kept for the next time the list is built.
 */
#include "devtools/scene_list.h"

#include "app/ui/corner_buttons.h"
#include "devtools/test_host.h"
#include "devtools/trials/trial_button.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/helpers.h"
#include "engine/time/frames.h"
#include "lib/graphics/display.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/ui/views/dragable_scroll_view.h"
#include "lib/ui/widget.h"

namespace ruxi::devtools {

namespace {

constexpr int listColumns = 3;
constexpr double cardWidth = 470, cardHeight = 150, gap = 24, headHeight = 220, headingHeight = 110;
constexpr double textWidth = cardWidth - 40;

// The way back from a trial screen, which has none of its own: a tab that hangs from the top edge.
class ListTab : public Group {
  protected:
    void build() override {
        addTrialButton(*this, "list", {}, [] { gotoScene(scene_info::developer()); })->scale(0.5, 0.5);
        putAt(*this, {screen().CX, screen().T + 18});
        everyTick_ = enterFrame().subscribe([this](const FrameEvent&) {
            const std::string& shown = scenes().currentName();
            const bool isOver = shown == scene_info::developer.name || shown == scene_info::home.name;
            // A hosted test has a back button of its own, so the tab also goes when a `TestHost`
            // is current.
            if (isOver || scenes().current().as<TestHost>()) removeSelf();
        });
    }
    // The listener holds a bare `this`, so it must end when the tab is removed.
    void onRemove() override { everyTick_.reset(); }

  private:
    Subscription everyTick_;
};

}  // namespace

void SceneList::onCreate() {
    const Screen area = screen();
    cards_ = createIn<Group>(view());
    std::string_view heading;
    double top = 0;
    int column = 0;
    for (const DeveloperScene& scene : developerScenes()) {
        // A row is compared only with the one before it, so a heading whose rows were scattered
        // would appear again.
        const bool isNewHeading = std::exchange(heading, scene.heading) != scene.heading;
        // Closes a line of cards that is full or cut short by a new heading. After the first
        // heading and its five cards, top goes from 284 to 458.
        if (column == listColumns || (isNewHeading && column > 0)) {
            top += cardHeight + gap;
            column = 0;
        }
        if (isNewHeading) {
            createIn<Text>(*cards_, {.text = scene.heading,
                                     .y = top + headingHeight / 2,
                                     .size = 56,
                                     .font = Font::rounded,
                                     .colour = house::tomato});
            top += headingHeight;
        }
        // Columns 0, 1 and 2 give x of -494, 0 and 494, around the middle of the list.
        addCard({(column++ - 1) * (cardWidth + gap), top + cardHeight / 2}, scene);
    }
    const double height = area.RH - headHeight;
    putAt(*createIn<DragableScrollView>(
              view(),
              {.width = area.RW, .height = height, .direction = Direction::vertical, .padding = {0, gap}},
              cards_),
          {area.L + area.RW / 2, area.B - height / 2});
    // Comes after the scroll view has taken the cards; on a first visit they keep the place they
    // have by then.
    cards_->y = lastPlace_.value_or(cards_->y);

    putAt(*widget::newEasyButton(view(), *this,
                                 {.image = "assets/images/buttons/back.png",
                                  .onRelease = [] { gotoScene(scene_info::home(), transition::back()); }}),
          leftCorner());
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void SceneList::addCard(Vec2 place, const DeveloperScene& scene) {
    const Ref<Group> card = createIn<Group>(*cards_, place.x, place.y);
    card->name = scene.name;
    const Ref<Rect> face = createIn<Rect>(*card, 0, 0, cardWidth, cardHeight, 32);
    face->setFillColor(house::cloud);
    face->strokeWidth = 6;
    face->strokeColour = house::ink;
    const Ref<Text> title = createIn<Text>(
        *card, {.text = scene.name, .y = -40, .size = 40, .font = Font::rounded, .colour = house::ink});
    zoomObject(*title, {textWidth, cardHeight}, ZoomMode::clamp);
    createIn<Text>(*card,
                   {.text = scene.text, .y = 26, .size = 28, .colour = house::cocoa, .width = textWidth});
    card->tapped().add([name = scene.name](const TapEvent&) {
        if (gotoScene({name})) ruxi::create<ListTab>();
    });
}

void SceneList::onHide(ScenePhase phase) {
    if (phase != ScenePhase::will) return;
    // The old reference lives until its y is read, and cards_ then no longer holds on to a screen
    // that is going.
    lastPlace_ = std::exchange(cards_, nullptr)->y;
}

}  // namespace ruxi::devtools
