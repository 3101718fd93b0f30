/*
 * Puts self-driving cars and trains into a level and lets later orders steer them. The first order
 * for a target builds a cart and files its record under the target's id; later ones find that
 * record, so they share one vehicle. The record drives the cart in every tick it listens to and
 * stops it once its tail is past the goal. A further action stops the game of another context, or
 * sends it a signal.
 */
#include "engine/time/frames.h"
#include "levels/actions/action_table.h"
#include "levels/runtime/helper.h"
#include "levels/runtime/prefabs.h"

namespace ruxi::levels {

namespace {

// In the group of the player's car, so that the two pass through each other.
constexpr physics::Filter npcFilter{.category = 0x8000, .mask = 0x803F, .group = -1};

// A vehicle that drives to the right by itself, until its tail has passed the goal.
class NpcRecord : public VehicleRecord {
  public:
    NpcRecord(Ref<Cart> vehicle, PrefabKind kind) : cart(std::move(vehicle)), kind_(kind) {
        // A car is driven in ticks from its creation, a train from its first start().
        if (kind == PrefabKind::car) listen();
    }

    const Ref<Cart> cart;
    Ref<DisplayObject> goal;

    Ref<Vehicle> getCar() const override { return cart; }

    // A car that is started already stays as it is, also a paused one.
    void start() {
        // The exchange comes first so that the flag is set in either case. A train goes on and is
        // set up again at every start.
        if (std::exchange(isStarted_, true) && kind_ == PrefabKind::car) return;
        listen();
        resume();
    }
    // Clears the flag, so that a later start() takes effect for a car too.
    void stop() {
        isStarted_ = false;
        everyTick_.reset();
        pause();
    }
    void resume() {
        cart->setPower(true);
        cart->setDriveDir(1);
        cart->changeHeadPhysicType(physics::BodyType::dynamic);
    }
    // Keeps the tick and the started flag, so a paused car is moved on by resume(), not by
    // start().
    void pause() {
        cart->setPower(false);
        cart->stopImmediately();
        cart->changeHeadPhysicType(physics::BodyType::fixed);
    }
    void hide() {
        pause();
        everyTick_.reset();
        cart->isVisible = false;
    }

    // Kept apart from pause(), so the end of a game pause does not set a stopped vehicle going.
    void setPaused(bool isPaused) override { isGamePaused_ = isPaused; }
    void removeSelf() override {
        everyTick_.reset();
        goal = nullptr;
        cart->removeSelf();
    }

  private:
    void listen() {
        // The assignment replaces the earlier subscription, so a second start does not drive the
        // cart twice in a tick.
        everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { step(); });
    }
    void step() {
        if (isGamePaused_ || cart->isRemoved()) return;
        try {
            cart->drive();
        } catch (...) {
            stop();  // or an unknown engine sound would be reported in every tick
            throw;
        }
        if (!goal || goal->isRemoved()) return;
        // Compares the tail's left edge with the goal's right edge: with the goal ending at 500, a
        // tail at 500 drives on and one at 501 stops.
        if (cart->getTail()->contentBounds().xMin <= goal->contentBounds().xMax) return;
        stop();
        // Without this a later start() would stop again at the goal already passed.
        goal = nullptr;
    }

    PrefabKind kind_;
    bool isStarted_ = false, isGamePaused_ = false;
    Subscription everyTick_;
};

class NpcAction : public Action {
  public:
    NpcAction(ActionSetup setup, PrefabKind kind) : Action(std::move(setup)), kind_(kind) {}

    void onControlUpdate(const ControlUpdate& update) override {
        const std::optional<double> speedScale = update.speedScale;
        // An update can arrive before run() has found or built the record. Trains ignore it.
        if (!record_ || !speedScale || !isCar()) return;
        record_->cart->setSpeedScale(*speedScale);
        *speedScale == 0 ? record_->pause() : record_->resume();
    }

  protected:
    void run(LevelContext& context) override {
        if (!context.host->hasPhysics || !target->parent()) return;
        // The prefab, scale and sound matter only when the cart is built; a later order for the
        // same target changes its goal and status.
        record_ = context.npcs.find<NpcRecord>(target->idText());
        if (!record_) {
            record_ = new NpcRecord(buildCart(context), kind_);
            context.npcs.add(record_, target->idText());
        }
        // A name that finds nothing clears the goal, and the vehicle then drives without an end.
        if (has("goal")) record_->goal = find(text("goal"));
        applyStatus(text("status"));
    }

  private:
    bool isCar() const { return kind_ == PrefabKind::car; }

    CartOptions cartOptions(const LevelContext& context) const {
        CartOptions options = loadPrefab(kind_, number("id"));
        options.sounds = context.host->sndMgr;
        if (!text("sound").empty()) options.engineSound = text("sound");
        // A train keeps the scale and the filter of its prefab.
        if (!isCar()) return options;
        const double scale = options.scale.y * number("scale");
        // The height stays positive while the sign mirrors the car. With a prefab scale of 0.5 and
        // a "scale" of -2 the result is -1 by 1, and flipX turns it back to 1 by 1.
        options.scale = {flag("flipX") ? -scale : scale, std::abs(scale)};
        options.filter = npcFilter;
        return options;
    }

    Ref<Cart> buildCart(const LevelContext& context) const {
        Group& parent = *target->parent();
        const Ref<Cart> cart = createIn<Cart>(parent, cartOptions(context));
        const Vec2 size{target->width() * target->xScale, target->height() * target->yScale};
        // A car's target is measured from its centre, a train's from its lower right corner. A
        // target of 200 by 100 at (500, 300) gives (400, 350) for a car and (300, 300) for a
        // train; a body of 120 by 60 then puts the car at (460, 320).
        const Vec2 lowerLeft =
            Vec2{target->x, target->y} + (isCar() ? Vec2{-size.x / 2, size.y / 2} : Vec2{-size.x, 0});
        cart->setPosition(lowerLeft + Vec2{cart->bodyW() / 2, -cart->bodyH() / 2});
        // The cart takes the target's index, and so its depth in the group.
        parent.insert(parent.indexOf(target.get()), cart);
        cart->setSpeedScale(number("speedScale"));
        return cart;
    }

    // The default "add" matches nothing here, so the vehicle is just built. Trains know start and
    // stop alone.
    void applyStatus(const std::string& status) const {
        if (status == "start") record_->start();
        if (status == "stop") record_->stop();
        if (!isCar()) return;
        if (status == "static" || status == "pause") record_->pause();
        if (status == "hide") record_->hide();
        if (status != "control") return;
        record_->start();
        // A speed of 0 is a real speed; the default of -1 means that none was given, and
        // speedScale is used.
        if (number("speed") >= 0)
            record_->cart->speedUp(number("speed"));
        else
            record_->cart->setSpeedScale(number("speedScale"));
    }

    PrefabKind kind_;
    Ref<NpcRecord> record_;
};

void stopNpcCar(LevelContext& ctx, Action& action) {
    const Ref<LevelContext> subLevel = findContext(ctx, action.text("id"), action.piece());
    // An unknown id, or a context without mini games, makes the order do nothing.
    if (!subLevel || subLevel->miniGames.isEmpty()) return;
    const Ref<Game> game = subLevel->game;
    if (action.text("trigger") == "car")
        game->stop();
    else
        game->signals().emit("REGISTER_STOP_NPC", {{"target", action.target}});
}

}  // namespace

ActionTypes vehicleActions() {
    // These three are shared by cars and trains, so a change of a default or length here affects
    // both.
    const Property status = textProperty("status", "add", 0, 100), sound = textProperty("sound", "", 0, 100),
                   goal = textProperty("goal", {}, 0, 100);
    return {
        {"npc_car",
         Listed::outside,
         {status, numberProperty("id", 1, 0, 10000), numberProperty("scale", 1, -10, 10), sound,
          numberProperty("speedScale", 1, 0, 10), numberProperty("speed", -1, -1, 100000),
          flagProperty("flipX", false), goal},
         makes<NpcAction>(PrefabKind::car)},
        {"npc_train",
         Listed::outside,
         {status, numberProperty("id", 1, 0, 100), sound, numberProperty("speedScale", 1, 0, 3), goal},
         makes<NpcAction>(PrefabKind::train)},
        {"stop_npc_car",
         Listed::inVocabulary,
         {textProperty("id", {}, 0, 100).required(), textProperty("trigger", "car", 0, 100)},
         runs(stopNpcCar)},
    };
}

}  // namespace ruxi::levels
