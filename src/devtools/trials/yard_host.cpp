#include "devtools/trials/yard_host.h"

#include "app/car/painting/draw_layer.h"
#include "devtools/trials/trial_button.h"
#include "devtools/trials/yard_services.h"
#include "engine/dialogs/house_look.h"
#include "engine/physics/world.h"
#include "engine/time/frames.h"
#include "levels/actions/carving.h"
#include "levels/documents/sheet_cache.h"
#include "levels/exports/godot_loader.h"
#include "levels/runtime/custom_class_parser.h"
#include "levels/runtime/order_string.h"
#include "lib/graphics/display.h"
#include "lib/media/sound_list.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"
#include "spare/free_morphing/level_cutting.h"

namespace ruxi::devtools {

using levels::Cart, levels::CartOptions, levels::Cutter, levels::Game, levels::GodotLoader,
    levels::HostServices, levels::LevelContext, levels::LevelGroups, levels::LevelObject,
    levels::LoaderManager, levels::carveTerrain, levels::clearTextures, levels::levelObject,
    levels::placePieces, levels::splitOrders;

namespace {

constexpr double jumpForce = -220;
constexpr Vec2 focusShift{-310, 250};
constexpr int ticksBetweenStations = 10;

std::string ordersOf(const Ref<DisplayObject>& object) {
    std::string lines;
    if (const LevelObject* fields = levelObject(object))
        for (const auto& [key, orders] : fields->lhUserCustomInfo)
            for (std::string label = key + ": "; const std::string_view order : splitOrders(orders))
                lines.append("\n").append(std::exchange(label, "      ")).append(order);
    return lines;
}

bool hasOrders(const Ref<DisplayObject>& object) {
    const LevelObject* fields = levelObject(object);
    return fields &&
           std::ranges::any_of(fields->lhUserCustomInfo, [](auto& key) { return !key.second.empty(); });
}

}  // namespace

class YardHost::TrialCart : public Cart {
  public:
    TrialCart(YardHost& host, CartOptions options) : Cart(std::move(options)), host_(host) {}

    void healing(double amount) override { note("healing", amount); }
    void setLifeBarVisible(bool isVisible) override { note("setLifeBarVisible", isVisible); }
    void setGunReadyIndicatorVisible(bool isVisible) override {
        note("setGunReadyIndicatorVisible", isVisible);
    }
    void setScale(double factor) override { note("setScale", factor); }
    void setConfig(const Values&) override { host_.note("setConfig"); }

  private:
    void note(const std::string& call, const Value& argument) { host_.note(call + " " + argument.toText()); }

    YardHost& host_;
};

class YardHost::TrialGame : public Game {
  public:
    explicit TrialGame(YardHost& host) : host_(host) {}

    SignalHub& signals() override { return host_.ctx_->signals; }
    void setCarControllable(bool isControllable) override { host_.setControllable(isControllable); }

    void finish() override { host_.note("finish"); }
    void gameFailed() override { host_.note("gameFailed"); }
    void countCoin() override { host_.note("countCoin"); }
    void setConsoleConfig(const Values&) override { host_.note("setConsoleConfig"); }
    void beforeGetin(LevelContext&) override { host_.note("beforeGetin"); }
    void afterGetin(LevelContext&) override { host_.note("afterGetin"); }
    void beforeGetout(LevelContext&) override { host_.note("beforeGetout"); }
    void afterGetout(LevelContext&) override { host_.note("afterGetout"); }

  private:
    YardHost& host_;
};

void YardHost::build() {
    physics::start();
    makeContext();
    addControls();
    addSpade();
    // The level must end before its objects go, and a group removes its top child first.
    createIn<Group>(*this)->addRemovalHook([this] {
        ctx_->onExit();
        ctx_->removeSelf();
    });
    try {
        loadRoad();
        makeCart();
        ctx_->parser().registerWithCar(ctx_->host->levelLoader->allSprites());
    } catch (const ProgramError&) {
        removeSelf();
        throw;
    }
    makeCamera();
    ctx_->onCreate();
    ctx_->onStart();
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { tick(); });
}

void YardHost::makeContext() {
    ctx_ = new LevelContext;
    ctx_->game = new TrialGame(*this);
    HostServices& host = *ctx_->host;
    host.hasPhysics = true;
    host.admitsAllActions = options_.admitsAllActions;
    host.sndMgr = new YardSounds;
    host.newPaintingLayer = car::newDrawLayer;
    host.newCuttingScene = spare::newCuttingScene;

    LevelGroups& ui = host.ui;
    ui.view = createIn<Group>(*this);
    for (Ref<Group>* group :
         {&ui.bkgGroup, &ui.playGroup, &ui.darkGroup, &controls_, &ui.miniGameGroup, &ui.drawLayerGroup})
        *group = createIn<Group>(*ui.view);
    host.bgLoader = new YardSky(*ui.bkgGroup);
    host.levelLoader = new LoaderManager(*ui.playGroup);
}

void YardHost::loadRoad() {
    LoaderManager& road = *ctx_->host->levelLoader;
    const std::string& first = options_.levelNames.front();
    if (!first.ends_with(".json")) {
        placePieces(road, options_.levelNames, {.imagesSubfolder = "assets/levels/road/sprites"});
        return;
    }
    const Ref<GodotLoader> piece = new GodotLoader("assets/levels/" + first);
    piece->addPhysics(0, 0);
    piece->startAllPaths();
    road.insertLoader(piece, {});
}

void YardHost::makeCart() {
    const LoaderManager& road = *ctx_->host->levelLoader;
    if (!road.carPosMark) throw ProgramError("no start in " + options_.levelNames.front());
    cart_ = createIn<TrialCart>(*road.grounds, *this, CartOptions{.sounds = ctx_->host->sndMgr});
    cart_->name = "cart";
    cart_->setPosition({road.carPosMark->x, road.carPosMark->y});
    ctx_->car = cart_;
}

void YardHost::makeCamera() {
    HostServices& host = *ctx_->host;
    const LoaderManager& road = *host.levelLoader;
    host.camera = new Camera(host.ui.playGroup, CameraStyle::driving());
    host.bgLoader->addToCamera(*host.camera);
    host.camera->addLayer("behind", road.behind);
    host.camera->addLayer("grounds", road.grounds);
    host.camera->addLayer("front", road.front);
    host.camera->addLayer("frontCover", road.frontCover);
    host.camera->setPosition(screen().bounds().centre() + focusShift);
    host.camera->setFocusNow(cart_->getFocusObject());
    host.camera->track();
}

void YardHost::addControls() {
    const Screen area = screen();
    addPedal("left", area.L + 172, -1);
    addPedal("right", area.L + 470, 1);
    const Ref<Group> button = addTrialButton(*controls_, "jump", {area.R - 172, area.B - 100}, {});
    component::get<component::Button>(*button)->onPress.add([this](TouchEvent&) { jump(); });

    const auto addLabel = [&](const Colour& colour) {
        const Ref<Text> label = createIn<Text>(
            *this, {"", area.L + 40, area.T + 180, 34, Font::system, colour, area.RW - 80, TextAlign::left});
        label->anchorX = label->anchorY = 0;
        return label;
    };
    orders_ = addLabel(house::ink);
    lastCall_ = addLabel(house::tomato);
    pauseCover_ = addFullScreenColorBackground(*this, house::shadow);
    pauseCover_->addTouchListener([](TouchEvent&) { return true; });
    pauseCover_->isVisible = false;
}

// Behind all else: a tap that nothing takes carves the terrain under it.
void YardHost::addSpade() {
    constexpr double holeRadius = 130;
    const Ref<Rect> area = addFullScreenColorBackground(*ctx_->host->ui.bkgGroup, {});
    area->isVisible = false;
    area->isHitTestable = true;
    area->addTouchListener([this](TouchEvent& event) {
        return event.phase == TouchPhase::began &&
               carveTerrain(*ctx_, Cutter::round({event.x, event.y}, holeRadius));
    });
}

void YardHost::addPedal(const std::string& name, double x, int direction) {
    const Ref<Group> pedal = addTrialButton(*controls_, name, {x, screen().B - 100}, {});
    const Ref<component::Button> button = component::get<component::Button>(*pedal);
    button->onPress.add([this, direction](TouchEvent&) {
        if (!isControllable_) return;
        cart_->setDriveDir(direction);
        cart_->setPower(true);
        ctx_->signals.emit(Game::SIG_CAR_CONTROL);
    });
    for (Signal<TouchEvent&>* lifted : {&button->onRelease, &button->onEnsure, &button->onCancel})
        lifted->add([this](TouchEvent&) {
            if (isControllable_ && cart_) cart_->setPower(false);
        });
}

void YardHost::jump() {
    if (!isControllable_ || cart_->isInTheAir()) return;
    ctx_->host->sndMgr->play("jump");
    cart_->bounce(jumpForce);
}

void YardHost::setControllable(bool isControllable) {
    if (std::exchange(isControllable_, isControllable) != isControllable) cart_->setPower(false);
    controls_->isVisible = isControllable;
    if (!isControllable) ctx_->host->sndMgr->carMoveStop();
}

void YardHost::togglePause() {
    const bool isPausing = !ctx_->paused;
    Camera& camera = *ctx_->host->camera;
    pauseCover_->isVisible = isPausing;
    if (isPausing) {
        ctx_->onPause();
        physics::pause();
        SoundLoader.pauseDynamicSounds(YardSounds::group);
        camera.pause();
    } else {
        ctx_->onResume();
        physics::resume();
        SoundLoader.resumeDynamicSounds(YardSounds::group);
        camera.resume();
    }
}

void YardHost::tick() {
    if (ctx_->paused) return;
    cart_->drive();
    if (ticks_++ % ticksBetweenStations == 0) showNearestStation();
}

void YardHost::showNearestStation() {
    const double cartX = cart_->getBody()->localToContent({}).x;
    const auto distanceOf = [cartX](const Ref<DisplayObject>& object) {
        return std::abs(object->localToContent({}).x - cartX);
    };
    Ref<DisplayObject> nearest;
    for (const Ref<DisplayObject>& object : ctx_->host->levelLoader->allSprites())
        if (hasOrders(object) && (!nearest || distanceOf(object) < distanceOf(nearest))) nearest = object;
    if (std::exchange(station_, nearest) == nearest) return;
    orders_->setText(nearest ? nearest->name + ordersOf(nearest) : "");
    lastCall_->y = orders_->y + orders_->height() + 16;
}

void YardHost::note(const std::string& call) {
    unansweredCalls_.push_back(call);
    lastCall_->setText(call);
}

void YardHost::onRemove() {
    everyTick_.reset();
    HostServices& host = *ctx_->host;
    host.levelLoader->removeSelf();
    if (host.camera) host.camera->removeSelf();
    host.sndMgr.as<YardSounds>()->unload();
    clearTextures();
    physics::stop();
}

}  // namespace ruxi::devtools
