/*
 * Runs one scene with two pages that replace each other in page_: a list with a button for each
 * level document, and a road made of the chosen levels, with buttons to drop a ball, show
 * outlines, pause and go back. Each change of page first removes the children of page_, and the
 * road view with its physics goes with them. Hiding the scene returns to the list for that effect.
 */
#include "devtools/levels_trial.h"

#include "devtools/trial_button.h"
#include "engine/dialogs/house_look.h"
#include "engine/files/listing.h"
#include "engine/physics/outlines.h"
#include "lib/graphics/display.h"
#include "lib/scenes/loading.h"
#include "lib/start/logo.h"
#include "lib/system/path_info.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

namespace {

constexpr int columns = 5;
const Colour paleSky = Colour::fromHex("D5ECF5");
const std::string start = "road/levelstart", end = "road/levelend";

// In rows from the top left.
Vec2 buttonPlace(int number) {
    // Number 7 is column 2 of row 1, which gives L + 768 and T + 234.
    return {screen().L + 172 + number % columns * 298, screen().T + 100 + number / columns * 134};
}

// A folder that cannot be listed gives no names instead of an error. Names of equal length keep
// the order of the listing, because the sort is stable and compares only lengths.
std::vector<std::string> documentsIn(const std::string& folder) {
    std::vector<std::string> names =
        listFolder("assets/levels/" + folder, Folder::resource, ".plhs").value_or(std::vector<std::string>());
    for (std::string& name : names) name = pathinfo(name).basename;
    // So that level2 comes before level10.
    std::ranges::stable_sort(names, {}, &std::string::size);
    return names;
}

}  // namespace

void LevelsTrial::onCreate() {
    page_ = createIn<Group>(view());
    showList();
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void LevelsTrial::onShow(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo([] {});
}

void LevelsTrial::onHide(ScenePhase phase) {
    // Its world must have stopped before the next screen can start one.
    if (phase == ScenePhase::will) showList();
}

void LevelsTrial::showList() {
    page_->removeChildren();
    addFullScreenColorBackground(*page_, house::paper);
    int place = 0;
    // Each call takes the next place. The button gets its own copy of the names, which are gone
    // here once the list is built.
    const auto add = [&](const std::string& name, std::vector<std::string> levelNames) {
        addTrialButton(*page_, name, buttonPlace(place++), [this, levelNames] { showLevels(levelNames); });
    };
    for (const std::string& name : documentsIn("road")) {
        // A road level is shown between the start and the end piece: "level2" gives start,
        // "road/level2", end. The two end pieces themselves are shown as a pair, so neither
        // appears twice.
        const std::string path = "road/" + name;
        add(name, path == start || path == end ? std::vector{start, end} : std::vector{start, path, end});
    }
    // Moves to the start of a row and leaves at least one row empty before the trials: with five
    // columns, place 7 becomes 15, and so does 5.
    place += 2 * columns - place % columns;
    for (const std::string& name : documentsIn("trials")) add(name, {"trials/" + name});
    add("chained", {start, "trials/nodes"});
}

void LevelsTrial::showLevels(std::vector<std::string> levelNames) {
    page_->removeChildren();
    const Ref<Rect> sky = addFullScreenColorBackground(*page_, paleSky);
    const Ref<RoadView> road = createIn<RoadView>(*page_, std::move(levelNames));
    const Ref<physics::Outlines> outlines = createIn<physics::Outlines>(*page_);
    outlines->isVisible = false;

    // The latest finger scrolls.
    sky->addTouchListener([road, finger = TouchId(), last = Vec2()](TouchEvent& event) mutable {
        const Vec2 place{event.x, event.y};
        // A new touch takes over, and last is then set to its place, so the road does not jump
        // from the old finger to the new one. Events of other fingers are consumed without effect.
        // A move from x 100 to 130 scrolls by 30.
        if (event.phase == TouchPhase::began) finger = event.id;
        if (event.id != finger) return true;
        if (event.phase == TouchPhase::moved) road->scrollBy(place - last);
        last = place;
        return true;
    });
    addTrialButton(*page_, "list", buttonPlace(0), [this] { showList(); });
    addTrialButton(*page_, "ball", buttonPlace(1), [road] { road->dropBall(); });
    addTrialButton(*page_, "outlines", buttonPlace(2),
                   [outlines] { outlines->isVisible = !outlines->isVisible; });
    addTrialButton(*page_, "pause", buttonPlace(3), [road] { road->togglePause(); });
}

}  // namespace ruxi::devtools
