#pragma once

#include "engine/dialogs/house_look.h"
#include "engine/display/text.h"
#include "lib/ui/views/pager_slide_view.h"

namespace ruxi {

// Shows by a row of dots which page is open; a tap on a dot asks for its page.
class DotPager : public Group {
  public:
    struct Options {
        std::string currentDot = "assets/images/scene/select/dian1.png";
        std::string otherDot = "assets/images/scene/select/dian2.png";
    };
    explicit DotPager(Options options) : options_(std::move(options)) {}

    Signal<int> onSelectPage;
    void render(int currentPageNo, int pageCount);

  private:
    Options options_;
};

// Shows it in figures, "2/5".
class NumberPager : public Group {
  public:
    struct Options {
        double size = 32;
        std::string separator = "/";
        Colour colour = house::ink;
    };
    explicit NumberPager(Options options) : options_(std::move(options)) {}

    Text& text() { return *text_; }
    void render(int currentPageNo, int pageCount);

  protected:
    void build() override;

  private:
    Options options_;
    Ref<Text> text_;
};

struct PageSliderOptions {
    int count = 0;  // of the things to show
    int rows = 1, columns = 1;
    std::optional<PagerMargins> margins;
    std::function<void(Group& group, const PagerSlideViewCell& cell)> cellRender;
    int pageNo = 1;     // opened first
    Callback<> onFlip;  // a page was turned; most screens play a sound
};

// A paged grid over the whole usable area, with a counter below it.
class PageSlider : public Group {
  public:
    using Options = PageSliderOptions;
    explicit PageSlider(PageSliderOptions options) : options_(std::move(options)) {}

    PagerSlideView& view() { return *view_; }
    NumberPager& counter() { return *counter_; }

  protected:
    void build() override;

  private:
    PageSliderOptions options_;
    Ref<PagerSlideView> view_;
    Ref<NumberPager> counter_;
};

}  // namespace ruxi
