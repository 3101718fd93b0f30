/*
 * Shows a role's characters in a pager and leads to recording, replay, cleaning and the course
 * server. onCreate() loads the characters first, since the pager's cells and typeName() read them.
 * Leaving by a button goes through leave(), which remembers the page for the next visit.
 * Downloading and cleaning go through confirm(), which compares the pager of the moment with the
 * one at the time of asking to tell whether the screen was left.
 */
#include "devtools/recorder/scene_select.h"

#include "app/ui/corner_buttons.h"
#include "app/ui/scene_items/page_dots.h"
#include "engine/dialogs/alert.h"
#include "engine/dialogs/toast.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "lib/config/app.h"
#include "lib/graphics/display.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/logger.h"
#include "lib/ui/widget.h"
#include "lib/ui/widget_helper.h"
#include "strokes/replay/record_preview.h"

namespace ruxi::recorder {

namespace {

const std::string images = "assets/images/";
const char* const pageVariable = "selectPageNo";

Vec2 frameSize() {
    // Leaves room for two rows: at a height of 2000 a frame is 800 high and a cell 854, so two
    // cells and both margins take 1908.
    return {screen().RW - 120, (screen().RH - 400) / 2};
}

// Tells when there is none.
bool hasServer() {
    if (app().settings.courseServer.empty()) showToast("No course server is set (courseServer).");
    return !app().settings.courseServer.empty();
}

void replay(Group& view, const SavedItem& item) {
    const ReplayPopupOptions options{.drawSpeed = {20, 20}, .manualStep = true, .manualStepButton = true};
    const Ref<RecordPreview> preview = createIn<RecordPreview>(view, options, item.dataPath());
    // The callback gets a bare pointer, as a Ref kept in the preview's own callback would make the
    // preview hold itself.
    preview->popup([preview = preview.get()] { preview->play(); });
}

}  // namespace

void SceneSelect::onCreate() {
    setGameBackScene();
    // typeName() reads the first item, so this list must not be empty.
    items_ = charactersOf(info<RecorderSelectParams>().typeName);
    music_.emplace();
    addFullScreenColorBackground(view(), Colour::fromHex("#bce6fe"));
    addPager();
    addButtons();
    timerMgr.setTimeout(300, [] { loading::destroy(); });
}

void SceneSelect::onHide(ScenePhase phase) {
    if (phase != ScenePhase::will) return;
    music_.reset();
    // Besides letting the pager go, this marks the visit as over for confirm() and for a running
    // download.
    scrollView_ = nullptr;
}

void SceneSelect::addPager() {
    constexpr double margin = 100, cellGap = 54;
    const Screen area = screen();
    // Made before the pager, whose render callback needs them, but placed after it, as their place
    // depends on it.
    const Ref<items::PageDots> dots = createIn<items::PageDots>(view());
    scrollView_ = createIn<PagerSlideView>(
        view(), {.width = area.RW,
                 .height = area.RH,
                 .rows = 2,
                 .totalRecordNum = static_cast<int>(items_.size()),
                 .margins = {.top = margin, .bottom = margin},
                 .cellW = frameSize().x,
                 .cellH = frameSize().y + cellGap,
                 .lazyLoading = true,
                 .autoBlank = true,
                 .cellRender = [this](Group& cell, const PagerSlideViewCell& place) { addCell(cell, place); },
                 .pagerRender = [dots = dots.get()](PagerSlideView& pages) { dots->show(pages); }});
    putAt(*scrollView_, area.bounds().centre());
    scrollView_->onFlip.add([this] { sndMgr.flip(); });
    // Pages count from 1, which is also the page when none has been remembered.
    scrollView_->swithToPageImmediatly(getVariable(pageVariable, 1));
    dots->putBelow(*scrollView_, area.B);
    dots->onSelectPage.add([pages = scrollView_.get()](int page) {
        // The second argument grows by 100 for each page passed but is at least 200: from page 1
        // to page 2 it is 200, to page 6 it is 500.
        pages->swithToPage(page, std::max(std::abs(page - pages->getCurrentPageNo()), 2) * 100.0);
    });
}

void SceneSelect::addCell(Group& cell, const PagerSlideViewCell& place) {
    const Vec2 size = frameSize();
    const Ref<Image> frame = createIn<Image>(cell, images + "scene/gallery/frame.png");
    frame->setSize(size.x, size.y);
    // A blank place fills up the last page and has no item behind it, so it must return before
    // items_ is read.
    if (place.isBlank) {
        frame->alpha = 0.4;
        return;
    }
    const RecorderParams& item = items_[place.index];
    // The item is copied into the callback, and its page number is read at the tap, so that the
    // recorder can lead back to the page shown then.
    const auto open = [this, item](ui::Button& button) {
        RecorderParams params = item;
        params.pageNo = scrollView_->getCurrentPageNo();
        leave(button, scene_info::recorder(params), 1.05);
    };
    const auto button = createIn<ui::Button>(cell, {.overScale = 0.99,
                                                    .onPress = [this] { sndMgr.tap(); },
                                                    .onRelease = open,
                                                    .canMoved = true,
                                                    .touchRange = size});
    button->name = item.name;
    // Moves the frame from the cell to the button's face, before thumbnail and label, so that it
    // lies beneath them.
    button->face().insert(frame);
    if (item.savedItemInfo) addCourse(cell, button->face(), *item.savedItemInfo);
    // The second value is the smaller one for frames lower than 1200: at 800 it gives 340 instead
    // of 360.
    const double labelY = std::min(0.45 * size.y, size.y / 2 - 60);  // inside a low frame too
    createIn<Text>(button->face(),
                   {.text = item.name, .y = labelY, .size = 72, .font = Font::rounded, .colour = {0, 0, 0}});
}

void SceneSelect::addCourse(Group& cell, Group& face, const SavedItem& item) {
    constexpr double inset = 90;
    // Without a readable thumbnail the frame stays empty, but the replay button is still added.
    if (const Ref<Image> thumb = createImageFromFile(item.thumbPath(), Folder::documents)) {
        face.insert(thumb);
        putAt(*thumb, {});
        thumb->name = "thumb";
        zoomObject(*thumb, frameSize() + Vec2{0, 100});
    }
    // Belongs to the cell and not to the face of the large button, so it is a button of its own
    // above it.
    const auto video = widget::newEasyButton(cell, *this,
                                             {.image = images + "buttons/video.png",
                                              .onRelease = [this, item] { replay(view(), item); },
                                              .canMoved = true});
    // Near the lower right corner of a frame centred on the origin: for 900 by 800 that is 360,
    // 310.
    putAt(*video, frameSize() * 0.5 - Vec2{inset, inset});
}

void SceneSelect::addButtons() {
    const auto add = [this](const char* name, const ui::ButtonFace& face, Vec2 place,
                            Callback<ui::Button&> onRelease) {
        const auto button =
            widget::newEasyButton(view(), *this, {.faces = {face}, .onRelease = std::move(onRelease)});
        button->name = name;
        putAt(*button, place);
        return button;
    };
    const ui::ButtonFace arrow{images + "scene/select/upload.png", 0.7};
    const double bottom = screen().B - cornerInset;
    add("back", {images + "buttons/back.png"}, leftCorner(), [this](ui::Button& button) {
        leave(button, scene_info::items({info<RecorderSelectParams>().pageNo}), ReleaseBounce().peakScale);
    });
    add("upload", arrow, rightCorner(), [this](ui::Button& button) { upload(button); });
    // The same arrow as for the upload, turned to point down.
    add("download", arrow, {leftCorner().x, bottom}, [this] { copyCurrentCourse(); })->face().rotation = 180;
    add("clean", {images + "buttons/close.png"}, {rightCorner().x, bottom}, [this] { cleanCurrentCourse(); });
}

void SceneSelect::leave(ui::Button& button, const SceneDescription& next, double peakScale) {
    // onCreate() of the next visit opens the pager on this page.
    setVariable(pageVariable, scrollView_->getCurrentPageNo());
    releaseAnimate(*this, &button, [next] { gotoSceneBehindLoading(next); }, {.peakScale = peakScale});
}

// The action has to end the overlay itself, by removing it or by changing the scene, because
// nothing here does so after a yes.
void SceneSelect::confirm(const std::string& question, Callback<> action) {
    // A new visit makes a new pager, so a question from an earlier visit counts as left even when
    // the same screen is shown again.
    const auto isShown = [self = Ref(this), visit = scrollView_] { return self->scrollView_ == visit; };
    const auto onAnswer = [isShown, action](std::optional<int> button) {
        // Button 1 is "YES"; a dialog closed without an answer does nothing. The second check is
        // needed because the screen can be left while the overlay comes up.
        if (button == 1 && isShown())
            loading::start([isShown, action] { isShown() ? action() : loading::destroy(); });
    };
    showAlert({.title = "Course", .message = question, .buttons = {"NO", "YES"}, .onAnswer = onAnswer});
}

void SceneSelect::upload(ui::Button& button) {
    if (!hasServer()) return;
    // The message goes to the log. The Ref keeps the button alive until the answers have come,
    // even if the screen is gone by then.
    const auto showAfter = [button = Ref(&button)](const char* message) {
        return [button, message] {
            Log.debug(message);
            button->isVisible = true;
        };
    };
    // The random part gives each upload an id of its own, such as "animal_" and twelve more
    // characters, shared by all files of the batch.
    upload_helper::uploadFiles(SavedDataManager(typeName()).getFiles(),
                               {.type = "ruxi_pintamo_machine",
                                .id = typeName() + "_" + random().id(12),
                                .onStart = [button = Ref(&button)] { button->isVisible = false; },
                                .onFileDone = showAfter("Upload ok!"),
                                .onError = showAfter("Upload error!")});
}

void SceneSelect::copyCurrentCourse() {
    if (!hasServer()) return;
    confirm("下载现有教程数据？注意这将替换本机创作的教程!", [this] {
        std::vector<std::string> targets;
        for (const RecorderParams& item : items_) targets.push_back(item.name);
        const auto done = [self = Ref(this), visit = scrollView_, asked = targets.size()](int count) {
            showToast("Downloaded " + std::to_string(count) + " of " + std::to_string(asked) + " courses.");
            // The list of courses is outdated now, so the screen is left, but only if it is still
            // the visit that asked. The toast appears either way.
            if (self->scrollView_ == visit) gotoScene(scene_info::items());
        };
        // A temporary manager is enough, as the download works on its own copy.
        SavedDataManager(typeName()).copyCourseToDocuments(targets, done);
    });
}

void SceneSelect::cleanCurrentCourse() {
    confirm("清理现有教程数据？注意这将删除教程中的孤点笔画记录!", [this] {
        // Finished when it returns, unlike the download, so the overlay can be taken down by a
        // timer right after.
        SavedDataManager(typeName()).cleanDrawData();
        timerMgr.setTimeout(100, [] { loading::destroy(); });
    });
}

}  // namespace ruxi::recorder
