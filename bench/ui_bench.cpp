// How long a child waits for a list.

#include "engine/app/engine.h"
#include "engine/display/image.h"
#include "engine/display/text.h"
#include "lib/ui/component/managed_button.h"
#include "lib/ui/views/pager_slide_view.h"
#include "measure.h"
#include "shown_stage.h"

namespace ruxi::ui_bench {

namespace {

void fillCell(Group& group, const PagerSlideViewCell& cell) {
    createIn<Image>(group, "assets/images/buttons/gallery.png");
    // The numbers repeat after twelve cells, so cell 13 shows 1 and even 1,000 records have only
    // twelve different texts.
    createIn<Text>(group, {.text = std::to_string(cell.index % 12), .size = 60});
    component::add<component::ManagedButton>(group, {.tap = true});
}

const Bench bench("ui", [](const Options& options) {
    Engine engine(options);
    ShownStage window;
    // A paged grid like the gallery's, until its first picture.
    const auto open = [&](int records) {
        Ref<PagerSlideView> pages;
        // The time runs from creating the view to the end of the first paint. Removing it and
        // painting the window without it come after the clock, so that the next run starts from an
        // empty window.
        const double time = cost([&] {
            pages = create<PagerSlideView>({.width = 1536,
                                            .height = 2048,
                                            .rows = 3,
                                            .columns = 2,
                                            .totalRecordNum = records,
                                            .lazyLoading = true,
                                            .cellRender = fillCell});
            window.paint();
        });
        pages->removeSelf();
        window.paint();
        return time;
    };
    // With six cells a page, 1,000 records make 167 pages and 20 make 4. Opening may hardly depend
    // on that: against 10 ms for the few, the many may take 11.5.
    report("a paged grid of 1,000 records opens, until its first picture / of 20",
           takeTurns(
               201, [&] { return open(1000); }, [&] { return open(20); }),
           "ms", atMost(1.15));
});

}  // namespace

}  // namespace ruxi::ui_bench
