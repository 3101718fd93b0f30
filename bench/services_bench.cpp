// The online gallery never holds up a tick, the HTTP client costs little beside libcurl, and a
// server that is only set costs nothing.

#include <curl/curl.h>

#include <filesystem>
#include <thread>

#include "app/scenes.h"
#include "app/ui/scene_webview/network_manager.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/base/random.h"
#include "engine/device/events.h"
#include "engine/files/file.h"
#include "lib/scenes/scene_helper.h"
#include "measure.h"
#include "server/stand_in.h"
#include "services/start_services.h"
#include "shown_stage.h"
#include "strokes/records/drawing_info.h"
#include "ten_minutes.h"

namespace ruxi::services_bench {

namespace {

constexpr int fileCount = 20;

// Noisy enough to be as large as a crayon drawing.
std::string picture(int width, int height) {
    Pixels pixels{width, height, std::vector<unsigned char>(4 * width * height, 255)};
    // i / 4 is the number of the pixel. In each run of 64 pixels the first 12 get a random red
    // value; the others stay white, and all stay opaque. Pixel 70 is changed, since 70 % 64 is 6,
    // while pixel 80 gives 16 and is left. Noise of this kind keeps the PNG from shrinking to
    // almost nothing.
    for (std::size_t i = 0; i < pixels.rgba.size(); i += 4)
        if (i / 4 % 64 < 12) pixels.rgba[i] = static_cast<unsigned char>(ruxi::random().whole(0, 255));
    return *encodePng(pixels);
}

void start(Engine& engine, const std::string& settings) {
    enterScenes();
    scenes().enter("still", [] { return Ref<Scene>(new Scene); });
    startProgram({.scene = "still", .settings = settings}, "home", services::startServices());
    systemEvents().emit(SystemEvent::applicationStart);
    engine.advance(1000);
}

// Of the main thread, with the pictures, until the condition holds.
double longestFrame(Engine& engine, const std::function<bool()>& isDone) {
    ShownStage window;
    // Painted once before the clock runs, so that the first picture of the window does not count
    // as the longest frame.
    window.paint();
    double longest = 0;
    for (int ticks = 0; ticks < 1500 && !isDone(); ++ticks) {
        longest = std::max(longest, ownCost([&] {
                               engine.tick();
                               window.paint();
                           }));
        // Transfers run in real time, so the loop has to let some pass. The sleep lies outside
        // ownCost; 1500 ticks of it give a transfer at least 24 seconds.
        std::this_thread::sleep_for(std::chrono::milliseconds(16));
    }
    // Asked again, since the loop also ends when its ticks run out. Without this a transfer that
    // hangs would be reported as a good result.
    if (!isDone()) throw ProgramError("the transfer did not end");
    return longest;
}

void measureGallery(Engine& engine) {
    gotoScene(scene_info::webview());
    const auto hangs = [] { return findShown("drawing 4/video") && !findShown("spinner"); };
    report("longest tick and picture while thumbnails arrive, main thread", longestFrame(engine, hangs), "ms",
           atMost(200));

    const SavedDrawing drawing = SavedDrawing::makeNew("tutorial_draw");
    const std::string layer = picture(1536, 2048);
    writeDocument({.entry = drawing,
                   .files = {{"thumb.png", picture(896, 1000)},
                             {"data.json", encodeJson(toJson(DrawingDocument()))},
                             {"draw.pack", tenMinutes()},
                             {"1.png", layer},
                             {"2.png", layer}},
                   .isSigned = true},
                  [](bool) {});
    engine.tick();
    webview::NetworkManager network;
    bool isUploaded = false;
    network.upload(drawing, [&] { isUploaded = true; }, {});
    report("the same while a ten-minute drawing is uploaded",
           longestFrame(engine, [&] { return isUploaded; }), "ms", atMost(8));
}

void fetchBare(const std::string& url) {
    // Kept from call to call, as libcurl holds open connections in the multi handle: later rounds
    // can reuse them instead of connecting anew.
    static CURLM* const multi = curl_multi_init();
    curl_multi_setopt(multi, CURLMOPT_MAX_HOST_CONNECTIONS, 6L);
    const curl_write_callback append = [](char* bytes, std::size_t, std::size_t count, void* body) {
        static_cast<std::string*>(body)->append(bytes, count);
        return count;
    };
    // Has its full size from the start, for libcurl keeps the address of each body until its
    // transfer is over. If the vector grew, those strings would move.
    std::vector<std::pair<CURL*, std::string>> transfers(fileCount);
    for (auto& [easy, body] : transfers) {
        easy = curl_easy_init();
        curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
        curl_easy_setopt(easy, CURLOPT_NOPROXY, "*");
        curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, append);
        curl_easy_setopt(easy, CURLOPT_WRITEDATA, &body);
        curl_multi_add_handle(multi, easy);
    }
    for (int running = 1; curl_multi_perform(multi, &running) == CURLM_OK && running > 0;)
        curl_multi_poll(multi, nullptr, 0, 1, nullptr);
    for (auto& [easy, body] : transfers) {
        curl_multi_remove_handle(multi, easy);
        curl_easy_cleanup(easy);
    }
}

// Both keep all bodies, and wait a millisecond at most when there is nothing to do.
void measureClient(Engine& engine, const std::string& url) {
    const auto fetch = [&] {
        std::vector<std::string> bodies;
        for (int i = 0; i < fileCount; ++i)
            sendHttp({.url = url}, [&](HttpAnswer answer) { bodies.push_back(std::move(answer.body)); });
        // Ticks until all answers are in, since a request still open at the return would hold a
        // reference to a vector that is gone. The first tick comes before the first look at the
        // count.
        for (engine.tick(); bodies.size() < fileCount; engine.tick())
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    };
    report("20 files at once, main thread / bare libcurl",
           takeTurns(15, ownCost, fetch, [&] { fetchBare(url); }), "ms", atMost(1.3));
}

double stillMinutes(Engine& engine) {
    std::vector<double> rounds;
    for (int round = 0; round < 9; ++round) rounds.push_back(ownCost([&] { engine.advance(10 * 60'000); }));
    return median(rounds);
}

const Bench bench("services", [](const Options& options) {
    const std::filesystem::path folder = options.home;
    double stillWithout = 0;
    {
        // Its block ends before the second engine is made, so the two do not exist at once. Each
        // has a home folder of its own, so no file there passes from one run to the other.
        Engine engine({.headless = true, .home = folder / "without"});
        start(engine, "");
        stillWithout = stillMinutes(engine);
    }
    stand_in::Server server(folder / "server");
    const std::string thumbnail = picture(896, 1000);
    for (int i = 0; i < fileCount; ++i) server.share({{"thumb.png", thumbnail}});
    Engine engine({.headless = true, .home = folder / "with"});
    start(engine, server.writeSettings(R"("store":"steam")"));
    // Waits for the file before the clock starts, so that the work up to it is not counted among
    // the still minutes.
    tickUntil(engine, [] { return fileExists("install_response_c"); });
    report("ten still minutes with a server set / without", {stillMinutes(engine), stillWithout}, "ms",
           atMost(1.15));
    measureGallery(engine);
    // Leaves the gallery, and gives that a second, before the clients are compared: fetch ticks
    // the whole engine, so whatever the scene does would count against it.
    gotoScene({"still"});
    engine.advance(1000);
    measureClient(engine, server.address() + "app/1/thumb.png");
});

}  // namespace

}  // namespace ruxi::services_bench
