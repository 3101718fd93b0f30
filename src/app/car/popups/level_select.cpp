/*
 * Shows a map with a button for each road, and reports the one that is chosen. build dims the
 * screen, makes the paper with its grid and slides it in from above. choose remembers the page and
 * emits levelSelect but leaves the popup standing, so the listener decides when it goes. close
 * slides the paper out, removes the popup and calls onClose_. gotoGame ties this to the loading
 * screen for callers that go straight on to a road.
 */
#include "app/car/popups/level_select.h"

#include "app/car/popups/level_grid.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/screen.h"
#include "lib/ui/widget.h"

namespace ruxi::car {

namespace {

constexpr const char* lastPageVariable = "levelSelectPageNo";
constexpr double paperSlideTime = 500;

std::string commonPicture(const std::string& name) {
    return "assets/images/scene/common/" + name;
}

// The picture has square corners: an outline on a white rim makes it a card.
Ref<Image> addMap(Group& parent) {
    constexpr double rim = 28, radius = 48;
    const Ref<Image> map = createIn<Image>(parent, commonPicture("choose-paper.jpg"));
    const Ref<Rect> card =
        createIn<Rect>(parent, 0, 0, map->width() + 2 * rim, map->height() + 2 * rim, radius);
    // The card is 28 larger on each side, so the outline's radius is 48 - 28 = 20, which keeps the
    // two curves parallel.
    const Ref<Rect> outline = createIn<Rect>(parent, 0, 0, map->width(), map->height(), radius - rim);
    // A filled rectangle would cover the map.
    outline->setFillColor(0, 0, 0, 0);
    outline->strokeWidth = 12;
    outline->strokeColour = house::ink;
    // The card was made after the map, whose size it needs, and so has to be moved behind it.
    parent.sendToBack(card);
    return map;
}

// On a wide screen the map grows until it is nearly as high.
double mapScale(const Image& map) {
    constexpr double share = 0.74;
    // A map of 1000 by 700 on a screen of 2000 by 1500 gives 0.74 * min(2, 2.14) = 1.48. On a
    // screen 1200 wide the product is below 1, and the map keeps its own size.
    return std::max(1.0, share * std::min(screen().RW / map.width(), screen().RH / map.height()));
}

}  // namespace

void LevelSelect::build() {
    name = "level_select";
    // The dimmer has to be the first child, since close fades child(0).
    addDimmer(*this);
    paper_ = createIn<Group>(*this, screen().CX, screen().CY);
    const Ref<Image> map = addMap(*paper_);
    const double size = mapScale(*map);
    paper_->scale(size, size);

    std::vector<std::string> levelIds;
    // The number of ids sets the number of buttons, and their order must be that of
    // levelSetting(), as choose looks the road up by number.
    for (const LevelInfo& level : levelSetting()) levelIds.push_back(level.levelId);
    grid_ =
        createIn<LevelGrid>(*paper_,
                            {.size = {map->width() - 16, map->height()},
                             .rows = 2,
                             .columns = 4,
                             .margin = 40,
                             .plateImage = commonPicture("choose-number-bar.png"),
                             .plateGap = 128,
                             .fontSize = 112,
                             .dots = {commonPicture("choose-dian1.png"), commonPicture("choose-dian2.png")},
                             .levelNames = levelIds,
                             .pageNo = getVariable(lastPageVariable, 1),
                             .onChoose = [this](int number) { choose(number); }},
                            owner_)
            .get();
    // Near the map's upper right corner, 16 in from the side and 8 down.
    putAt(*widget::newEasyButton(*paper_, owner_,
                                 {.image = commonPicture("close.png"), .onRelease = [this] { close(); }}),
          {map->width() / 2 - 16, -map->height() / 2 + 8});

    popupMotion_.emplace(owner_.transMgr, *this, *paper_);
    popupMotion_->moveIn(placeAbove(), {}, {paperSlideTime, Easing::outExpo});
}

Vec2 LevelSelect::placeAbove() const {
    // On a screen 1000 high this is 600 above the top edge, which hides a paper up to 1200 high.
    // Both the way in and the way out use it.
    return {screen().CX, screen().T - 0.6 * screen().RH};
}

void LevelSelect::choose(int number) {
    const Ref<LevelSelect> self = this;  // a listener may remove it
    // Touches stop first, so that a second tap can't choose another road while the listener works.
    popupMotion_->stopReceiveTouchEvent(true);
    setVariable(lastPageVariable, grid_->pageNo());
    // Buttons count from 1 and the roads from 0: button 1 gives levelSetting()[0].
    levelSelect.emit({grid_->pageNo(), number, levelSetting()[number - 1]});
}

void LevelSelect::close() {
    popupMotion_->stopReceiveTouchEvent(true);
    owner_.transMgr.add(child(0), {.time = paperSlideTime, .alpha = 0});
    // Takes as long as the fade of the dimmer, so both end together. The callback holds a
    // reference because onClose_ is a member, and is called after the popup has been removed.
    owner_.transMgr.add(
        paper_,
        {.time = paperSlideTime, .transition = Easing::inExpo, .y = placeAbove().y, .onComplete = [this] {
             const Ref<LevelSelect> self = this;
             removeSelf();
             onClose_();
         }});
}

void gotoGame(Context& scene, Group& parent, Callback<int, const LevelInfo&> onLevel) {
    const Ref<LevelSelect> popup = createIn<LevelSelect>(parent, scene);
    // The listener is stored in the popup itself, so it holds a plain pointer: a reference would
    // make a cycle that keeps the popup alive.
    popup->levelSelect.add([popup = popup.get(), onLevel](const LevelChoice& choice) {
        // Loading may outlast the popup, so here a reference is needed.
        loading::start([popup = Ref(popup), onLevel, choice] {
            // If something else removed the popup in the meantime, the choice is dropped and
            // onLevel is not called.
            if (popup->isRemoved()) return;
            popup->removeSelf();
            onLevel(choice.pageNo, choice.levelInfo);
        });
    });
}

}  // namespace ruxi::car
