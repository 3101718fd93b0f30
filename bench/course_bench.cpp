// Courses: building their page, the ticks of a lesson, and the popup of templates.

#include "app/scenes.h"
#include "app/ui/scene_items/gallery_popup.h"
#include "app/ui/scene_tutorial_draw/custom_page.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/display/touches.h"
#include "engine/time/clock.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "measure.h"
#include "shown_stage.h"

namespace ruxi::course_bench {

namespace {

constexpr int rounds = 9;

class Course {
  public:
    explicit Course(const Options& options) : engine_(options) {
        setUpApp(options);
        enterScenes();
    }

    // Until the first picture.
    double open(const TutorialDrawParams& params) {
        // Each opening starts from the home scene, already shown, so leaving the page before it
        // doesn't count.
        gotoScene(scene_info::home());
        frame();
        return cost([&] {
            gotoScene(scene_info::tutorial_draw(params));
            frame();
        });
    }

    void measureBuilding() {
        // The two works return their own times, because open() also goes home first, and that must
        // stay out of the result.
        const Pair times = takeTurns(
            rounds, [&] { return open({.character = Character{.typeName = "face3"}}); },
            [&] { return open({}); });
        // The difference removes what both pages have in common: 130 ms against 50 ms would count
        // as 80 ms.
        report("a face3 course page with its first picture, more than an empty page",
               times.measured - times.against, "ms", atMost(100));
    }

    void measureLesson() {
        open({.character = wholeCharacters("face3")[0]});
        engine_.advance(1000);
        const auto page = scenes().current()->view().children().back().as<tutorial_draw::CustomPage>();
        constexpr int steps = 6;
        SlowestTick demonstration, undo;
        // Six demonstrations with a line drawn after each but the last, then five undos, which
        // lead back from the sixth step to the first.
        for (int step = 0; step < steps; ++step) {
            tap("next_step", page->canvasLayer(), demonstration);
            if (step + 1 < steps) drawLine();
        }
        for (int step = 1; step < steps; ++step) tap("undo", page->canvasLayer(), undo);
        demonstration.report("a demonstration", atMost(4), atMost(20));
        undo.report("an undo into the step before", atMost(4), atMost(12));
    }

    // Until its first picture, for which the thumbnails are decoded.
    void measureTemplates() {
        gotoScene(scene_info::home());
        engine_.tick();
        Context context;
        const auto openPopup = [&](std::size_t count) {
            std::vector<ObjectTemplate> items = objectsList();
            // Keeps the first templates only. The list must hold at least 28, or resize would fill
            // it up with default ones.
            items.resize(count);
            // Declared outside the timed work, so that the popup is still at hand to be removed
            // afterwards.
            Ref<items::GalleryPopup> popup;
            const double time = cost([&] {
                popup = create<items::GalleryPopup>(context, items);
                window_.paint();
            });
            popup->removeSelf();
            // Paints the stage without the popup now, so that the next round doesn't pay for its
            // removal.
            window_.paint();
            return time;
        };
        // 28 templates are 3.5 times as many as 8 but may take only 1.3 times as long, so the time
        // must hardly depend on their number.
        report("the popup of templates with its first picture, 28 / 8",
               takeTurns(
                   rounds, [&] { return openPopup(28); }, [&] { return openPopup(8); }),
               "ms", atMost(1.3));
    }

  private:
    void frame() {
        engine_.tick();
        window_.paint();
    }

    // Until the child may draw again.
    void tap(const char* button, const CanvasManager& canvasLayer, SlowestTick& slowest) {
        const Vec2 place = findTouchable(button)->contentBounds().centre();
        touches().press(1, place, engineTime());
        // The picture of the pressed button is painted before the measurement, which begins with
        // the release.
        window_.paint();
        // The tick that handles the release is added first, then each further tick until the
        // current canvas can be drawn on. The slowest therefore covers the whole reaction to the
        // tap.
        slowest.add(window_, [&] {
            touches().release(1, place, engineTime());
            engine_.tick();
        });
        while (!canvasLayer.getCurrentCanvas().isDrawable()) slowest.add(window_, [&] { engine_.tick(); });
    }

    // Presses, makes 99 moves and releases where the last one ended, at (1191, 1099), all without
    // a tick between. The second that follows lets what the stroke sets off run before the next
    // tap is timed.
    void drawLine() {
        touches().press(1, {300, 1000}, engineTime());
        for (int i = 1; i < 100; ++i) touches().move(1, {300.0 + i * 9, 1000.0 + i}, engineTime());
        touches().release(1, touches().placeOf(1), engineTime());
        engine_.advance(1000);
        window_.paint();
    }

    // Declared before the window, so the engine exists first and is destroyed last.
    Engine engine_;
    ShownStage window_;
};

const Bench bench("course", [](const Options& options) {
    Course course(options);
    course.measureBuilding();
    course.measureLesson();
    course.measureTemplates();
});

}  // namespace

}  // namespace ruxi::course_bench
