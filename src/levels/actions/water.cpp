// Water that is only seen: waves, fountains and flowing tracks.

#include "engine/particles/emitter.h"
#include "engine/time/frames.h"
#include "levels/actions/action_table.h"
#include "levels/actions/runs_once.h"
#include "levels/exports/godot_bezier_track.h"
#include "levels/water/waves.h"
#include "lib/system/screen.h"

namespace ruxi::levels {

namespace {

// Keeps waves flowing. They stay when it goes.
class WaterHolder : public LevelPart {
  public:
    explicit WaterHolder(const Ref<Waves>& waves)
        : everyTick_(enterFrame().subscribe([waves](const FrameEvent&) { waves->flow(); })) {}
    void removeSelf() override { everyTick_.reset(); }

  private:
    Subscription everyTick_;
};

void addWater(LevelContext& context, Action& action) {
    DisplayObject& target = *action.target;
    Group* parent = target.parent();
    if (!parent || context.allWater.find(target.idText())) return;
    const Ref<Waves> waves =
        createIn<Waves>(*parent, {.place = {target.x, target.y},
                                  .scale = {target.xScale, target.yScale},
                                  .count = 3 + std::max(static_cast<int>(action.number("amount")), -1),
                                  .direction = static_cast<int>(action.number("dir"))});
    parent->insert(parent->indexOf(&target), waves);
    target.isVisible = false;
    context.allWater.add(new WaterHolder(waves), target.idText());
}

// Sprays from the top of an object, while it plays and the object is on the screen.
class Fountain : public LevelPart {
  public:
    explicit Fountain(const Ref<DisplayObject>& target)
        : target_(target), group_(createIn<Group>(*target->parent(), target->x, target->y)) {
        emitter_ = createIn<Emitter>(*group_, {.y = -target->height() / 2, .isLooping = true});
        emitter_->scale(0.9, 0.9);
        emitter_->attach({.type = spray(), .rate = 10, .duration = 99999});
    }

    void setPlaying(bool isPlaying) {
        everyTick_.reset();
        if (!isPlaying) return emitter_->stop();
        everyTick_ = enterFrame().subscribe([this](const FrameEvent&) {
            const bool isSeen = !target_->isRemoved() && target_->contentBounds().meets(screen().bounds());
            isSeen ? emitter_->start() : emitter_->stop();
        });
    }

    void removeSelf() override {
        everyTick_.reset();
        group_->removeSelf();
    }

  private:
    static ParticleType spray() {
        return {.imagePath = {Picture("assets/images/scene/particle/water_ps1.png")},
                .imageWidth = 128,
                .imageHeight = 128,
                .yReference = 0,
                .velocityStart = 250,
                .velocityVariation = 5,
                .weight = 0.3,
                .rotationVariation = 25,
                .scaleStart = 0.1,
                .scaleVariation = 0.15,
                .scaleInSpeed = 0.39,
                .alphaStart = 0,
                .alphaVariation = 0.25,
                .alphaMax = 0.6,
                .fadeInSpeed = 3,
                .fadeOutSpeed = -1,
                .fadeOutDelay = 1200,
                .lifeTime = 6000,
                .killOutsideScreen = false};
    }

    Ref<DisplayObject> target_;
    Ref<Group> group_;
    Ref<Emitter> emitter_;
    Subscription everyTick_;
};

void switchFountain(LevelContext& context, Action& action) {
    if (!action.target->parent()) return;
    const std::string key = action.target->idText() + " fountain";
    if (!context.particles.find(key)) context.particles.add(new Fountain(action.target), key);
    context.particles.find<Fountain>(key)->setPlaying(action.flag("play"));
}

void letTrackFlow(LevelContext&, Action& action) {
    const Ref<GodotBezierTrack> track = action.target.as<GodotBezierTrack>();
    if (!track || !track->track) return;
    for (const Ref<DisplayObject>& child : track->track->children()) {
        const Ref<TrackMesh> piece = child.as<TrackMesh>();
        if (!piece) continue;
        Effect& effect = piece->fill.effect = "water";
        effect.set("amplitude", action.number("amplitude") * 10);
        effect.set("direction", -action.number("speed"));
        effect.set("cycle_time", action.number("cycle") * track->godotData.trackHeight / 512);
    }
}

}  // namespace

ActionTypes waterActions() {
    return {
        {"water",
         Listed::inVocabulary,
         {numberProperty("amount", 0, -10000, 10000), numberProperty("gravity", 0.5, -10000, 10000),
          numberProperty("dir", 1, -1, 1)},
         runsOnce(addWater)},
        {"fountain", Listed::inVocabulary, {flagProperty("play", false)}, runs(switchFountain)},
        {"shader_water",
         Listed::outside,
         {numberProperty("amplitude", 1, -1, 1), numberProperty("speed", -1, -1000, 1000),
          numberProperty("cycle", 1, -1000, 1000)},
         runs(letTrackFlow)},
    };
}

}  // namespace ruxi::levels
