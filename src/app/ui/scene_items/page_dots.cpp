#include "app/ui/scene_items/page_dots.h"

namespace ruxi::items {

PageDots::PageDots()
    : DotPager({.currentDot = "assets/images/scene/items/dot-1.png",
                .otherDot = "assets/images/scene/items/dot-2.png"}) {}

void PageDots::putBelow(const PagerSlideView& pages, double bottom) {
    const double lowestCells = pages.y + pages.getBoundary().yMax - pages.padding().y;
    x = pages.x - localBounds()->centre().x;
    y = (lowestCells + bottom) / 2;
    parent()->bringToFront(this);
}

}  // namespace ruxi::items
