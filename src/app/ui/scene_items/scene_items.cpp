#include "app/ui/scene_items/scene_items.h"

#include <algorithm>
#include <optional>

#include "app/courses/tutorial_draw_params.h"
#include "app/ui/corner_buttons.h"
#include "app/ui/scene_items/gallery_popup.h"
#include "app/ui/scene_items/page_dots.h"
#include "app/ui/scene_morphing/scene_morphing.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "lib/config/app.h"
#include "lib/link/reach_choice.h"
#include "lib/popups/items_entry_select.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/screen.h"
#include "lib/ui/widget.h"
#include "lib/ui/widget_helper.h"

namespace ruxi::items {

namespace {

const std::string pictures = "assets/images/scene/items/";
const char* const pageVariable = "itemsPageNo";

constexpr double cardHeight = 1556, cardInset = 32, cardGap = 100, margin = 100;
constexpr double labelSize = 50;

std::string pictureOf(const std::string& roleName) {
    return pictures + roleName + ".png";
}

// Where a choice of the course popup leads: "morphing", or the name of a machine.
SceneDescription destinationOf(const std::string& choice, const std::string& roleName, int pageNo) {
    if (choice == "morphing") return scene_info::morphing({.pageNo = pageNo, .roleName = roleName});
    return scene_info::mini_game({.typeName = roleName, .gameName = choice});
}

// On a template, or without one on an empty sheet.
SceneDescription freeDrawing(int pageNo, const std::string& objectFile = "") {
    return scene_info::tutorial_draw(
        {.pageNo = pageNo, .objectFile = objectFile, .isDualDraw = reachChoice().offersDualDraw()});
}

// Side by side on a page.
int cardsPerPage() {
    constexpr double narrowest = 1500;
    return std::max(1, static_cast<int>(screen().RW / narrowest));
}

Vec2 cardSize() {
    return {screen().RW / cardsPerPage() - 2 * cardInset, cardHeight};
}

Ref<Text> addLabel(Group& parent, const CourseInfo& course, Colour colour) {
    return createIn<Text>(parent,
                          {.text = course.name + " : " + course.label, .size = labelSize, .colour = colour});
}

// Farther pages take longer.
double timeToTurn(int pages) {
    return std::max(std::abs(pages), 2) * 100.0;
}

}  // namespace

void SceneItems::onCreate() {
    setGameBackScene();
    music_.emplace();
    addCards();
    addButtons();
    timerMgr.setTimeout(300, [] { loading::destroy(); });
}

void SceneItems::onHide(ScenePhase phase) {
    if (phase == ScenePhase::will) music_.reset();
}

// --- What lies on the screen

void SceneItems::addCards() {
    const Screen area = screen();
    const std::vector<CourseInfo>& courses = courseInfo(app().config.age_suffix);
    const Ref<PageDots> dots = createIn<PageDots>(view());
    scrollView_ = createIn<PagerSlideView>(
        view(), {.width = area.RW,
                 .height = area.RH,
                 .columns = cardsPerPage(),
                 .totalRecordNum = static_cast<int>(courses.size()),
                 .margins = {.top = margin, .bottom = margin},
                 .cellW = area.RW / cardsPerPage(),
                 .cellH = cardSize().y + cardGap,
                 .centresLastRow = true,
                 .cellRender = [this, &courses](
                                   Group& cell,
                                   const PagerSlideViewCell& place) { addCard(cell, courses[place.index]); },
                 .pagerRender = [dots = dots.get()](PagerSlideView& pages) { dots->show(pages); }});
    putAt(*scrollView_, {area.CX, area.CY});
    scrollView_->onFlip.add([this] { sndMgr.flip(); });
    scrollView_->swithToPageImmediatly(getVariable(pageVariable, 1));
    dots->putBelow(*scrollView_, area.B);
    dots->onSelectPage.add([this](int page) {
        if (page == pageNo()) return;
        scrollView_->swithToPage(page, timeToTurn(page - pageNo()));
        sndMgr.flip();
    });
}

void SceneItems::addCard(Group& cell, const CourseInfo& course) {
    const auto open = [this, name = course.name](ui::Button& card) {
        openCoursePopup(name, card.contentBounds());
    };
    const std::string picture = pictureOf(course.name);
    const std::optional<PictureSize> size = recordedSize(picture);
    const auto card =
        createIn<ui::Button>(cell, {.overScale = 0.99,
                                    .onPress = [this] { sndMgr.tap(); },
                                    .onRelease = open,
                                    .canMoved = true,
                                    .touchRange = size ? Vec2{size->width, size->height} : cardSize()});
    card->name = course.name;
    if (size)
        createIn<Image>(card->face(), picture);
    else
        addLabel(card->face(), course, {0, 0, 0, 0.5});
    if (app().config.testMode) addTestControls(cell, course);
}

void SceneItems::addTestControls(Group& cell, const CourseInfo& course) {
    addLabel(cell, course, {1, 0, 0, 0.5})->y = cardSize().y / 2;
    if (!scenes().isKnown(scene_info::select.name)) return;
    const auto record = [this, name = course.name] {
        storePage();
        gotoSceneBehindLoading(scene_info::select({.typeName = name}));
    };
    const Ref<ui::Button> button = widget::newEasyButton(
        cell, *this, {.faces = {{"assets/images/scene/common/record.png", 0.5}}, .onRelease = record});
    button->alpha = 0.7;
    putAt(*button, cardSize() * -0.5 + Vec2{button->face().width(), button->face().height()});
}

void SceneItems::addButtons() {
    const auto add = [this](const std::string& image, Vec2 place, Callback<ui::Button&> onRelease) {
        putAt(*widget::newEasyButton(view(), *this, {.image = image, .onRelease = std::move(onRelease)}),
              place);
    };
    const auto leave = [this](ui::Button& button, SceneDescription scene, SceneChange change) {
        storePage();
        releaseAnimate(*this, &button, [scene, change] { gotoSceneBehindLoading(scene, change); });
    };
    add("assets/images/buttons/back.png", leftCorner(),
        [leave](ui::Button& button) { leave(button, scene_info::home(), transition::back()); });
    add(pictures + "add.png", rightCorner(),
        [this, leave](ui::Button& button) { leave(button, freeDrawing(pageNo()), transition::forward()); });
    add(pictures + "add_new.png", rightCorner(1), [this] { openTemplates(); });
}

// --- Popups

void SceneItems::storePage() const {
    setVariable(pageVariable, pageNo());
}

void SceneItems::openCoursePopup(const std::string& roleName, const Bounds& card) {
    storePage();
    const auto go = [roleName, page = pageNo()](const std::string& choice) {
        gotoSceneBehindLoading(destinationOf(choice, roleName, page), transition::forward());
    };
    createIn<ItemsEntrySelect>(view(), *this, go)->popupBeside(pictureOf(roleName), card);
}

void SceneItems::openTemplates() {
    const Ref<GalleryPopup> popup = createIn<GalleryPopup>(view(), *this, objectsList());
    popup->onSelect.add([this, page = pageNo()](DisplayObject& cell, const std::string& file) {
        releaseAnimate(*this, &cell, [page, file] {
            gotoSceneBehindLoading(freeDrawing(page, file), transition::forward());
        });
    });
    popup->show();
}

}  // namespace ruxi::items
