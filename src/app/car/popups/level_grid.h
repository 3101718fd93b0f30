#pragma once

#include "lib/scenes/context.h"
#include "lib/ui/views/pagers.h"

namespace ruxi::car {

struct LevelGridOptions {
    Vec2 size;
    int rows = 1, columns = 1;
    double margin = 0;  // above and below
    std::string plateImage;
    double plateGap = 0;
    double fontSize = 100;
    DotPager::Options dots;
    std::vector<std::string> levelNames;  // one for each button; shown in test mode
    int pageNo = 1;
    Callback<int> onChoose;  // with the button's number, from 1, once it has bounced
};

// Pages of numbered buttons about its origin, named "level 1" and so on, with page dots below them. It
// notes each turned page in the configuration.
class LevelGrid : public Group {
  public:
    using Options = LevelGridOptions;
    LevelGrid(LevelGridOptions options, Context& owner) : options_(std::move(options)), owner_(owner) {}

    int pageNo() const { return pager_->getCurrentPageNo(); }

  private:
    void build() override;
    void addButton(Group& cell, int index);
    void onFlip();

    LevelGridOptions options_;
    Context& owner_;
    Ref<PagerSlideView> pager_;
};

}  // namespace ruxi::car
