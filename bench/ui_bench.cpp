// How long a child waits for a list.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <vector>

#include "engine/app/engine.h"
#include "engine/display/image.h"
#include "engine/display/text.h"
#include "lib/ui/component/managed_button.h"
#include "lib/ui/views/pager_slide_view.h"

namespace ruxi {

namespace {

// Opens a paged grid like the gallery's, and takes it away. Microseconds.
double open(int records) {
    const auto start = std::chrono::steady_clock::now();
    const Ref<PagerSlideView> pages = create<PagerSlideView>(
        {.width = 1536,
         .height = 2048,
         .rows = 3,
         .columns = 2,
         .totalRecordNum = records,
         .lazyLoading = true,
         .cellRender = [](Group& group, const PagerSlideViewCell& cell) {
             createIn<Image>(group, "assets/images/buttons/gallery.png");
             createIn<Text>(group, {.text = std::to_string(cell.index % 12), .size = 60});
             component::add<component::ManagedButton>(group, {.tap = true});
         }});
    const std::chrono::duration<double, std::micro> time = std::chrono::steady_clock::now() - start;
    pages->removeSelf();
    return time.count();
}

// The two take turns, so that a busy machine slows both; the middle of all runs.
void pagedGrid() {
    std::vector<double> many, few;
    for (int run = 0; run < 201; ++run) {
        many.push_back(open(1000));
        few.push_back(open(20));
    }
    std::ranges::nth_element(many, many.begin() + 100);
    std::ranges::nth_element(few, few.begin() + 100);
    std::printf("%-46s %9.2f us    %9.2f us    %6.2f\n", "a paged grid of 1,000 records opens, of 20",
                many[100], few[100], many[100] / few[100]);
}

}  // namespace

}  // namespace ruxi

int main() {
    ruxi::Engine engine({.headless = true, .home = "/tmp/ruxi-bench"});
    ruxi::pagedGrid();
}
