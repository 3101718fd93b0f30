// Courses: building their page, the ticks of a lesson, and the popup of templates.

#include <cstdlib>
#include <filesystem>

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

using namespace ruxi;

namespace {

constexpr int rounds = 9;

double cost(const std::function<void()>& work) {
    const double start = processorTime();
    work();
    return processorTime() - start;
}

double open(Engine& engine, const TutorialDrawParams& params) {
    gotoScene(scene_info::home());
    engine.tick();
    return cost([&] {
        gotoScene(scene_info::tutorial_draw(params));
        engine.tick();
    });
}

void measureBuilding(Engine& engine) {
    std::vector<double> course, empty;
    for (int i = 0; i < rounds; ++i) {
        course.push_back(open(engine, {.character = Character{.typeName = "face3"}}));
        empty.push_back(open(engine, {}));
    }
    report("a face3 course page, more than an empty one", median(course) - median(empty), 100, "ms",
           "at most 1.00");
}

// From a tap until the child may draw again.
double slowestTickAfter(Engine& engine, const char* button, const CanvasManager& canvasLayer) {
    const Vec2 place = findTouchable(button)->contentBounds().centre();
    touches().press(1, place, engineTime());
    double slowest = cost([&] {
        touches().release(1, place, engineTime());
        engine.tick();
    });
    while (!canvasLayer.getCurrentCanvas().isDrawable())
        slowest = std::max(slowest, cost([&] { engine.tick(); }));
    return slowest;
}

void drawLine(Engine& engine) {
    touches().press(1, {300, 1000}, engineTime());
    for (int i = 1; i < 100; ++i) touches().move(1, {300.0 + i * 9, 1000.0 + i}, engineTime());
    touches().release(1, touches().placeOf(1), engineTime());
    engine.advance(1000);
    engine.picture();
}

void measureLesson(Engine& engine) {
    open(engine, {.character = wholeCharacters("face3")[0]});
    engine.advance(1000);
    const auto page = scenes().current()->view().children().back().as<tutorial_draw::CustomPage>();
    constexpr int steps = 6;
    double demonstration = 0, undo = 0;
    for (int step = 0; step < steps; ++step) {
        demonstration = std::max(demonstration, slowestTickAfter(engine, "next_step", page->canvasLayer()));
        if (step + 1 < steps) drawLine(engine);
    }
    for (int step = 1; step < steps; ++step)
        undo = std::max(undo, slowestTickAfter(engine, "undo", page->canvasLayer()));
    report("slowest tick of a demonstration", demonstration, 4, "ms", "under 1.00");
    report("slowest tick of an undo into the step before", undo, 4, "ms", "under 1.00");
}

// Until its first picture, for which the thumbnails are decoded.
void measureTemplates(Engine& engine) {
    gotoScene(scene_info::home());
    engine.tick();
    Context context;
    const auto openPopup = [&](std::size_t count) {
        std::vector<ObjectTemplate> items = objectsList();
        items.resize(count);
        Ref<items::GalleryPopup> popup;
        const double time = cost([&] {
            popup = create<items::GalleryPopup>(context, items);
            engine.picture();
        });
        popup->removeSelf();
        return time;
    };
    std::vector<double> many, few;
    for (int i = 0; i < rounds; ++i) {
        many.push_back(openPopup(28));
        few.push_back(openPopup(8));
    }
    report("opening the popup with 28 templates, and with 8", median(many), median(few), "ms",
           "at most 1.30");
}

}  // namespace

int main() {
    char home[] = "/tmp/ruxi-course-XXXXXX";
    if (!mkdtemp(home)) return 1;
    {
        Engine engine({.headless = true, .home = home, .seed = 1});
        setUpApp({});
        enterScenes();
        measureBuilding(engine);
        measureLesson(engine);
        measureTemplates(engine);
    }
    std::filesystem::remove_all(home);
}
