// What decorative particles cost: moving them, and drawing the paint splash.

#include <unistd.h>

#include <filesystem>

#include "app/animations/splats.h"
#include "bare_quads.h"
#include "devtools/experiments/particle_tuning.h"
#include "engine/app/engine.h"
#include "engine/draw/gl_texture.h"
#include "engine/draw/painter.h"
#include "engine/draw/renderer.h"
#include "measure.h"

using namespace ruxi;

namespace {

// With everything that costs: braking, falling, turning with the flight, watching the screen's edge.
void measureMoving(Engine& engine) {
    constexpr int ticks = 300;
    const Ref<Emitter> emitter = create<Emitter>({.x = 768, .y = 1024});
    const ParticleType type{.imagePath = {"assets/images/particle/splat_grey2.png"},
                            .imageWidth = 40,
                            .imageHeight = 40,
                            .velocityStart = 100,
                            .velocityVariation = 200,
                            .velocityChange = -0.5,
                            .directionVariation = 360,
                            .weight = 0.02,
                            .autoOrientation = true,
                            .scaleInSpeed = 0.1,
                            .fadeOutSpeed = -0.1,
                            .lifeTime = 10'000};
    emitter->attach({.type = type, .rate = 2000});
    emitter->startOnce();
    engine.tick();
    const double before = processorTime();
    for (int i = 0; i < ticks; ++i) engine.tick();
    const double used = processorTime() - before;
    if (emitter->particles().size() != 2000) throw ProgramError("particles ended too soon");
    report("moving 2,000 particles, a tick", used / ticks, 0.2, "ms", "at most 1.00");
    emitter->removeSelf();
}

// Births, movement and the vertices of the picture.
void measureEditor(Engine& engine) {
    constexpr int ticks = 300;
    const Ref<devtools::TunedEmitter> smoke = devtools::addSmoke(stage());
    smoke->parameters["maxParticles"] = 1000;
    engine.advance(2000);
    DrawList list;
    const double before = processorTime();
    for (int i = 0; i < ticks; ++i) {
        engine.tick();
        list.clear();
        Painter painter(list, {});
        smoke->paint(painter);
    }
    const double used = processorTime() - before;
    if (smoke->particles().size() < 950) throw ProgramError("too few particles");
    report("particle_editor with 1,000 particles, a tick", used / ticks, 1, "ms", "at most 1.00");
    smoke->removeSelf();
}

void measureSplash(Engine& engine) {
    constexpr int width = 768, height = 1024, rounds = 15;
    Context owner;
    const Ref<animations::OilSplats> splash = create<animations::OilSplats>(owner);
    splash->startPlay();
    engine.advance(6000);

    GlTexture target(width, height);
    DrawList list;
    const auto paintStage = [&] {
        list.clear();
        Painter painter(list, {0.5, 0, 0, 0.5, 0, 0});
        painter.pushClip({0, 0, 1536, 2048});
        stage().paint(painter);
        painter.popClip();
        render(list, {target.framebuffer(), width, height});
        glFinish();
    };
    paintStage();
    const BareQuads bare(list);
    const Pair times = takeTurns(rounds, paintStage, [&] { bare.draw(target.framebuffer()); });
    const std::string name =
        "paint splash of " + std::to_string(splash->emitter().particles().size()) + " blots / bare drawing";
    report(name.c_str(), 1000 / times.measured, 1000 / times.against, "/s", "at least 0.80");

    const auto used = [](const std::function<void()>& work) {
        const double before = processorTime();
        for (int i = 0; i < rounds; ++i) work();
        return (processorTime() - before) / rounds;
    };
    report("the same, processor time of a picture", used(paintStage),
           used([&] { bare.draw(target.framebuffer()); }), "ms");
    splash->removeSelf();
}

}  // namespace

int main() {
    const std::filesystem::path home =
        std::filesystem::temp_directory_path() / ("ruxi-particles-bench-" + std::to_string(getpid()));
    {
        Engine engine({.headless = true, .home = home, .seed = 1});
        measureMoving(engine);
        measureEditor(engine);
        measureSplash(engine);
    }
    std::filesystem::remove_all(home);
}
