#pragma once

#include <map>
#include <vector>

#include "engine/display/container.h"
#include "engine/display/shape.h"
#include "lib/system/callback.h"
#include "lib/system/transition_manager.h"
#include "lib/ui/axis.h"
#include "lib/ui/fingers.h"
#include "lib/ui/views/pager_slide_view_cell.h"

namespace ruxi {

struct PagerMargins {
    double left = 0, right = 0, top = 0, bottom = 0;
};

class PagerSlideView;

struct PagerSlideViewOptions {
    double width = 0, height = 0;
    int rows = 1, columns = 1;  // of one page
    int totalRecordNum = 0;
    PagerMargins margins;
    double cellW = 0, cellH = 0;                  // 0: as the margins allow
    Direction direction = Direction::horizontal;  // vertical: pages lie one below the other
    bool lazyLoading = false;                     // only the page shown and its neighbours have their cells
    bool autoBlank = false;                       // the last page is filled up with blank cells
    bool centresLastRow = false;                  // when it is short
    bool joinsPages = false;                      // the neighbours' cells peep out in a page's margins
    // Fills the group of a cell, whose origin is the cell's centre.
    std::function<void(Group& group, const PagerSlideViewCell& cell)> cellRender;
    // The view came to rest on a page, or its pages changed: time to redraw the
    // page indicator.
    Callback<PagerSlideView&> pagerRender;
};

// A list of records as pages of a grid, turned by dragging or flicking with one
// or more fingers. Cells that are to be tapped are managed buttons with `tap`:
// they leave to the view the fingers that move. Pages count from 1; there is
// always one, if only an empty one.
class PagerSlideView : public Container {
  public:
    using Options = PagerSlideViewOptions;
    explicit PagerSlideView(PagerSlideViewOptions options);

    Signal<> onFlip;         // a finger turned to another page
    bool scrollAble = true;  // answers fingers
    // Gets the focus of the fingers in place of the view: an object that hands its own touches to touch().
    Ref<DisplayObject> focusedObject;

    int getCurrentPageNo() const { return currentPageNo_; }
    void setCurrentPageNo(int pageNo);  // moves nothing
    int getTotalPageNum() const;
    int getCellsPerPage() const { return options_.rows * options_.columns; }
    int getCellPageNo(int index) const { return index / getCellsPerPage() + 1; }
    // The place of a cell, whether it is there or not.
    PagerSlideViewCell cell(int index) const;
    std::vector<PagerSlideViewCell> getCellsInCurrentPage() const { return cellsOfPage(currentPageNo_); }
    // What the cells show that are there now, by index.
    const std::map<int, Ref<Group>>& getAllCellsObject() const { return shown_; }
    // The room of the cells on one page, in the view's own frame.
    Bounds getBoundary() const;
    // The distance from that boundary to the outer cells.
    Vec2 padding() const;

    // Pages that there are not become the nearest one.
    void swithToPage(int pageNo, double time = 200, Callback<> done = {});
    void swithToPageImmediatly(int pageNo);
    // Makes all cells anew.
    void refresh();
    void attachCellRender(std::function<void(Group&, const PagerSlideViewCell&)> render);
    // The list has another length.
    void adjustCellNum(int totalRecordNum);

    // Says in debug lines which cells it makes and clears.
    void setDebug(bool isTelling) { isTelling_ = isTelling; }
    // An outline around the view, for laying out a screen.
    void showStroke(bool isShown, double strokeWidth = 10, const Colour& colour = {0, 0.5, 1});

    bool touch(TouchEvent& event);
    // Forgets a finger and frees its touch. The pages stay where they are.
    void clearFinger(const TouchId& id);

  protected:
    void build() override;

  private:
    // How the cells lie on a page: the smaller of the gaps that fit serves both
    // axes, and the whole is centred.
    struct Grid {
        double cellW, cellH, gap;
        Vec2 margin;  // from the boundary to the outer gaps
    };
    Grid grid() const;
    std::vector<PagerSlideViewCell> cellsOfPage(int pageNo) const;
    void tell(const std::string& step) const;
    void load();
    void loadPage(int pageNo);
    void hold(const TouchEvent& event);
    void drag(const TouchEvent& event);
    void settle(const TouchEvent& event);
    int pageAfterDrag(const TouchEvent& event) const;
    double pageLength() const;
    double pagePlace(int pageNo) const { return (1 - pageNo) * pageLength(); }
    double& place() { return placeAlong(*layout_, options_.direction); }

    PagerSlideViewOptions options_;
    Ref<Group> layout_;  // all pages; it moves
    Ref<Rect> frame_;
    std::map<int, Ref<Group>> shown_;
    int currentPageNo_ = 1;
    bool isTelling_ = false;
    Fingers fingers_;
    double dragged_ = 0;   // by the fingers, since one came or went
    double flickEnd_ = 0;  // until this time a lifted finger is a flick
    TransitionManager transMgr_;
};

}  // namespace ruxi
