// What pinching a large photo costs.

#include "bare_quads.h"
#include "engine/app/engine.h"
#include "engine/display/image.h"
#include "engine/display/touches.h"
#include "engine/time/clock.h"
#include "lib/start/set_up.h"
#include "measure.h"
#include "shown_stage.h"
#include "spare/capture/cover.h"

namespace ruxi::pinch_bench {

namespace {

const Bench bench("pinch", [](const Options& options) {
    constexpr int width = 3000, height = 4000, ticks = 600;
    constexpr Vec2 size{1536, 2048};
    Engine engine(options);
    setUpApp(options);
    const Ref<Texture> photo = textureFromPixels(width, height, std::string(4 * width * height, '\xff'));
    const Ref<Image> image = create<Image>(Picture(photo), size.x, size.y, size.x / 2, size.y / 2);
    BareQuads bare;
    image->removeSelf();

    create<spare::Cover>("circle", photo, size)->enablePinchZoom();
    ShownStage window;
    window.paint();
    // The fingers go down at 768 - 300 and 768 + 300, which is where the loop puts them at tick 0,
    // since sin(0) is 0. So the first move makes no jump in size.
    touches().press(1, {468, 1024}, engineTime());
    touches().press(2, {1068, 1024}, engineTime());
    std::vector<double> own, all, bareTimes;
    for (int tick = 0; tick < ticks; ++tick) {
        // Swings between 180 and 420, once in about 126 ticks, so the 600 ticks hold nearly five
        // pinches in and out.
        const double reach = 300 + 120 * std::sin(tick / 20.0);
        // Both clocks run around the same work: the inner one takes the main thread, the outer one
        // all threads. The inner push_back thus falls within the outer time.
        all.push_back(cost([&] {
            own.push_back(ownCost([&] {
                touches().move(1, {768 - reach, 1024}, engineTime());
                touches().move(2, {768 + reach, 1024}, engineTime());
                engine.tick();
                window.paint();
            }));
        }));
        bareTimes.push_back(cost([&] { bare.draw(); }));
    }
    report("tick and picture of pinching 12 million pixels, main thread", median(own), "ms", atMost(2));
    report("the same, all threads / drawing the photo bare", {median(all), median(bareTimes)}, "ms",
           atMost(5));
});

}  // namespace

}  // namespace ruxi::pinch_bench
