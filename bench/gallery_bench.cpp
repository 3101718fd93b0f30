// The gallery opens as fast with 300 drawings as with 10.

#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/display/capture.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "lib/config/app.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "lib/storage/data_manager.h"
#include "measure.h"
#include "shown_stage.h"
#include "strokes/records/drawing_info.h"

namespace ruxi::gallery_bench {

namespace {

// The folders of all 300 drawings are written once, and a round changes only how many of them the
// list names. So few must not exceed many.
constexpr int few = 10, many = 300;

std::string picture() {
    Pixels pixels{896, 1000, std::vector<unsigned char>(896 * 1000 * 4, 255)};
    // The first byte of a pixel rises by one every 512 bytes, or 128 pixels, which makes seven
    // steps in a row of 3,584 bytes, and starts again after 255. The picture is thus not one flat
    // colour, which would compress to almost nothing.
    for (std::size_t i = 0; i < pixels.rgba.size(); i += 4)
        pixels.rgba[i] = static_cast<unsigned char>(i >> 9);
    return *encodePng(pixels);
}

std::string drawingName(int number) {
    return "drawing" + std::to_string(number);
}

void writeDrawings() {
    const std::string thumbnail = picture(), description = encodeJson(toJson(DrawingDocument()));
    for (int i = 0; i < many; ++i) {
        const std::string folder = "data/" + drawingName(i);
        makeFolder(folder);
        writeFile(folder + "/data.json", description);
        writeFile(folder + "/draw.pack", "\x02");
        writeFile(folder + "/thumb.png", thumbnail);
    }
}

// Replaces the saved list with the first count drawings. drawingName gives the same names as in
// writeDrawings, so each entry has its folder.
void listDrawings(int count) {
    Json list = Json::array();
    for (int i = 0; i < count; ++i)
        list.push_back({{"name", drawingName(i)}, {"uploaded", false}, {"type", "tutorial_draw"}});
    Data.save("saved.data", list);
}

const Bench bench("gallery", [](const Options& options) {
    Engine engine(options);
    setUpApp(options);
    enterScenes();
    writeDrawings();
    ShownStage window;
    // Until the first page hangs there, its pictures faded in.
    const auto open = [&](int count) {
        // Writing the list, going home and painting home all come before the clock starts. Each
        // round thus enters the gallery anew, and only that change is measured.
        listDrawings(count);
        gotoScene(scene_info::home());
        engine.advance(100);
        window.paint();
        return cost([&] {
            gotoScene(scene_info::gallery());
            engine.advance(300);
            window.paint();
        });
    };
    report("the gallery of 300 drawings opens, with its first page / of 10",
           takeTurns(
               9, [&] { return open(many); }, [&] { return open(few); }),
           "ms", atMost(1.3));
});

}  // namespace

}  // namespace ruxi::gallery_bench
