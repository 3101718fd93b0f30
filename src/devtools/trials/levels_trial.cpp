/*
 * Shows one page at a time in page_: a list of buttons for the level files, a drive through chosen
 * levels, or a view of levels that a finger scrolls. showList, drive and showLevels each empty the
 * page first, which also takes away what ran there, and then fill it again. The level names come
 * from the resource folders, so a new road section gets its button by itself.
 */
#include "devtools/trials/levels_trial.h"

#include "devtools/trials/trial_button.h"
#include "devtools/trials/yard_host.h"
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

constexpr int levelColumns = 5;
const Colour yardSky = Colour::fromHex("D5ECF5");
const std::string start = "road/levelstart", end = "road/levelend", nodes = "trials/nodes";

// In rows from the top left.
Vec2 buttonPlace(int number) {
    // Five to a row: number 7 is column 2 of row 1, at 768 from the left and 234 from the top.
    return {screen().L + 172 + number % levelColumns * 298, screen().T + 100 + number / levelColumns * 134};
}

std::vector<std::string> filesIn(const std::string& folder, const std::string& ending) {
    // A folder that can't be listed counts as empty, so its buttons are just absent.
    std::vector<std::string> names =
        listFolder("assets/levels/" + folder, Folder::resource, ending).value_or(std::vector<std::string>());
    for (std::string& name : names) name = pathinfo(name).basename;
    // So that level2 comes before level10.
    std::ranges::stable_sort(names, {}, &std::string::size);
    return names;
}

}  // namespace

std::vector<std::string> yards() {
    std::vector<std::string> names;
    for (const std::string& name : filesIn("trials", ".plhs")) names.push_back("trials/" + name);
    // This one has no road to drive on and is opened by showLevels from its own button.
    std::erase(names, nodes);
    // The other scene exports are no roads.
    for (const std::string& name : filesIn("export", ".json"))
        if (name == "sublevels" || name == "animation" || name == "breaking")
            names.push_back("export/" + name + ".json");
    return names;
}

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
    // Removes a running level along with its buttons, so this is also the way to stop one.
    page_->removeChildren();
    addFullScreenColorBackground(*page_, house::paper);
    int place = 0;
    const auto add = [&](const std::string& name, std::vector<std::string> levelNames) {
        addTrialButton(*page_, name, buttonPlace(place++), [this, levelNames] { drive(levelNames); });
    };
    // Ends the current row and leaves an empty one. From 7 it adds 5 + 3 and from 10 it adds 5 +
    // 0, and both go on at 15. The outer remainder keeps a full row from adding a second gap.
    const auto skipRow = [&place] {
        place += levelColumns + (levelColumns - place % levelColumns) % levelColumns;
    };
    for (const std::string& name : filesIn("road", ".plhs")) {
        if (!name.starts_with("level")) continue;  // scenery
        const std::string path = "road/" + name;
        // A section is driven between the start and the end. Those two have buttons as well, but
        // would come twice if put in the middle, so they give the plain pair.
        add(name, path == start || path == end ? std::vector{start, end} : std::vector{start, path, end});
    }
    add("tour", {start, "road/level1", "road/level2", "road/level12", end});
    skipRow();
    for (const std::string& yard : yards()) add(pathinfo(yard).basename, {yard});
    skipRow();
    addTrialButton(*page_, "nodes", buttonPlace(place++), [this] { showLevels({nodes}); });
    addTrialButton(*page_, "chained", buttonPlace(place++), [this] { showLevels({start, nodes}); });
}

void LevelsTrial::drive(std::vector<std::string> levelNames) {
    page_->removeChildren();
    addFullScreenColorBackground(*page_, yardSky);
    // A level that can't be built shows its error on the page instead of ending the trial. The
    // list button is added after the catch, so there is a way back in both cases.
    try {
        const Ref<YardHost> host = createIn<YardHost>(*page_, {.levelNames = std::move(levelNames)});
        addTrialButton(*page_, "pause", buttonPlace(2), [host] { host->togglePause(); });
        addOutlinesButton();
    } catch (const ProgramError& error) {
        const Vec2 middle = screen().bounds().centre();
        createIn<Text>(*page_, {error.what(), middle.x, middle.y, 48, Font::system, house::tomato, 1300});
    }
    addTrialButton(*page_, "list", buttonPlace(0), [this] { showList(); });
}

void LevelsTrial::addOutlinesButton() {
    // Made after the level, so that the outlines lie above it, and hidden until the first press.
    const Ref<physics::Outlines> outlines = createIn<physics::Outlines>(*page_);
    outlines->isVisible = false;
    addTrialButton(*page_, "outlines", buttonPlace(1),
                   [outlines] { outlines->isVisible = !outlines->isVisible; });
}

void LevelsTrial::showLevels(std::vector<std::string> levelNames) {
    page_->removeChildren();
    const Ref<Rect> sky = addFullScreenColorBackground(*page_, yardSky);
    const Ref<RoadView> road = createIn<RoadView>(*page_, std::move(levelNames));
    addOutlinesButton();

    // The latest finger scrolls.
    sky->addTouchListener([road, finger = TouchId(), last = Vec2()](TouchEvent& event) mutable {
        const Vec2 place{event.x, event.y};
        // A new finger takes over, and moves of the earlier one are ignored from then on.
        if (event.phase == TouchPhase::began) finger = event.id;
        if (event.id != finger) return true;
        if (event.phase == TouchPhase::moved) road->scrollBy(place - last);
        // Also kept when the touch begins, so the first move is measured from there and the road
        // doesn't jump. From (700, 900) to (690, 905) scrolls by (-10, 5).
        last = place;
        return true;
    });
    addTrialButton(*page_, "list", buttonPlace(0), [this] { showList(); });
    addTrialButton(*page_, "pause", buttonPlace(2), [road] { road->togglePause(); });
    addTrialButton(*page_, "ball", buttonPlace(3), [road] { road->dropBall(); });
}

}  // namespace ruxi::devtools
