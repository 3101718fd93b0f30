#include "lib/motion/weather.h"

#include "engine/time/frames.h"
#include "levels/actions/action_table.h"
#include "lib/system/screen.h"

namespace ruxi::levels {

namespace {

// What is seen in all levels at once, such as rain, is there only once, whichever level has begun it. It goes
// with that one.
template <class Part>
Ref<Part> findInAnyLevel(const LevelContext& level, PartList LevelContext::*list, const std::string& key) {
    Ref<Part> part = (level.*list).template find<Part>(key);
    for (const Ref<LevelContext>& subLevel : level.subLevels())
        if (!part) part = findInAnyLevel<Part>(*subLevel, list, key);
    return part;
}

// --- Rain and snow

struct WeatherPart : LevelPart {
    explicit WeatherPart(Ref<Weather> made) : weather(std::move(made)) {}
    void removeSelf() override { weather->removeSelf(); }
    void setPaused(bool isPaused) override { weather->setFrozen(isPaused); }

    const Ref<Weather> weather;
};

Ref<Weather> newWeather(const HostServices& host, const std::string& name) {
    if (name == "rain") return createIn<Rain>(host.ui.view ? *host.ui.view : stage());
    if (name == "snow") return createIn<Snow>(host.levelLoader ? *host.levelLoader->frontCover : stage());
    throw ProgramError("weather name " + name + " not exist!");
}

void pauseWeather(const LevelContext& level) {
    for (const Ref<WeatherPart>& part : level.weather.all<WeatherPart>()) part->weather->pause();
    for (const Ref<LevelContext>& subLevel : level.subLevels()) pauseWeather(*subLevel);
}

// Its first run ends every other weather.
class SwitchWeather : public Action {
  public:
    using Action::Action;

  private:
    void run(LevelContext& context) override {
        const std::string name = text("name");
        Ref<WeatherPart> part = findInAnyLevel<WeatherPart>(context.root(), &LevelContext::weather, name);
        if (!name.empty() && !part)
            context.weather.add(part = new WeatherPart(newWeather(*context.host, name)), name);
        if (!std::exchange(hasRun_, true) || name.empty()) pauseWeather(context.root());
        if (part) flag("play") ? part->weather->resume() : part->weather->pause();
    }

    bool hasRun_ = false;
};

// --- Dust

struct DustKind {
    const char* key;
    Colour colour;
    bool risesFromWheels;  // measured from the car's lower edge, not its middle
};

// A cloud behind the car, larger and thicker the faster that goes. It rises from the point of the screen
// where the car was when the dust was made.
class Dust : public LevelPart {
  public:
    Dust(Ref<Vehicle> car, Group& grounds, const DustKind& kind)
        : car_(std::move(car)),
          focus_(car_->getFocusObject()),
          emitter_(createIn<Emitter>(grounds, {.rotation = -90, .isLooping = true})),
          emission_(emitter_->attach({.type = puffType(kind.colour)})),
          screenPoint_(focus_->localToContent({}) +
                       Vec2{0, (kind.risesFromWheels ? focus_->contentHeight() / 2 : 0) - lift}) {
        emitter_->name = kind.key;
        emitter_->xScale = emitter_->yScale = 2.5;
    }

    void setStarted(bool isStarted) { setState(isStarted, isPaused_); }
    void setPaused(bool isPaused) override { setState(isStarted_, isPaused); }
    void removeSelf() override {
        everyTick_.reset();
        emitter_->removeSelf();
    }

  private:
    static constexpr double size = 256, lift = 128, fadeInSpeed = 1.2;
    static constexpr double fullSpeed = 2000, sizePerDrive = 0.2, ratePerDrive = 0.15;

    static ParticleType puffType(const Colour& colour) {
        return {.imagePath = {"assets/images/scene/particle/smoke3.png"},
                .colorStart = colour,
                .blendMode = BlendMode::screen,
                .directionVariation = 30,
                .weight = -0.25,
                .rotationVariation = 360,
                .scaleStart = 0.2,
                .scaleInSpeed = 1.2,
                .scaleMax = 2,
                .alphaStart = 0,
                .fadeOutSpeed = -2,
                .fadeOutDelay = 600,
                .lifeTime = 1500,
                .killOutsideScreen = false};
    }

    void setState(bool isStarted, bool isPaused) {
        isStarted_ = isStarted;
        isPaused_ = isPaused;
        everyTick_.reset();
        if (!isStarted || isPaused || emitter_->isRemoved()) return emitter_->stop();
        everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { followCar(); });
        followCar();
        emitter_->start();
    }

    void followCar() {
        if (emitter_->isRemoved() || car_->isRemoved()) return setStarted(false);
        const double drive = std::abs(car_->getSpeed());
        const double strength = std::min(std::abs(car_->getLinearSpeed()) / fullSpeed, 1.0);
        emission_.type.imageWidth = emission_.type.imageHeight = (size + drive * sizePerDrive) * strength;
        emission_.type.fadeInSpeed = fadeInSpeed * strength;
        emission_.rate = car_->isInTheAir() ? 0 : drive * ratePerDrive;

        const Vec2 place = emitter_->parent()->contentToLocal(screenPoint_);
        emitter_->x = place.x;
        emitter_->y = place.y;
        emitter_->rotation = focus_->rotation - 90;
    }

    const Ref<Vehicle> car_;
    const Ref<DisplayObject> focus_;
    const Ref<Emitter> emitter_;
    Emission& emission_;
    const Vec2 screenPoint_;
    bool isStarted_ = false, isPaused_ = false;
    Subscription everyTick_;
};

ActionType dustAction(std::string_view name, DustKind kind) {
    return {name,
            Listed::inVocabulary,
            {numberProperty("enable", 0, 0, 1)},
            runs([kind](LevelContext& ctx, Action& action) {
                if (!ctx.car || !ctx.host->levelLoader) return;
                Ref<Dust> dust = findInAnyLevel<Dust>(ctx.root(), &LevelContext::particles, kind.key);
                if (!dust)
                    ctx.particles.add(dust = new Dust(ctx.car, *ctx.host->levelLoader->grounds, kind),
                                      kind.key);
                dust->setStarted(action.number("enable") == 1);
            })};
}

// --- Clouds and darkness

// Fades a whole layer in and out. The last order wins.
class LayerFade : public LevelPart {
  public:
    enum class Owner { level, host };
    LayerFade(Ref<DisplayObject> layer, double time, Owner owner)
        : layer_(std::move(layer)), time_(time), owner_(owner), isShown_(layer_->isVisible) {}

    void fade(TransitionManager& transMgr, bool isShown) {
        if (std::exchange(isShown_, isShown) == isShown) return;
        transMgr.cancel(layer_);
        layer_->isVisible = true;
        transMgr.add(layer_, {.time = time_,
                              .alpha = isShown ? 1.0 : 0.0,
                              .onComplete = [layer = layer_, isShown] { layer->isVisible = isShown; }});
    }
    void removeSelf() override {
        if (owner_ == Owner::level) layer_->removeSelf();
    }

  private:
    const Ref<DisplayObject> layer_;
    const double time_;
    const Owner owner_;
    bool isShown_;  // or on its way there
};

void fadeClouds(LevelContext& context, Action& action) {
    // All sub-levels share one background.
    LevelContext& ctx = context.root();
    const Ref<DisplayObject> clouds = ctx.host->bgLoader ? ctx.host->bgLoader->layerNamed("cloud1") : nullptr;
    if (!clouds) return;
    const std::string key = "fade of " + clouds->idText();
    if (!ctx.enterFrames.find(key))
        ctx.enterFrames.add(new LayerFade(clouds, 150, LayerFade::Owner::host), key);
    ctx.enterFrames.find<LayerFade>(key)->fade(ctx.transMgr, !action.flag("hide"));
}

Ref<DisplayObject> newDarkness(Group& parent) {
    const Screen area = screen();
    const Vec2 middle = area.bounds().centre();
    const Ref<Image> overlay =
        createIn<Image>(parent, "assets/images/scene/game/black.png", middle.x, middle.y);
    overlay->name = "dark";
    overlay->setSize(area.RW, area.RH);
    overlay->isVisible = false;
    overlay->alpha = 0;
    return overlay;
}

void fadeDarkness(LevelContext& ctx, Action& action) {
    const LevelGroups& ui = ctx.host->ui;
    const Ref<Group> parent = ui.darkGroup ? ui.darkGroup : ui.view;
    if (!parent) return;
    const std::string key = "dark";
    Ref<LayerFade> darkness = findInAnyLevel<LayerFade>(ctx.root(), &LevelContext::enterFrames, key);
    if (!darkness)
        ctx.enterFrames.add(darkness = new LayerFade(newDarkness(*parent), 500, LayerFade::Owner::level),
                            key);
    darkness->fade(ctx.root().transMgr, !action.flag("hide"));
}

}  // namespace

ActionTypes weatherActions() {
    return {
        {"weather",
         Listed::inVocabulary,
         {textProperty("name"), flagProperty("play", false)},
         makes<SwitchWeather>()},
        dustAction("desert_dust", {"dust", {1, 0.78, 0.39}, false}),
        dustAction("snow_dust", {"snow_dust", {1, 1, 1}, true}),
        {"cloud", Listed::inVocabulary, {flagProperty("hide", false)}, runs(fadeClouds)},
        {"dark", Listed::inVocabulary, {flagProperty("hide", false)}, runs(fadeDarkness)},
    };
}

}  // namespace ruxi::levels
