#include "app/ui/scene_home/scene_home.h"

#include <algorithm>

#include "app/courses/tutorial_draw_params.h"
#include "app/drawings/saved_drawings.h"
#include "app/ui/corner_buttons.h"
#include "app/ui/two_device/entry_menu.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "engine/display/text.h"
#include "lib/config/app.h"
#include "lib/config/store.h"
#include "lib/motion/animation.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/logo.h"
#include "lib/ui/widget.h"

namespace ruxi::home {

namespace {

// A course, or an empty sheet.
SceneDescription drawingScene() {
    return app().config.noGame ? scene_info::tutorial_draw() : scene_info::items();
}

// Spread over the height of the screen.
void layInColumn(Group& column, Image& title, Image& frame, Image& food) {
    const Screen area = screen();
    const double scale = std::min(area.RH / 2048, 1.2), extra = (area.RH - 2048) / 6 / scale;
    column.scale(scale, scale);
    double bottom = 0;
    const auto add = [&bottom](Image& image, double gap) {
        image.y = bottom + gap + image.height() / 2;
        bottom = image.y + image.height() / 2;
    };
    add(title, 0);
    add(frame, 150 + extra);
    add(food, 70 + extra / 2);
    // On a long screen the column would hang from its top.
    putAt(column, {area.CX, std::max(area.T + 316 + extra, area.CY - bottom * scale / 2)});
}

// On a wide screen the book lies beside the rest, and all of it is larger.
void layInRow(Group& row, Image& title, Image& frame, Image& food) {
    constexpr double gap = 130, margin = 200, lower = 40;
    const Screen area = screen();
    const double width = title.width() + gap + frame.width(), scale = (area.RW - 2 * margin) / width;
    row.scale(scale, scale);
    title.x = food.x = (title.width() - width) / 2;
    frame.x = (width - frame.width()) / 2;
    title.y = -(food.height() + gap) / 2;
    food.y = (title.height() + gap) / 2;
    putAt(row, {area.CX, area.CY + lower});
}

}  // namespace

void SceneHome::onCreate() {
    music_.emplace();
    addPictures();
    addGalleryButton();
    if (app().pf.isHarmonyOS) addRemoteDrawButton();
    services_.add(*this, rightCorner(gallery_ ? 1 : 0));
    if (getTargetStore() != "samsung") addMusicSwitch();
    addDeveloperLabels();
    timerMgr.setTimeout(100, [this] { appear(); });
}

// The title, the sketchbook with the play button on its free page, and what lies on the table.
void SceneHome::addPictures() {
    constexpr double leastForRow = 3000;
    const Ref<Group> table = createIn<Group>(view());
    const Ref<Image> title = createIn<Image>(*table, titlePicture()),
                     frame = createIn<Image>(*table, "assets/images/scene/home/frame.png"),
                     food = createIn<Image>(*table, "assets/images/scene/home/food.png");
    if (screen().RW < leastForRow)
        layInColumn(*table, *title, *frame, *food);
    else
        layInRow(*table, *title, *frame, *food);

    play_ = widget::newEasyButton(
        *table, *this,
        {.image = "assets/images/scene/home/play.png", .onRelease = [this] { goTo(play_, drawingScene()); }});
    putAt(*play_, {frame->x + 293, frame->y - 12});
    // The whole book takes the press.
    const Ref<Rect> book =
        createIn<Rect>(*play_, frame->x - play_->x, frame->y - play_->y, frame->width(), frame->height());
    book->isVisible = false;
    book->isHitTestable = true;
}

void SceneHome::addGalleryButton() {
    if (SavedDrawings().all().empty()) return;
    gallery_ = widget::newEasyButton(view(), *this,
                                     {.image = "assets/images/buttons/gallery.png",
                                      .onRelease = [this] { goTo(gallery_, scene_info::gallery()); }});
    putAt(*gallery_, rightCorner());
}

// Left of the share button.
void SceneHome::addRemoteDrawButton() {
    constexpr double widerBy = 80;  // than a round button, on each side
    const Ref<ui::Button> button = widget::newEasyButton(
        view(), *this,
        {.image = "assets/images/buttons/remote-draw.png", .onRelease = [this](ui::Button& released) {
             two_device::showRemoteGameEntrySelect(view(), *this, &released);
         }});
    putAt(*button, rightCorner(gallery_ ? 2 : 1) - Vec2{widerBy, 0});
}

// It makes room for small hands: a touch anywhere else sends it behind a tab.
void SceneHome::addMusicSwitch() {
    const Ref<Group> panel = createIn<Group>(view());
    musicButton_ = widget::newSwitchButton(
        *panel, *this, "assets/images/buttons/music-on.png", "assets/images/buttons/music-off.png",
        [this] { music_->turn(false); },
        [this] {
            musicButton_->switchBack();
            music_->turn(true);
        });
    if (!app().config.music_state) musicButton_->setDefault(1);

    putAt(*panel, leftCorner());
    std::vector<Ref<DisplayObject>> neighbours{play_};
    if (gallery_) neighbours.push_back(gallery_);
    createIn<LeftTopHiddenTrigger>(view(), {.panel = panel, .neighbours = std::move(neighbours)}, *this);
}

void SceneHome::addDeveloperLabels() {
    const auto add = [this](const char* text, double y) {
        const Colour red{1, 0, 0, 0.5};
        return createIn<Text>(view(), {.text = text, .x = screen().CX, .y = y, .size = 200, .colour = red});
    };
    if (app().pf.isNotArchived) add("NotArchived", screen().CY);
    if (!app().config.testMode) return;
    add("TestMode", screen().B)->anchorY = 1;
    addDeveloperSquare("gen_thumb", {screen().L + 75, screen().CY});
    addDeveloperSquare(scene_info::developer.name, {screen().L + 75, screen().CY + 180});
}

void SceneHome::addDeveloperSquare(const std::string& scene, Vec2 place) {
    const Ref<Group> square = createIn<Group>(view(), place.x, place.y);
    square->name = scene;
    createIn<Rect>(*square, 0, 0, 150, 150)->setFillColor(Colour::fromHex("d7e795ff"));
    createIn<Text>(*square, {.text = scene, .size = 26, .font = Font::rounded});
    square->tapped().add([scene](const TapEvent&) { gotoScene({scene}); });
}

void SceneHome::appear() {
    breath(play_, 1000, 0.05, transMgr);
    // That is where the new drawing hangs.
    if (gallery_ && scenes().previousName() == scene_info::tutorial_draw.name)
        hint(gallery_, {.amount = 0.15, .count = 3}, transMgr);
    destroyLogo([] {});
    loading::destroy();
}

void SceneHome::goTo(const Ref<ui::Button>& button, SceneDescription scene) {
    releaseAnimate(*this, button,
                   [scene = std::move(scene)] { gotoSceneBehindLoading(scene, transition::forward()); });
}

void SceneHome::onHide(ScenePhase phase) {
    if (phase != ScenePhase::will) return;
    music_.reset();
    services_.clear();
}

void SceneHome::onDestroy() {
    play_ = gallery_ = nullptr;
    musicButton_ = nullptr;
}

}  // namespace ruxi::home
