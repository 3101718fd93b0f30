// Water that pushes and carries: pools, blocks and streams of drops.

#include "engine/base/error.h"
#include "engine/base/random.h"
#include "engine/display/image.h"
#include "engine/time/frames.h"
#include "levels/actions/action_table.h"
#include "levels/runtime/helper.h"
#include "levels/water/pool_view.h"
#include "lib/system/screen.h"

namespace ruxi::levels {

namespace {

using physics::Liquid;

constexpr const char* dropPicture = "assets/images/particles/particle.png";
constexpr Vec2 streamVelocity{10, 124};  // to either side

// A liquid that orders share under a key. It goes with its context, which outlives all of them.
struct SharedLiquid : LevelPart {
    explicit SharedLiquid(Ref<Liquid> liquid) : liquid(std::move(liquid)) {}
    void removeSelf() override { liquid->removeSelf(); }

    const Ref<Liquid> liquid;
};

// Fills its target's rectangle with liquid, or drips from its middle. A pool has a liquid of its own, shown
// as a whole above the ground; other drops are drawn one by one, behind the target.
class Pour : public Action {
  public:
    enum class Kind { pool, drops };
    Pour(ActionSetup setup, Kind kind) : Action(std::move(setup)), kind_(kind) {}

    void setPaused(bool isPaused) override { isPaused_ = isPaused; }
    void removeSelf() override {
        // The tick ends first, so nothing pours while the rest is taken apart. owned_ is emptied
        // before the call, so a second removal finds nothing to do. A liquid shared under a key is
        // not owned and stays for the other orders.
        everyTick_.reset();
        if (owned_) std::exchange(owned_, {})->removeSelf();
        liquid_ = nullptr;
    }

  private:
    void run(LevelContext& context) override {
        // One action pours once, however often it is run. While the target has no parent, the flag
        // is not yet set, so a later run can still do it.
        if (!target->parent() || std::exchange(hasRun_, true)) return;
        style_.colour = Colour::fromHex(text("color"));
        // The action may start in a context that is already paused, where no call of setPaused()
        // has told it so.
        isPaused_ = context.paused;
        kind_ == Kind::pool ? makePool(context) : makeDrops(context);
        context.physicsParticles.add(this);
    }

    void makePool(LevelContext& context) {
        const Ref<LoaderManager>& road = context.host->levelLoader;
        liquid_ = create<Liquid>(optionsWith(dropPicture));
        // On a road the water lies with the road's grounds, otherwise beside its target.
        const Ref<PoolView> view = createIn<PoolView>(road ? *road->grounds : *target->parent(), liquid_);
        view->name = uniqueNameOf(target) + "_pool";
        // The transparency moves from the drops to the view as a whole. With an alpha of 0.5 the
        // view gets 0.5 and the drops 1, so places where drops overlap do not look denser than the
        // rest.
        view->alpha = std::exchange(style_.colour.a, 1);
        owned_ = view;
        fillTarget();
        everyTick_ = lateFrame().subscribe([view](const FrameEvent&) { view->update(); });
    }

    void makeDrops(LevelContext& context) {
        liquid_ = liquidUnder(text("key"), context.physicsParticleSystems);
        Group& parent = *target->parent();
        // The first insert takes the liquid to the top of the parent, the second puts it at the
        // target's index. A shared liquid may already be in this parent below the target, and
        // taking it out only then would shift the index just read.
        parent.insert(liquid_);
        parent.insert(parent.indexOf(target.get()), liquid_);
        style_.lifetime = number("lifetime");
        // "group" fills the rectangle once, "single" starts a stream. Another word leaves the
        // liquid in place without adding a drop.
        if (text("type") == "group") fillTarget();
        if (text("type") != "single") return;
        // The side is drawn once for the whole stream, so all its drops start with the same
        // velocity.
        const Vec2 velocity{random().share() > 0.5 ? -streamVelocity.x : streamVelocity.x, streamVelocity.y};
        everyTick_ = enterFrame().subscribe([this, velocity](const FrameEvent&) { drip(velocity); });
    }

    void fillTarget() {
        // Whether drops were made is told by comparing their number before and after. The log line
        // helps to find a target that stays dry.
        const std::size_t before = liquid_->drops().size();
        liquid_->fill(rectangle(), style_);
        if (liquid_->drops().size() == before)
            logLine(std::string(actionName) + " makes no drop in " + uniqueNameOf(target) +
                    ": a solid body fills it, or there are too many drops already");
    }

    Ref<Liquid> liquidUnder(const std::string& key, PartList& shared) {
        // The first order under a key sets picture, radius and strengths; later ones add their
        // drops to that liquid and their own settings for it are not read. If it has been removed,
        // a new one is made.
        if (const Ref<SharedLiquid> known = shared.find<SharedLiquid>(key);
            known && !known->liquid->isRemoved())
            return known->liquid;
        if (!recordedSize(text("filename"))) throw missingError("picture", text("filename"), target);
        physics::LiquidOptions options = optionsWith(text("filename"));
        options.viscousStrength = number("viscousStrength");
        options.powderStrength = number("powderStrength");
        options.dampingStrength = number("dampingStrength");
        options.pressureStrength = number("pressureStrength");
        const Ref<Liquid> liquid = create<Liquid>(options);
        // Without a key the liquid belongs to this action and goes with it. With one, it is listed
        // for others to find.
        if (key.empty())
            owned_ = liquid;
        else
            shared.add(new SharedLiquid(liquid), key);
        return liquid;
    }

    physics::LiquidOptions optionsWith(const std::string& picture) const {
        return {.picture = Picture(picture),
                .radius = number("radius"),
                .imageRadius = number("imageRadius"),
                .gravityScale = number("gravityScale"),
                .density = number("density")};
    }

    Bounds rectangle() const {
        // The target's position is its centre, and a mirrored scale is negative, hence abs().
        // Width 100 at scale -2 around x = 300 gives 200 to 400. Rotation is not taken into
        // account.
        const double halfWidth = std::abs(target->width() * target->xScale) / 2,
                     halfHeight = std::abs(target->height() * target->yScale) / 2;
        return {target->x - halfWidth, target->y - halfHeight, target->x + halfWidth, target->y + halfHeight};
    }

    void drip(Vec2 velocity) {
        const Screen area = screen();
        // The stream runs only while its target is on the screen or within this margin around it.
        // Frames spent paused or farther away are not counted either, so they do not build up
        // drops.
        const Bounds near{area.L - area.RW, area.T - area.RH, area.R + area.RW, area.B + area.RH};
        if (isPaused_ || target->isRemoved() || !target->contentBounds().meets(near)) return;
        // With a `dFrame` of 3 the count goes 1, 2, 3 and the third frame gives a drop; with 1
        // every frame does.
        if (++ticks_ < number("dFrame")) return;
        ticks_ = 0;
        liquid_->drop({target->x, target->y}, velocity, style_);
    }

    const Kind kind_;
    Ref<Liquid> liquid_;
    Ref<DisplayObject> owned_;  // what goes with this action
    physics::DropStyle style_;
    Subscription everyTick_;
    int ticks_ = 0;
    bool hasRun_ = false, isPaused_ = false;
};

// Of these `vx`, `vy` and `flags` have no effect, and for a pool neither have `filename`, `lifetime` and
// `dFrame`.
Schema schemaWith(Schema own) {
    own.insert(own.end(),
               {textProperty("filename", dropPicture), textProperty("color", "#2d7cc8ff", 0, 20),
                numberProperty("density", 1, 0, 10000), numberProperty("lifetime", 36000, 0, 100000),
                numberProperty("vx", 0, -100000, 100000), numberProperty("vy", 0, -100000, 100000),
                numberProperty("dFrame", 1, 1, 10000), textProperty("flags", "{tensile}")});
    return own;
}

}  // namespace

// Each entry adds its own properties to the common ones, and the kind given to makes() decides
// which of them are read. `particle` has the key "all" by default, so orders without a key pour
// into one liquid.
ActionTypes liquidActions() {
    return {
        {"waterpool", Listed::inVocabulary,
         schemaWith({numberProperty("radius", 8, 0, 10000), numberProperty("imageRadius", 12, 0, 10000),
                     numberProperty("gravityScale", 0.289, 0, 10000)}),
         makes<Pour>(Pour::Kind::pool)},
        {"particle", Listed::outside,
         schemaWith(
             {numberProperty("radius", 5, 0, 10000), numberProperty("imageRadius", 11, 0, 10000),
              numberProperty("gravityScale", 1, 0, 10000), numberProperty("viscousStrength", 0.25, 0, 1000),
              numberProperty("powderStrength", 0.5, 0, 1000), numberProperty("dampingStrength", 1, 0, 1000),
              numberProperty("pressureStrength", 0.05, 0, 1000), textProperty("type", "group"),
              textProperty("key", "all")}),
         makes<Pour>(Pour::Kind::drops)},
    };
}

}  // namespace ruxi::levels
