#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <optional>
#include <sstream>
#include <tuple>

#include "app/car/race/game.h"
#include "app/car/scene_game/scene_game.h"
#include "app/drawings/drawing_picture.h"
#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/options.h"
#include "engine/app/play.h"
#include "engine/device/events.h"
#include "engine/display/capture.h"
#include "engine/files/file.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "lib/start/start.h"
#include "strokes/replay/multitouch_record_preview.h"
#include "test_run.h"

// What a child has kept under an earlier release: tests/homes/README.md tells of it.

namespace ruxi {

namespace {

namespace fs = std::filesystem;

constexpr int side = 24;

// What is painted, without the empty edges, in so few pixels that the crayon's grain doesn't count.
Pixels small(const Pixels& large) {
    const auto at = [&large](int x, int y) { return &large.rgba[(std::size_t(y) * large.width + x) * 4]; };
    int left = large.width, right = 0, top = large.height, bottom = 0;
    for (int y = 0; y < large.height; ++y)
        for (int x = 0; x < large.width; ++x)
            if (at(x, y)[3] > 128) {
                left = std::min(left, x), right = std::max(right, x + 1);
                top = std::min(top, y), bottom = std::max(bottom, y + 1);
            }
    Pixels result{side, side, std::vector<unsigned char>(side * side * 4)};
    for (int i = 0; i < side * side; ++i) {
        const auto edge = [](int from, int to, int index) { return from + (to - from) * index / side; };
        const int xEnd = edge(left, right, i % side + 1), yEnd = edge(top, bottom, i / side + 1);
        double colour[3] = {}, alpha = 0, count = 0;
        for (int y = edge(top, bottom, i / side); y < yEnd; ++y)
            for (int x = edge(left, right, i % side); x < xEnd; ++x, ++count) {
                alpha += at(x, y)[3];
                for (int channel = 0; channel < 3; ++channel)
                    colour[channel] += at(x, y)[channel] * at(x, y)[3];
            }
        if (alpha == 0) continue;
        for (int channel = 0; channel < 3; ++channel)
            result.rgba[i * 4 + channel] = static_cast<unsigned char>(colour[channel] / alpha);
        result.rgba[i * 4 + 3] = static_cast<unsigned char>(alpha / count);
    }
    return result;
}

// In how many of their pixels two small pictures plainly differ. The same crayon with another grain makes a
// difference of 35 at most, the wrong brush one of 150.
int difference(Pixels first, Pixels second) {
    for (Pixels* each : {&first, &second}) premultiply(each->rgba.data(), each->rgba.size());
    int count = 0;
    for (std::size_t i = 0; i < first.rgba.size(); i += 4) {
        int most = 0;
        for (std::size_t j = i; j < i + 4; ++j)
            most = std::max(most, std::abs(first.rgba[j] - second.rgba[j]));
        count += most > 64;
    }
    return count;
}

// A folder below tests/homes, and a drawing in it.
using OldDrawing = std::tuple<const char*, const char*>;
const auto homes = testing::Values("2026-12");

std::string nameOf(const testing::TestParamInfo<OldDrawing>& info) {
    std::string name = std::string(std::get<0>(info.param)) + "_" + std::get<1>(info.param);
    std::ranges::replace(name, '-', '_');
    return name;
}

struct OldHomes : testing::TestWithParam<OldDrawing> {
    const fs::path home = fs::path(testing::TempDir()) / "home";
    std::optional<Engine> engine;
    SavedDrawing drawing;
    Pixels known;  // how it looked then

    void SetUp() override {
        const auto [folder, name] = GetParam();
        const fs::path old = sourceFile("tests/homes") / folder;
        fs::copy(old / "home", home, fs::copy_options::recursive);
        engine.emplace(Options{.headless = true, .home = home, .seed = 5});
        enterScenes();
        setUpApp({});
        ASSERT_TRUE(startProgram({}, "home"));
        systemEvents().emit(SystemEvent::applicationStart);
        engine->advance(1500);

        const std::vector<std::string> newestFirst = {"game", "car", "lesson", "house", "flower"};
        SavedDrawings drawings;
        ASSERT_EQ(drawings.all().size(), newestFirst.size());
        drawing = drawings.all()[std::ranges::find(newestFirst, name) - newestFirst.begin()];
        drawings.moveToNewest(drawing);

        const fs::path picture = old / (std::string(name) + ".png");
        if (!fs::exists(picture)) {
            std::ofstream(picture, std::ios::binary) << encodePng(small(thumbnail())).value();
            ADD_FAILURE() << "made " << picture << " from the home's own thumbnail: is it right?";
        }
        known = pictureIn(picture);
    }
    // Nothing was damaged in the program's eyes, and set aside.
    void TearDown() override {
        for (const auto& file : fs::recursive_directory_iterator(home))
            EXPECT_EQ(file.path().filename().string().find(".bad"), std::string::npos) << file.path();
    }

    void play(const std::string& text) {
        std::istringstream lines(text);
        ASSERT_EQ(Play(*engine).run(lines), 0);
    }
    static Pixels pictureIn(const fs::path& path) {
        std::ifstream file(path, std::ios::binary);
        return decodePicture(std::string(std::istreambuf_iterator<char>(file), {})).value_or(Pixels());
    }
    fs::path thumbnailFile() const { return home / "documents" / thumbnailPath(drawing); }
    Pixels thumbnail() const { return pictureIn(thumbnailFile()); }
    void expectOneMoreStroke(const Pixels& seen) const {
        const int changed = difference(seen, known);
        EXPECT_GT(changed, 0);
        EXPECT_LT(changed, side * side / 8);
    }
};

std::string scribbleAt(int y) {
    std::string line = "drag";
    for (int i = 0; i < 6; ++i) line += (i % 2 == 0 ? " 700," : " 840,") + std::to_string(y + 16 * i);
    return line + " over 300ms\nwait 1200ms\n";
}

TEST_P(OldHomes, ADrawingHangsThereIsReplayedAndGoesOn) {
    play("tap \"gallery\"\nwait 2500ms");
    EXPECT_EQ(difference(small(thumbnail()), known), 0);

    play("tap \"drawing 1/video\"\nwait 500ms");
    const auto isReplayed = [this, popup = Ref<Group>(findShown("ui7-icon-x")->parent())] {
        for (const Ref<DisplayObject>& child : popup->children())
            if (const auto replay = child.as<MultitouchRecordPreview>())
                return difference(small(captureObject(*replay).value()), known) == 0;
        return false;
    };
    for (int seconds = 0; seconds < 60 && !isReplayed(); ++seconds) engine->advance(1000);
    EXPECT_TRUE(isReplayed());

    play("tap \"ui7-icon-x\"\nwait 1000ms\ntap \"drawing 1\"\nwait 3500ms\nexpect scene tutorial_draw\n" +
         scribbleAt(1000) + "tap \"drop\"\nwait 800ms\ntap \"back\"\nwait 2500ms\nexpect scene gallery");
    const Pixels left = small(thumbnail());
    expectOneMoreStroke(left);
    fs::remove(thumbnailFile());
    play("tap \"back\"\nwait 2000ms\ntap \"gallery\"\nwait 2500ms");
    EXPECT_EQ(difference(small(thumbnail()), left), 0);
}

INSTANTIATE_TEST_SUITE_P(, OldHomes,
                         testing::Combine(homes, testing::Values("game", "lesson", "house", "flower")),
                         nameOf);

// Drawings and cars name the templates, stickers and wheels on them: pictures.txt. pictures.png shows one
// below the other.
TEST(OldPictures, StillLookTheSame) {
    const Engine engine(Options{.headless = true, .home = testing::TempDir()});
    const fs::path old = sourceFile("tests/homes/2026-12");
    std::ifstream list(old / "pictures.txt");
    const Pixels known = OldHomes::pictureIn(old / "pictures.png");
    Pixels all{side, 0, {}};
    for (std::string path; std::getline(list, path); all.height += side) {
        const std::string file = readFile(path, Folder::resource).value_or("");
        const Pixels now = small(decodePicture(file).value_or(Pixels()));
        const std::size_t place = all.rgba.size();
        all.rgba.insert(all.rgba.end(), now.rgba.begin(), now.rgba.end());
        if (place + now.rgba.size() > known.rgba.size()) continue;
        const auto then = known.rgba.begin() + static_cast<std::ptrdiff_t>(place);
        EXPECT_EQ(difference(now, {side, side, {then, then + side * side * 4}}), 0) << path;
    }
    if (all.height == known.height) return;
    // What has changed goes on failing.
    std::copy_n(known.rgba.begin(), std::min(known.rgba.size(), all.rgba.size()), all.rgba.begin());
    std::ofstream(old / "pictures.png", std::ios::binary) << encodePng(all).value();
    ADD_FAILURE() << "made pictures.png anew: is it right?";
}

struct OldCars : OldHomes {};

TEST_P(OldCars, ACarIsPaintedOnAndDrives) {
    gotoScene(scene_info::draw({.dataDir = drawing.dataDir}));
    play("wait 2500ms\n" + scribbleAt(1340) +
         "wait 4300ms\ntap \"confirm\"\nwait 1000ms\ntap \"level 1\"\nwait for scene game\nwait 3000ms");
    expectOneMoreStroke(small(thumbnail()));
    const car::Car& car = scenes().current().as<car::SceneGame>()->game()->car();
    EXPECT_EQ(car.wheels().size(), 2u);
    const double start = car.getChassis()->x;
    play("press \"right\"\nwait 2000ms\nrelease");
    EXPECT_GT(car.getChassis()->x, start + 300);
}

INSTANTIATE_TEST_SUITE_P(, OldCars, testing::Combine(homes, testing::Values("car")), nameOf);

}  // namespace

}  // namespace ruxi
