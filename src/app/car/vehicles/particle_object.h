#pragma once

#include "engine/particles/emitter.h"

namespace ruxi::car {

// The smoke or bubbles of an exhaust pipe: "stack1" to "stack5" and "stack1-cp". Throws for another name.
Emission exhaustPreset(std::string_view name);

struct Pipe {
    Vec2 offset;      // of the picture's middle from its mouth
    double rotation;  // where the mouth points; 0 is up
    std::string_view preset;
};
// By the sticker's name without ".png". Nothing: it does not smoke.
std::optional<Pipe> findPipe(std::string_view name);

// A pipe's picture, centred on the origin, with an emitter in its mouth.
class ParticleObject : public Group {
  public:
    // Without `drawnIn` the particles move with the pipe.
    ParticleObject(const Pipe& pipe, std::string imagePath, Ref<Group> drawnIn = nullptr);

    void startPlay() { emitter_->start(); }
    void stopPlay() { emitter_->stop(); }  // particles in flight live on
    void clearSelf() { emitter_->removeSelf(); }
    // At speed the plume is denser and bends back.
    void follow(double driveSpeed, double maxSpeed);

    const Emitter& emitter() const { return *emitter_; }
    Emission& emission() { return *emission_; }

  protected:
    void build() override;

  private:
    Pipe pipe_;
    std::string imagePath_;
    Ref<Group> drawnIn_;
    Ref<Emitter> emitter_;
    Emission* emission_ = nullptr;
};

}  // namespace ruxi::car
