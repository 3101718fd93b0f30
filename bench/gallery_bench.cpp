// The gallery opens as fast with 300 drawings as with 10.

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/options.h"
#include "engine/display/capture.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "lib/config/app.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "lib/storage/data_manager.h"
#include "measure.h"
#include "strokes/records/drawing_info.h"

using namespace ruxi;

namespace {

constexpr int few = 10, many = 300;

std::string picture() {
    Pixels pixels{896, 1000, std::vector<unsigned char>(896 * 1000 * 4, 255)};
    for (std::size_t i = 0; i < pixels.rgba.size(); i += 4)
        pixels.rgba[i] = static_cast<unsigned char>(i >> 9);
    return *encodePng(pixels);
}

void keepDrawings(int count) {
    static const std::string thumbnail = picture();
    static const std::string description = encodeJson(toJson(DrawingDocument()));
    Json list = Json::array();
    for (int i = 0; i < count; ++i) {
        const std::string name = "drawing" + std::to_string(i), folder = "data/" + name;
        makeFolder(folder);
        writeFile(folder + "/data.json", description);
        writeFile(folder + "/draw.pack", "\x02");
        writeFile(folder + "/thumb.png", thumbnail);
        list.push_back({{"name", name}, {"uploaded", false}, {"type", "tutorial_draw"}});
    }
    Data.save("saved.data", list);
}

// From the call until the first page hangs there, pictures and all; the best of several.
double open(Engine& engine) {
    double best = 1e9;
    for (int i = 0; i < 9; ++i) {
        gotoScene(scene_info::home());
        engine.advance(100);
        const double start = processorTime();
        gotoScene(scene_info::gallery());
        engine.advance(100);
        best = std::min(best, processorTime() - start);
    }
    return best;
}

}  // namespace

int main() {
    char home[] = "/tmp/ruxi-gallery-XXXXXX";
    if (!mkdtemp(home)) return 1;
    {
        Engine engine({.headless = true, .home = home});
        setUpApp({});
        enterScenes();
        keepDrawings(few);
        const double against = open(engine);
        keepDrawings(many);
        report("the gallery of 300 drawings opens / of 10", open(engine), against, "ms", "about 1.00");
    }
    std::filesystem::remove_all(home);
}
