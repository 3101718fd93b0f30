#pragma once

#include "lib/ui/views/pagers.h"

namespace ruxi::items {

// The row of dots under the pages of the catalogue and of its templates.
class PageDots : public DotPager {
  public:
    PageDots();

    void show(const PagerSlideView& pages) { render(pages.getCurrentPageNo(), pages.getTotalPageNum()); }
    // Over the pages, which lie in the same group: centred, halfway between their cells
    // and `bottom`.
    void putBelow(const PagerSlideView& pages, double bottom);
};

}  // namespace ruxi::items
