#include "lib/ui/views/pager_slide_view.h"

#include <algorithm>
#include <cmath>

#include "engine/base/error.h"
#include "engine/display/touches.h"
#include "lib/system/logger.h"
#include "lib/ui/component/tap.h"

namespace ruxi {

namespace {

constexpr double turningShare = 0.15;  // of a page, for a slow drag to turn it
constexpr double longestTurn = 340;    // of a wide page too
constexpr double flickTime = 100;      // a quicker drag always turns it, but no click that slipped
constexpr double beyondEnds = 0.5;     // how far the grid follows there

}  // namespace

PagerSlideView::PagerSlideView(PagerSlideViewOptions options)
    : Container(0, 0, options.width, options.height), options_(std::move(options)) {}

void PagerSlideView::build() {
    const Ref<Rect> ground = createIn<Rect>(*this, 0, 0, width(), height());
    ground->isVisible = false;
    ground->isHitTestable = true;
    layout_ = createIn<Group>(*this);
    addTouchListener([this](TouchEvent& event) { return touch(event); }, {.owner = this});
    refresh();
}

void PagerSlideView::showStroke(bool isShown, double strokeWidth, const Colour& colour) {
    if (frame_) std::exchange(frame_, nullptr)->removeSelf();
    if (!isShown) return;
    frame_ = createIn<Rect>(*this, 0, 0, width(), height());
    frame_->fill = Fill::none();
    frame_->strokeWidth = strokeWidth;
    frame_->strokeColour = colour;
}

// --- Places

int PagerSlideView::getTotalPageNum() const {
    return std::max(1, (options_.totalRecordNum + getCellsPerPage() - 1) / getCellsPerPage());
}

Bounds PagerSlideView::getBoundary() const {
    const Bounds box = *localBounds();
    const PagerMargins& margins = options_.margins;
    return {box.xMin + margins.left, box.yMin + margins.top, box.xMax - margins.right,
            box.yMax - margins.bottom};
}

double PagerSlideView::pageLength() const {
    return along(options_.joinsPages ? getBoundary() : *localBounds(), options_.direction).length();
}

PagerSlideView::Grid PagerSlideView::grid() const {
    const Bounds area = getBoundary();
    const int columns = options_.columns, rows = options_.rows;
    const double cellW = options_.cellW > 0 ? options_.cellW : area.width() / columns;
    const double cellH = options_.cellH > 0 ? options_.cellH : area.height() / rows;
    const double freeW = area.width() - columns * cellW, freeH = area.height() - rows * cellH;
    const double gap = std::min(freeW / (columns + 1), freeH / (rows + 1));
    return {cellW, cellH, gap, {(freeW - (columns + 1) * gap) / 2, (freeH - (rows + 1) * gap) / 2}};
}

Vec2 PagerSlideView::padding() const {
    const Grid places = grid();
    return places.margin + Vec2{places.gap, places.gap};
}

PagerSlideViewCell PagerSlideView::cell(int index) const {
    const Grid places = grid();
    const Bounds area = getBoundary();
    const int onPage = index % getCellsPerPage(), row = onPage / options_.columns,
              column = onPage % options_.columns;
    const int missing = options_.centresLastRow
                            ? std::max(0, index - column + options_.columns - options_.totalRecordNum)
                            : 0;
    const double place = column + missing / 2.0;
    Vec2 centre{area.xMin + places.margin.x + (place + 0.5) * places.cellW + (place + 1) * places.gap,
                area.yMin + places.margin.y + (row + 0.5) * places.cellH + (row + 1) * places.gap};
    along(centre, options_.direction) -= pagePlace(getCellPageNo(index));
    return {.index = index,
            .pageNo = getCellPageNo(index),
            .isBlank = index >= options_.totalRecordNum,
            .x = centre.x,
            .y = centre.y,
            .width = places.cellW,
            .height = places.cellH};
}

// --- Cells

void PagerSlideView::tell(const std::string& step) const {
    if (isTelling_) Log.debug("scroll view - " + step);
}

void PagerSlideView::refresh() {
    tell("clear " + std::to_string(shown_.size()) + " cells");
    for (const auto& [index, group] : std::exchange(shown_, {})) group->removeSelf();
    load();
    options_.pagerRender(*this);
}

void PagerSlideView::attachCellRender(std::function<void(Group&, const PagerSlideViewCell&)> render) {
    options_.cellRender = std::move(render);
}

void PagerSlideView::adjustCellNum(int totalRecordNum) {
    options_.totalRecordNum = totalRecordNum;
    if (currentPageNo_ > getTotalPageNum()) {
        currentPageNo_ = getTotalPageNum();
        transMgr_.cancelAll();
        place() = pagePlace(currentPageNo_);
    }
    refresh();
}

void PagerSlideView::load() {
    tell((options_.lazyLoading ? "load around page " : "load all; page ") + std::to_string(currentPageNo_));
    if (!options_.lazyLoading) {
        for (int page = 1; page <= getTotalPageNum(); ++page) loadPage(page);
        return;
    }
    std::erase_if(shown_, [&](const auto& shown) {
        if (std::abs(getCellPageNo(shown.first) - currentPageNo_) <= 1) return false;
        tell("clear cell " + std::to_string(shown.first));
        shown.second->removeSelf();
        return true;
    });
    for (const int page : {currentPageNo_, currentPageNo_ - 1, currentPageNo_ + 1}) loadPage(page);
}

void PagerSlideView::loadPage(int pageNo) {
    if (pageNo < 1 || pageNo > getTotalPageNum() || options_.totalRecordNum == 0) return;
    if (!options_.cellRender) throw ProgramError("no cellRender method");
    for (const PagerSlideViewCell& place : cellsOfPage(pageNo)) {
        if (shown_.contains(place.index)) continue;
        tell("render cell " + std::to_string(place.index));
        const Ref<Group> group = createIn<Group>(*layout_, place.x, place.y);
        shown_[place.index] = group;
        options_.cellRender(*group, place);
    }
}

// --- Pages

std::vector<PagerSlideViewCell> PagerSlideView::cellsOfPage(int pageNo) const {
    std::vector<PagerSlideViewCell> cells;
    if (options_.totalRecordNum == 0) return cells;
    const int pageEnd = pageNo * getCellsPerPage();
    const int end = options_.autoBlank ? pageEnd : std::min(pageEnd, options_.totalRecordNum);
    for (int index = pageEnd - getCellsPerPage(); index < end; ++index) cells.push_back(cell(index));
    return cells;
}

void PagerSlideView::setCurrentPageNo(int pageNo) {
    currentPageNo_ = std::clamp(pageNo, 1, getTotalPageNum());
}

void PagerSlideView::swithToPage(int pageNo, double time, Callback<> done) {
    setCurrentPageNo(pageNo);
    if (options_.lazyLoading) {
        load();
        time = 200;
    }
    transMgr_.cancelAll();
    TransitionOptions slide{.time = time};
    (options_.direction == Direction::horizontal ? slide.x : slide.y) = pagePlace(currentPageNo_);
    slide.onComplete = [this, done = std::move(done)] {
        options_.pagerRender(*this);
        done();
    };
    transMgr_.add(layout_, std::move(slide));
}

void PagerSlideView::swithToPageImmediatly(int pageNo) {
    setCurrentPageNo(pageNo);
    if (options_.lazyLoading) load();
    transMgr_.cancelAll();
    place() = pagePlace(currentPageNo_);
    options_.pagerRender(*this);
}

// --- Fingers

bool PagerSlideView::touch(TouchEvent& event) {
    const DisplayObject& owner = focusedObject ? *focusedObject : *this;
    if (!scrollAble || !touches().canFocus(event.id, owner)) return false;
    fingers_.keepThoseOf(owner);
    const bool isHeld = fingers_.has(event.id);
    // A finger in motion that nobody holds began on a cell that gave it up.
    if (event.phase == TouchPhase::began || (event.phase == TouchPhase::moved && !isHeld))
        hold(event);
    else if (!isHeld)
        return false;
    else if (event.phase == TouchPhase::moved)
        drag(event);
    else
        settle(event);
    return true;
}

void PagerSlideView::hold(const TouchEvent& event) {
    transMgr_.cancelAll();
    if (event.phase == TouchPhase::began || fingers_.isEmpty()) {
        dragged_ = 0;
        flickEnd_ = event.time + flickTime;
    }
    fingers_.put(event.id, {event.x, event.y});
    touches().setFocus(focusedObject ? *focusedObject : *this, event.id, FocusStrength::yielding);
}

void PagerSlideView::drag(const TouchEvent& event) {
    transMgr_.cancelAll();
    const Vec2 way = wayInParent(*layout_, fingers_.move(event.id, {event.x, event.y}));
    const double step = along(way, options_.direction);
    const bool isBeyond = step > 0 ? place() >= 0 : place() <= pagePlace(getTotalPageNum());
    const double moved = isBeyond ? step * beyondEnds : step;
    place() += moved;
    dragged_ += moved;
}

void PagerSlideView::clearFinger(const TouchId& id) {
    if (!fingers_.has(id)) return;
    touches().unsetFocus(id);
    fingers_.drop(id);
}

void PagerSlideView::settle(const TouchEvent& event) {
    clearFinger(event.id);
    component::completeTaps(event.id);
    if (!layout_->isOnDisplay()) return;
    const int before = currentPageNo_;
    swithToPage(pageAfterDrag(event), 400);
    // The rest of the hand is still finishing this swipe: only a long drag turns again.
    dragged_ = 0;
    flickEnd_ = event.time;
    if (currentPageNo_ != before) onFlip.emit();
}

int PagerSlideView::pageAfterDrag(const TouchEvent& event) const {
    const bool isTap = isNear({event.xStart, event.yStart}, tapRegion, {event.x, event.y});
    const bool isTurned = std::abs(dragged_) > std::min(turningShare * pageLength(), longestTurn) ||
                          (event.time < flickEnd_ && !isTap);
    if (dragged_ == 0 || !isTurned) return currentPageNo_;
    const double shownPage = 1 - along(Vec2{layout_->x, layout_->y}, options_.direction) / pageLength();
    return static_cast<int>(dragged_ > 0 ? std::floor(shownPage) : std::ceil(shownPage));
}

}  // namespace ruxi
