// The drawing page: keeping a long drawing after each stroke, and opening it again.

#include "app/scenes.h"
#include "app/ui/scene_tutorial_draw/custom_page.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/listing.h"
#include "lib/config/app.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "lib/storage/data_manager.h"
#include "measure.h"
#include "shown_stage.h"
#include "ten_minutes.h"

namespace ruxi::drawing_bench {

namespace {

// A drawing without pictures.
void writeDrawing(const std::string& name, int minutes) {
    // The folder comes first, as both files are written into it. The document beside the strokes
    // is a default one.
    makeFolder("data/" + name);
    writeFile("data/" + name + "/draw.pack", minutesOfDrawing(minutes));
    writeFile("data/" + name + "/data.json", encodeJson(toJson(DrawingDocument())));
}

Json listEntry(const std::string& name, const std::string& type) {
    return {{"name", name}, {"uploaded", false}, {"type", type}};
}

// Looks through the children of the current view, as the page may have others beside it. It throws
// when there is none, so callers can use the result unchecked.
Ref<tutorial_draw::CustomPage> shownPage() {
    for (const Ref<DisplayObject>& child : currentView()->children())
        if (const auto page = child.as<tutorial_draw::CustomPage>()) return page;
    throw ProgramError("the page of the drawing is not shown");
}

class Drawings {
  public:
    explicit Drawings(const Options& options) : engine_(options) {
        setUpApp(options);
        enterScenes();
        // Leaves the home scene on show, from which each measurement sets out.
        goHome();
    }

    // It hangs among 300 others.
    void measureTenMinutes() {
        writeDrawing("long", 10);
        Json list = Json::array();
        // These 300 are entries only, and no folders are written for them: they make the list long
        // that keeping the drawing has to deal with.
        for (int i = 0; i < 300; ++i)
            list.push_back(listEntry("drawing" + std::to_string(i), "tutorial_draw"));
        list.push_back(listEntry("long", "tutorial_draw"));
        Data.save("saved.data", list);

        open("long", "tutorial_draw");
        {
            // The block ends this reference before the page is left; held longer, it would keep
            // the page alive while others are opened.
            const Ref<tutorial_draw::CustomPage> page = shownPage();
            report("keeping ten minutes after a stroke, main thread, slowest of 60", slowestKeeping(*page),
                   "ms", atMost(5));
            page->saveToFile([](bool isSafe) {
                if (!isSafe) throw ProgramError("the drawing was not saved");
            });
            // Waits for the saving, so that the openings below read a finished file.
            finishFileWork();
        }
        std::vector<double> times;
        for (int i = 0; i < 5; ++i) {
            goHome();
            // Going home is outside the clock. The time covers the change of scene, the ticks
            // until the page is ready and one picture.
            times.push_back(cost([&] { open("long", "tutorial_draw"); }));
        }
        report("opening the page of ten finished minutes, until its first picture", median(times), "ms",
               atMost(1000));
        goHome();
    }

    // The overlay keeps moving while it is painted.
    void measureUnfinishedHour() {
        writeDrawing("hour", 60);
        // Replaces the whole list with this single unfinished drawing.
        Data.save("saved.data", Json::array({listEntry("hour", "temp")}));
        // The new folder has no thumbnail yet, so its appearance shows that the gallery has
        // finished with the drawing.
        measureFrames(
            "an unfinished hour in the gallery", [] { gotoScene(scene_info::gallery()); },
            [] { return fileExists("data/hour/thumb.png"); });
        goHome();
        measureFrames(
            "an unfinished hour reopened",
            [] { gotoScene(scene_info::tutorial_draw({.dataDir = "data/hour/", .type = "temp"})); },
            [] { return findShown("drop") != nullptr; });
    }

  private:
    void frame() {
        engine_.tick();
        window_.paint();
    }
    void goHome() {
        gotoScene(scene_info::home());
        frame();
    }
    void open(const std::string& name, const std::string& type) {
        gotoScene(scene_info::tutorial_draw({.dataDir = "data/" + name + "/", .type = type}));
        // Runs a tick after the change of scene before looking for "drop", which serves as the
        // sign that the page is ready.
        engine_.tick();
        while (!findShown("drop")) engine_.tick();
        window_.paint();
    }

    // The first stroke also enters the drawing into the list. The files are written by another thread.
    static double slowestKeeping(tutorial_draw::CustomPage& page) {
        MultitouchCanvas& canvas = page.canvasLayer().outlineCanvas();
        double slowest = 0;
        for (int i = 0; i < 60; ++i) {
            const double y = 300 + i * 10;
            const Ref<CanvasStroke> stroke = canvas.beginStroke(page.canvasLayer().brush(), {300, y});
            // Beginning and moving the stroke stay outside the measurement; only its end, which
            // sets off the keeping, is timed.
            for (int k = 1; k < 100; ++k) canvas.moveStroke(*stroke, {300.0 + k * 8, y});
            slowest = std::max(slowest, ownCost([&] {
                                   canvas.endStroke(*stroke);
                                   // Waiting here keeps the writing of one stroke from running
                                   // into the next. The measurement is of the main thread's own
                                   // work, so the writer's share is not what the limit is about.
                                   finishFileWork();
                               }));
        }
        return slowest;
    }

    void measureFrames(const std::string& name, const Work& begin, const std::function<bool()>& isDone) {
        // The change of scene counts as the first entry, then one for each frame until isDone()
        // holds. If it holds at once, that first entry is all there is.
        std::vector<double> times{ownCost(begin)};
        while (!isDone()) times.push_back(ownCost([&] { frame(); }));
        report(name + ", slowest tick and picture, main thread", std::ranges::max(times), "ms", atMost(100));
        // One entry stands for one tick at 60 a second, whatever it really took: 120 entries are 2
        // s.
        report("  the overlay shows for", static_cast<double>(times.size()) / 60, "s", atMost(5));
    }

    // The window comes after the engine, so it is destroyed before it.
    Engine engine_;
    ShownStage window_;
};

const Bench bench("drawing", [](const Options& options) {
    Drawings drawings(options);
    // The order is free as far as the list goes, as each measurement saves its own before using
    // it.
    drawings.measureTenMinutes();
    drawings.measureUnfinishedHour();
});

}  // namespace

}  // namespace ruxi::drawing_bench
