#include "app/ui/scene_gallery/scene_gallery.h"

#include <algorithm>
#include <array>

#include "app/courses/tutorial_draw_params.h"
#include "app/drawings/drawing_picture.h"
#include "app/ui/corner_buttons.h"
#include "app/ui/frame_grid.h"
#include "app/ui/open_drawing.h"
#include "app/ui/scene_gallery/paint_preview.h"
#include "app/ui/scene_gallery/preview.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "engine/display/text.h"
#include "engine/display/touches.h"
#include "engine/files/file.h"
#include "lib/config/app.h"
#include "lib/config/hints.h"
#include "lib/graphics/display.h"
#include "lib/motion/animation.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/storage/storage_status.h"
#include "lib/system/layers.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/component/button.h"
#include "lib/ui/widget.h"
#include "lib/ui/widget_helper.h"
#include "strokes/replay/record_compare_preview.h"

namespace ruxi::gallery {

namespace {

const std::string frameImage = "assets/images/scene/gallery/frame1.png";
const std::string lyingFrameImage = "assets/images/scene/gallery/frame2.png";
const std::string buttons = "assets/images/buttons/";
const char* const pageVariable = "galleryPageNo";

constexpr double topMargin = 180, bottomMargin = 120;
constexpr double frameBorder = 32;
constexpr double cornerInside = 36;  // the middle of a button at a frame's corner
constexpr double slideTime = 200, restAfterDeletion = 800;
constexpr std::array<double, 4> tilts{0, 1, 0.5, -1};  // degrees, by the place on the page

struct FrameLook {
    std::string image;
    Vec2 size;
    Vec2 room() const { return size - Vec2{frameBorder, frameBorder} * 2; }
};

FrameLook uprightFrame() {
    const PictureSize size = *recordedSize(frameImage);
    return {frameImage, {size.width, size.height}};
}

// On a wide screen a drawing that is wider than high gets a lying frame, as wide as its column allows.
FrameLook frameFor(Vec2 drawing) {
    constexpr double leastGap = 140;
    const FrameLook upright = uprightFrame();
    const int columns = FrameGrid::forFrames(*recordedSize(frameImage)).columns;
    const PictureSize size = *recordedSize(lyingFrameImage);
    const double scale = std::min(1.0, (screen().RW / columns - leastGap) / size.width);
    const FrameLook lying{lyingFrameImage, Vec2{size.width, size.height} * scale};
    const bool isLarger =
        getObjectScaleValue(drawing, lying.room()).x > getObjectScaleValue(drawing, upright.room()).x;
    return columns > 2 && isLarger ? lying : upright;
}

// The middle of a button at the right edge of a frame.
Vec2 cornerOf(Vec2 frame, bool isTop) {
    return {frame.x / 2 - cornerInside, (frame.y / 2 - cornerInside) * (isTop ? -1 : 1)};
}

}  // namespace

void SceneGallery::onCreate() {
    setGameBackScene();
    sound_.init();
    music_.emplace();
    drawings_.emplace();
    mode_ = Mode::normal;
    if (drawings_->all().empty()) {
        welcome();
    } else {
        addGrid();
        addModeSwitches();
    }
    addBackButton();
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void SceneGallery::onHide(ScenePhase phase) {
    if (phase != ScenePhase::will) return;
    if (refPreview_) refPreview_->removeSelf();
    thumbnails_.keepOnly({});
    music_.reset();
    sound_.destroy();
}

void SceneGallery::onDestroy() {
    scrollView_ = nullptr;
    pageNumber_ = nullptr;
    showCapture_ = showDelete_ = nullptr;
    refPreview_ = nullptr;
    thumbnails_.keepOnly({});
}

// --- What lies on the screen

void SceneGallery::addGrid() {
    const Screen area = screen();
    const PictureSize frame = *recordedSize(frameImage);
    const auto [rows, columns] = FrameGrid::forFrames(frame);
    // The columns of a wide screen share its width, but for the gaps, which are as wide as those between
    // rows.
    constexpr double gridGap = 48;
    const double cellW = columns > 2 ? area.RW / columns - gridGap : frame.width + FrameGrid::gap;
    const auto render = [this, perPage = rows * columns](Group& cell, const PagerSlideViewCell& place) {
        cell.rotation = tilts[place.index % perPage % tilts.size()];
        renderCell(cell, place);
    };
    pageNumber_ = createIn<Text>(view(), {.size = 65, .font = Font::systemBold, .colour = house::ink});
    scrollView_ =
        createIn<PagerSlideView>(view(), {.width = area.RW,
                                          .height = area.RH,
                                          .rows = rows,
                                          .columns = columns,
                                          .totalRecordNum = static_cast<int>(drawings_->all().size()),
                                          .margins = {.top = topMargin, .bottom = bottomMargin},
                                          .cellW = cellW,
                                          .cellH = frame.height + FrameGrid::gap,
                                          .lazyLoading = true,
                                          .autoBlank = true,
                                          .cellRender = render,
                                          .pagerRender = [this] { onPage(); }});
    putAt(*scrollView_, {area.CX, area.CY});
    scrollView_->onFlip.add([this] { sndMgr.flip(); });
    const double lowestCells = scrollView_->y + scrollView_->getBoundary().yMax - scrollView_->padding().y;
    putAt(*pageNumber_, {area.CX, (lowestCells + area.B) / 2 - 20});
    addPageTurners();
    scrollView_->swithToPageImmediatly(getVariable(pageVariable, 1));
}

// A press on the left half of the page number leads back, on the right half onwards.
void SceneGallery::addPageTurners() {
    constexpr double width = 180, height = 136;
    for (const int step : {-1, 1}) {
        const Ref<Rect> half =
            createIn<Rect>(view(), pageNumber_->x + step * width / 2, pageNumber_->y, width, height);
        half->name = step < 0 ? "previous page" : "next page";
        half->setFillColor({1, 1, 1, 0});
        component::add<component::Button>(*half, {.onRelease = [this, step] { turnPage(step); }});
    }
}

void SceneGallery::turnPage(int step) {
    const int page = scrollView_->getCurrentPageNo() + step;
    if (page < 1 || page > scrollView_->getTotalPageNum()) return;
    sndMgr.flip();
    scrollView_->swithToPage(page);
}

void SceneGallery::onPage() {
    if (!scrollView_) return;  // it is being made
    const int pages = scrollView_->getTotalPageNum();
    pageNumber_->isVisible = pages > 1;
    pageNumber_->setText(std::to_string(scrollView_->getCurrentPageNo()) + " / " + std::to_string(pages));
    std::set<std::string> shown;
    const std::vector<SavedDrawing>& all = drawings_->all();
    for (const auto& [index, cell] : scrollView_->getAllCellsObject())
        if (index < static_cast<int>(all.size())) shown.insert(all[index].dataDir);
    thumbnails_.keepOnly(shown);
}

void SceneGallery::addBackButton() {
    const Ref<ui::Button> back = widget::newEasyButton(
        view(), *this, {.image = buttons + "back.png", .onRelease = [this](ui::Button& button) {
                            rememberPage();
                            releaseAnimate(*this, &button, [] {
                                gotoSceneBehindLoading(scene_info::home(), transition::back());
                            });
                        }});
    putAt(*back, leftCorner());
}

void SceneGallery::addModeSwitches() {
    showCapture_ = addModeSwitch("camera", Mode::photographing);
    showDelete_ = addModeSwitch("bin", Mode::deleting);
    setMode(Mode::normal);
}

Ref<ui::SwitchButton> SceneGallery::addModeSwitch(const std::string& image, Mode mode) {
    const auto item = [this](const std::string& picture, Mode next) {
        return ui::ButtonOptions{.image = buttons + picture + ".png",
                                 .overScale = 0.95,
                                 .onPress = [this] { sndMgr.tap(); },
                                 .onRelease = [this, next] { setMode(next); }};
    };
    return createIn<ui::SwitchButton>(
        view(), {.items = {item(image, mode), item("close", Mode::normal)}, .switchMode = true});
}

void SceneGallery::setMode(Mode mode) {
    const bool isChanged = std::exchange(mode_, mode) != mode;
    showCapture_->isVisible = mode != Mode::deleting;
    showDelete_->isVisible = mode != Mode::photographing;
    putAt(*showDelete_, rightCorner());
    putAt(*showCapture_, rightCorner(mode == Mode::normal ? 1 : 0));
    if (mode == Mode::normal) {
        showCapture_->switchBack();
        showDelete_->switchBack();
    }
    if (isChanged) scrollView_->refresh();
}

// Nothing hangs here yet.
void SceneGallery::welcome() {
    const Screen area = screen();
    const Ref<Group> frame = createIn<Group>(view(), area.CX, area.CY - 100);
    createIn<Image>(*frame, frameImage);
    createIn<Image>(*frame, "assets/images/scene/loading/loading.png");
    frame->scale(1.4, 1.4);
    frame->rotation = -1;
    const Ref<ui::Button> play =
        widget::newEasyButton(view(), *this, {.image = "assets/images/scene/home/play.png", .onRelease = [] {
                                                  gotoSceneBehindLoading(scene_info::tutorial_draw());
                                              }});
    putAt(*play, {area.CX, frame->y + 530});
    breath(play, 1000, 0.05, transMgr);
}

// --- Frames

void SceneGallery::renderCell(Group& cell, const PagerSlideViewCell& place) {
    // Until a gap has closed, the grid counts a drawing that is gone.
    if (place.index >= static_cast<int>(drawings_->all().size())) {
        createIn<Image>(cell, frameImage)->alpha = 0.4;
        return;
    }
    cell.name = "drawing " + std::to_string(place.index + 1);
    const SavedDrawing drawing = drawings_->all()[place.index];
    Ref<Group> face = createIn<Group>(cell);
    if (mode_ == Mode::normal && !drawing.isPictureOnly())
        face = &createIn<ui::Button>(*face, {.onPress = [this] { sndMgr.tap(); },
                                             .onRelease = [this, drawing] { open(drawing); },
                                             .canMoved = true})
                    ->face();
    const Ref<Image> frame = createIn<Image>(*face, frameImage);
    const Ref<Group> picture = createIn<Group>(*face);
    const Ref<ui::Button> button = addModeButton(cell, place.index);
    if (button) putAt(*button, cornerOf(uprightFrame().size, mode_ != Mode::normal));
    const auto makeRoom = [frame, button, isTop = mode_ != Mode::normal](Vec2 size) {
        const FrameLook look = frameFor(size);
        frame->fill = Picture(look.image);
        frame->setSize(look.size.x, look.size.y);
        if (button) putAt(*button, cornerOf(look.size, isTop));
        return look.room();
    };
    thumbnails_.hang(drawing, picture, makeRoom);
    if (mode_ == Mode::deleting && app().config.testMode)
        createIn<Text>(cell, {.text = thumbnailPath(drawing),
                              .y = uprightFrame().size.y / 2,
                              .size = 50,
                              .colour = {1, 0, 0, 1}});
}

Ref<ui::Button> SceneGallery::addModeButton(Group& cell, int index) {
    const SavedDrawing drawing = drawings_->all()[index];
    if (mode_ == Mode::deleting) return addCornerButton(cell, "bin", [this, index] { throwAway(index); });
    // Without strokes to show, it can only go to the bin.
    if (!fileExists(drawing.dataDir + "data.json") || drawing.isPictureOnly()) return nullptr;
    if (mode_ == Mode::normal) return addCornerButton(cell, "video", [this, drawing] { replay(drawing); });
    return addCornerButton(cell, "camera", [this, drawing] { photograph(drawing); });
}

Ref<ui::Button> SceneGallery::addCornerButton(Group& cell, const std::string& image, Callback<> onRelease) {
    const bool isLoud = mode_ == Mode::normal;  // the others are heard when they are let go
    return createIn<ui::Button>(cell, {.image = buttons + image + ".png",
                                       .overScale = 0.95,
                                       .onPress =
                                           [this, isLoud] {
                                               if (isLoud) sndMgr.tap();
                                           },
                                       .onRelease = [onRelease] { onRelease(); },
                                       .canMoved = true});
}

void SceneGallery::rememberPage() const {
    if (scrollView_) setVariable(pageVariable, scrollView_->getCurrentPageNo());
}

void SceneGallery::open(const SavedDrawing& drawing) {
    rememberPage();
    openDrawing(drawing, scrollView_->getCurrentPageNo());
}

void SceneGallery::replay(const SavedDrawing& drawing) {
    const std::string path = drawing.dataDir + "data.json";
    const auto show = [this](const auto& preview) {
        preview->popup([preview = preview.get()] { preview->play(); });
        refPreview_ = preview;
    };
    if (fileExists(drawing.dataDir + "course.json"))
        show(createIn<RecordComparePreview>(globalContainer(), path));
    else
        show(createIn<Preview>(globalContainer(), path));
}

void SceneGallery::photograph(const SavedDrawing& drawing) {
    sound_.camera();
    if (const std::optional<DrawingDocument> document = loadDrawing(drawing.dataDir + "data.json"))
        createIn<PaintPreview>(view(), drawing, document->info);
}

// --- To the bin

void SceneGallery::throwAway(int index) {
    if (!drawings_->remove(drawings_->all()[index])) return showHint(saveHint);
    sound_.deleted();
    // The next drawing slides to where the bin was pressed.
    touches().holdBackPresses(restAfterDeletion);
    // Until the grid is made anew its cells count as before: no finger may reach them.
    const auto cover = std::make_shared<std::shared_ptr<void>>(coverScreen());
    const int page = scrollView_->getCellPageNo(index), end = (page + 1) * scrollView_->getCellsPerPage();
    for (const auto& [other, cell] : scrollView_->getAllCellsObject()) {
        if (other < index || other >= end) continue;
        const PagerSlideViewCell before = scrollView_->cell(std::max(0, other - 1));
        if (other == index)
            transMgr.add(cell, {.time = slideTime, .xScale = 0.1, .yScale = 0.1, .alpha = 0});
        else
            transMgr.add(cell, {.time = slideTime, .x = before.x, .y = before.y});
    }
    timerMgr.setTimeout(slideTime, [this, cover] {
        cover->reset();
        closeGap();
    });
}

void SceneGallery::closeGap() {
    const int left = static_cast<int>(drawings_->all().size());
    if (left == 0)
        gotoScene(scene_info::home(), transition::back());
    else
        scrollView_->adjustCellNum(left);
}

}  // namespace ruxi::gallery
