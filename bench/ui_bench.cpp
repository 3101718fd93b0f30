// How long a child waits for a list.

#include <vector>

#include "engine/app/engine.h"
#include "engine/display/image.h"
#include "engine/display/text.h"
#include "lib/ui/component/managed_button.h"
#include "lib/ui/views/pager_slide_view.h"
#include "measure.h"

namespace ruxi {

namespace {

void fillCell(Group& group, const PagerSlideViewCell& cell) {
    createIn<Image>(group, "assets/images/buttons/gallery.png");
    createIn<Text>(group, {.text = std::to_string(cell.index % 12), .size = 60});
    component::add<component::ManagedButton>(group, {.tap = true});
}

// Opens a paged grid like the gallery's, and takes it away. Only opening counts.
double open(int records) {
    Ref<PagerSlideView> pages;
    const double time = milliseconds([&] {
        pages = create<PagerSlideView>({.width = 1536,
                                        .height = 2048,
                                        .rows = 3,
                                        .columns = 2,
                                        .totalRecordNum = records,
                                        .lazyLoading = true,
                                        .cellRender = fillCell});
    });
    pages->removeSelf();
    return time;
}

void pagedGrid() {
    std::vector<double> many, few;
    for (int run = 0; run < 201; ++run) {
        many.push_back(open(1000));
        few.push_back(open(20));
    }
    report("a paged grid of 1,000 records opens / of 20", median(many), median(few), "ms", "about 1.00");
}

}  // namespace

}  // namespace ruxi

int main() {
    ruxi::Engine engine({.headless = true, .home = "/tmp/ruxi-bench"});
    ruxi::pagedGrid();
}
