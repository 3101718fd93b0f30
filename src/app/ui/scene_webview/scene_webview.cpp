/*
 * Runs the online gallery: four tabs over one grid of cells. selectTab() clears the grid and fills
 * it from the server's listing or from the saved drawings. A tapped cell opens a card, whose
 * action downloads or uploads the drawing and then ticks the cell, except that a downloaded
 * drawing is opened directly. Cells are built as their pages are rendered, so `ticked_` remembers
 * across pages which of them are done. The network manager lives from onCreate() until the screen
 * starts to hide, and clearGrid() cancels what it has under way.
 */
#include "app/ui/scene_webview/scene_webview.h"

#include <algorithm>

#include "app/ui/corner_buttons.h"
#include "app/ui/frame_grid.h"
#include "app/ui/open_drawing.h"
#include "app/ui/scene_gallery/preview.h"
#include "engine/display/helpers.h"
#include "engine/draw/outside_picture.h"
#include "engine/files/file.h"
#include "lib/graphics/display.h"
#include "lib/graphics/texture_cache.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/layers.h"
#include "lib/ui/views/pagers.h"
#include "lib/ui/widget.h"
#include "strokes/records/drawing_info.h"

namespace ruxi::webview {

using services::OnlineItem;

namespace {

constexpr double barHeight = 200, tabStep = 200;
constexpr PagerMargins gridMargins{.top = barHeight, .bottom = 130};
// A frame of 400 by 500 leaves 280 by 260 for a shared picture and 280 by 360 for a saved one.
constexpr Vec2 sharedBorder{120, 240}, savedBorder{120, 140};

}  // namespace

void SceneWebview::onCreate() {
    setGameBackScene();
    music_.emplace();
    networkMgr_.emplace();
    const Screen area = screen();
    addFullScreenColorBackground(view(), Colour::fromHex("dcf6ff"));
    // Both stay decoded, so that the next visit and the choice of a road open sooner.
    preLoadTextures({"assets/images/scene/common/choose-paper.jpg", images + "top-bg.png"});
    // Made before the bar, so that the grid lies beneath the bar and the tabs.
    grid_ = createIn<Group>(view());
    createIn<Image>(view(), Picture(images + "top-bg.png"), area.RW, barHeight, area.CX,
                    area.T + barHeight / 2);
    addTabs();
    // Takes its height from a tab, so the tabs have to be there first.
    putAt(*widget::newEasyButton(view(), *this,
                                 {.image = images + "back.png", .onRelease = [this] { back(); }}),
          {leftCorner().x, tabs_[best]->y});
    // Needs the network manager, the grid and the tabs, hence its place near the end.
    selectTab(newest);
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void SceneWebview::onHide(ScenePhase phase) {
    if (phase != ScenePhase::will) return;
    // The cells stay on the screen while it fades, so code that a page can still call has to check
    // for the missing manager.
    networkMgr_.reset();
    music_.reset();
    // The preview hangs in the global container and would not go with this view.
    if (refPreview_) refPreview_->removeSelf();
}

void SceneWebview::onDestroy() {
    tabs_ = {};
    grid_ = nullptr;
    card_ = refPreview_ = nullptr;
    thumbnails_.keepOnly({});
}

void SceneWebview::back() {
    // Has to come while the manager exists, as clearGrid() uses it unchecked.
    clearGrid();
    gotoSceneBehindLoading(scene_info::home(), transition::back());
}

// --- Tabs and their grid

void SceneWebview::addTabs() {
    const Screen area = screen();
    const auto add = [&](Tab tab, const char* name, double x) {
        // A tab of value 1 gets "ui7-icon-3-1.png" as its plain face and "ui7-icon-3-2.png" as its
        // chosen one.
        const std::string stem = images + "ui7-icon-" + std::to_string(tab + 2);
        const ui::ButtonOptions plain{.image = stem + "-1.png",
                                      .onPress = [this] { sndMgr.tap(); },
                                      .onRelease = [this, tab] { selectTab(tab); }},
            chosen{.faces = {{.image = stem + "-2.png", .scale = 1.25}}, .overScale = 1};
        // The button does not switch by itself; selectTab() sets the faces of all four, so that
        // one is chosen at a time. The chosen face has no handlers, so tapping it again does not
        // reload the tab.
        tabs_[tab] = createIn<ui::SwitchButton>(view(), {.items = {plain, chosen}, .autoSwitch = false});
        tabs_[tab]->name = name;
        putAt(*tabs_[tab], {x, area.T + 0.45 * barHeight});
    };
    add(newest, "newest", area.CX - tabStep);
    add(best, "best", area.CX);
    add(downloaded, "downloaded", area.CX + tabStep);
    add(mine, "mine", rightCorner().x);
}

void SceneWebview::selectTab(Tab tab) {
    for (std::size_t each = 0; each < tabs_.size(); ++each)
        tabs_[each]->setDefault(tabs_[each] == tabs_[tab] ? 1 : 0);
    // Comes before any new request, because it cancels all that are under way. An answer for the
    // tab just left can then not fill this one.
    clearGrid();
    if (tab == downloaded || tab == mine) return showSaved(tab);
    networkMgr_->setLoadingParams(view(), {screen().CX, screen().CY});
    const auto show = [this](const services::Listing& listing) { showListing(listing); };
    tab == newest ? networkMgr_->requestNewest(show) : networkMgr_->requestBest(show);
}

// With the grid goes all that was begun from it. A second finger may have opened a card.
void SceneWebview::clearGrid() {
    networkMgr_->cancelAll();
    // A cancelled replay does not report back, and with the flag still set no other could start.
    isFetchingReplay_ = false;
    if (card_) card_->removeSelf();
    grid_->removeChildren();
    thumbnails_.keepOnly({});
    ticked_.clear();
}

void SceneWebview::showGrid(int count, std::function<void(Group&, int index)> render) {
    // The slider gets three rows if the screen is at least 3.3 frames high, otherwise two. With
    // frames of 400 that begins at 1320.
    const double frameHeight = recordedSize(cellFrameImage)->height;
    const auto renderCell = [render, frameHeight, count](Group& place, const PagerSlideViewCell& cell) {
        // Frames shrink to fit but never grow: a cell height of 400 and a frame of 500 give 0.768,
        // while a height of 600 would give 1.152 and is held at 1.
        place.xScale = place.yScale = std::min(1.0, 0.96 * cell.height / frameHeight);
        // The slider also renders the places after the last drawing, and `render` must not get an
        // index beyond its list.
        if (cell.index >= count) {
            place.name = "blank";
            createIn<Image>(place, cellFrameImage)->alpha = 0.35;
            return;
        }
        place.name = "drawing " + std::to_string(cell.index + 1);
        render(place, cell.index);
    };
    // An empty tab has a page of blank frames.
    createIn<PageSlider>(*grid_, {.count = std::max(count, 1),
                                  .rows = screen().RH >= 3.3 * frameHeight ? 3 : 2,
                                  .columns = FrameGrid::forFrames(*recordedSize(cellFrameImage)).columns,
                                  .margins = gridMargins,
                                  .cellRender = renderCell,
                                  .pageNo = info<PageParams>().pageNo,
                                  .onFlip = [this] { sndMgr.flip(); }});
}

void SceneWebview::openCard(Cell& cell, ZoomCardOptions options) {
    // The reference outlives the card, so a card that has been removed does not block the next
    // one.
    if (card_ && !card_->isRemoved()) return;
    // The new action captures a copy of the old one before it replaces it, so it does not call
    // itself. The loading sign is moved to the card before the action makes its request.
    options.onAction = [this, action = options.onAction](ZoomCard& card) {
        networkMgr_->setLoadingParams(card, {screen().CX, screen().CY});
        action(card);
    };
    card_ = createIn<ZoomCard>(view(), std::move(options), *this, cell);
}

// --- Other children's drawings

void SceneWebview::showListing(const services::Listing& listing) {
    thumbUrl_ = listing.thumbUrl;
    const SavedDrawings saved;
    // Here `ticked_` holds ids, in the saved tabs data folders. clearGrid() empties it in between.
    for (const SavedDrawing& drawing : saved.all()) ticked_.insert(drawing.id);
    // The items are copied into the callback, because later pages are rendered after `listing` may
    // be gone.
    showGrid(static_cast<int>(listing.items.size()),
             [this, items = listing.items](Group& place, int index) { addSharedCell(place, items[index]); });
}

void SceneWebview::addSharedCell(Group& place, const OnlineItem& item) {
    if (!networkMgr_) return;  // a page came to rest while the screen fades out
    const Ref<Cell> cell =
        createIn<Cell>(place, *this, [this, item](Cell& tapped) { download(tapped, item); });
    if (item.dn > 0) cell->showDownloads(item.dn);
    if (ticked_.contains(item.id)) cell->tickOff();
    const std::string path = item.pathOf("thumb-w100.png");
    const auto show = [this, cell, item, path](const Ref<Texture>& picture) {
        // No picture means that the bytes could not be used, so the file is dropped from the
        // cache. The cell may also have gone with its page while the picture was loading.
        if (!picture) deleteFile(path, Folder::temporary);
        if (picture && !cell->isRemoved()) showThumbnail(*cell, item, picture);
    };
    networkMgr_->setLoadingParams(*cell, {});
    // An item's own address goes before that of the listing.
    networkMgr_->requestThumb(item.url.empty() ? thumbUrl_ : item.url, path, [path, show] {
        loadOutsidePicture([path] { return readFile(path, Folder::temporary).value_or(""); }, show);
    });
}

void SceneWebview::showThumbnail(Cell& cell, const OnlineItem& item, const Ref<Texture>& picture) {
    const auto hang = [picture](const Ref<Group>& group, Vec2 room, ZoomMode mode) {
        const Vec2 size{1.0 * picture->pixelWidth(), 1.0 * picture->pixelHeight()};
        // One factor serves both sides, so the picture keeps its proportions.
        const double scale = getObjectScaleValue(size, room, mode).x;
        createIn<Image>(*group, Picture(picture), size.x * scale, size.y * scale);
    };
    // In its cell it is never enlarged; on the card it is.
    const Ref<Group> holder = cell.showPicture(
        [hang, frame = cell.frameSize()](const Ref<Group>& group, Vec2 room) {
            // The cell offers its frame less the border, such as 280 of 400, so a room narrower
            // than the frame means the cell.
            hang(group, room, room.x < frame.x ? ZoomMode::clamp : ZoomMode::letterBox);
        },
        sharedBorder);
    // Fades in from nothing to the holder's present alpha.
    transMgr.add(holder, {.time = 500, .alpha = 0, .kind = TransitionKind::from});
    cell.addReplayButton([this, item](Group& button) { replay(button, item); });
}

void SceneWebview::replay(Group& button, const OnlineItem& item) {
    // One replay is fetched at a time for the whole screen. Success, failure and clearGrid() each
    // lift the flag.
    if (isFetchingReplay_) return;
    isFetchingReplay_ = true;
    const auto show = [this](const std::string& path) {
        isFetchingReplay_ = false;
        if (refPreview_) refPreview_->removeSelf();
        const Ref<gallery::Preview> preview =
            createIn<gallery::Preview>(globalContainer(), path, Folder::temporary);
        // A plain pointer, so that the preview's own callback does not hold a reference that keeps
        // it alive.
        preview->popup([preview = preview.get()] { preview->play(); });
        refPreview_ = preview;
    };
    networkMgr_->setLoadingParams(button, {});
    networkMgr_->requestReplay(thumbUrl_, item, show, [this] { isFetchingReplay_ = false; });
}

void SceneWebview::download(Cell& cell, const OnlineItem& item) {
    // The reference keeps the cell object alive until the answer comes, even if its page has been
    // flipped away.
    const auto start = [this, item, cell = Ref(&cell)](ZoomCard& opened) {
        const Ref<ZoomCard> card = &opened;
        const auto arrive = [this, item, cell, card] {
            // The set serves cells that are built again later, and tickOff() the one that exists
            // now.
            ticked_.insert(item.id);
            cell->tickOff();
            card->flyTo(tabs_[downloaded]->worldPlace(), 0.05);
        };
        networkMgr_->requestJson(thumbUrl_, item, arrive, [card] { card->flyBack(); });
    };
    openCard(cell, {"download", images + "ui7-icon-3-3.png", start});
}

// --- The child's own

void SceneWebview::showSaved(Tab tab) {
    std::vector<SavedDrawing> drawings = SavedDrawings().all();
    // Downloads are told by their id. The child's own tab leaves out what is uploaded, and with it
    // the downloads, which are saved as uploaded.
    std::erase_if(drawings, [tab](const SavedDrawing& drawing) {
        if (tab == downloaded) return drawing.id.empty();
        return drawing.uploaded || drawing.isUnfinished() || drawing.isPictureOnly();
    });
    showGrid(static_cast<int>(drawings.size()),
             [this, drawings, tab](Group& place, int index) { addSavedCell(place, drawings[index], tab); });
}

void SceneWebview::addSavedCell(Group& place, const SavedDrawing& drawing, Tab tab) {
    const auto release = [this, drawing, tab](Cell& cell) {
        // Without a thumbnail file a tap does nothing.
        if (!fileExists(thumbnailPath(drawing))) return;
        if (tab == mine) return upload(cell, drawing);
        // A drawing that cannot be loaded is not opened.
        if (!loadDrawing(drawing.dataDir + "data.json")) return;
        openDrawing(drawing);
    };
    const Ref<Cell> cell = createIn<Cell>(place, *this, release);
    cell->showPicture(
        [this, drawing](const Ref<Group>& group, Vec2 room) {
            // The drawing's own size is ignored: the whole room is given, be it that of the cell
            // or of the card.
            thumbnails_.hang(drawing, group, [room](Vec2) { return room; });
        },
        savedBorder);
    // A drawing that was never shared has no id, so its data folder is the key, the same that
    // upload() inserts.
    if (ticked_.contains(drawing.dataDir)) cell->tickOff();
}

void SceneWebview::upload(Cell& cell, const SavedDrawing& drawing) {
    const auto start = [this, drawing, cell = Ref(&cell)](ZoomCard& opened) {
        const Ref<ZoomCard> card = &opened;
        const auto arrive = [this, drawing, cell, card] {
            // The list is not read again at this point, so the uploaded drawing stays in the grid,
            // ticked, until the tab is next selected.
            ticked_.insert(drawing.dataDir);
            cell->tickOff();
            card->flyBack();
        };
        // The card returns to its cell on failure too, but the cell is not ticked and can be tried
        // again.
        networkMgr_->upload(drawing, arrive, [card] { card->flyBack(); });
    };
    openCard(cell, {"upload", images + "ui7-icon-5-3.png", start});
}

}  // namespace ruxi::webview
