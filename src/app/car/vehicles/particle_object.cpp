#include "app/car/vehicles/particle_object.h"

#include <map>

#include "engine/display/image.h"

namespace ruxi::car {

namespace {

constexpr double fullBend = 45, idleSpeed = 50, idleRate = 8, drivingRate = 20;
constexpr double unlimited = std::numeric_limits<double>::max();

struct Preset {
    std::vector<const char*> pictures;
    double size, speed, speedChange, spread, spin, life;
    double scale, scaleSpeed, scaleMax;
    double alpha, alphaMax, fadeIn, fadeOut, fadeOutDelay;
    double weight;
    bool endsOffScreen;
    double rate;
};

// clang-format off
const std::map<std::string_view, Preset> presets{
    //                           size  speed change spread spin life   scale           alpha     fade           weight
    {"stack1",    {{"yan-1"},    192,  900,  -3,    0,     0,   1500,  0.2, 1.2, 1.3,  0.5, 1,   2, -2,   160,  -1,   true,  10}},
    {"stack2",    {{"yan-2"},    192,  1050, -3,    30,    0,   1500,  0.2, 1.2, 1,    0.5, 1,   2, -2,   200,  -1,   true,  10}},
    {"stack3",    {{"qipao-1", "qipao-2", "qipao-3", "qipao-4"},
                                 64,   1200, -3,    30,    0,   3000,  2, -1.5, unlimited, 0.7, 1, 2, -2, 200,  -1,   true,  10}},
    {"stack4",    {{"yan-2"},    83.2, 500,  -2,    30,   -180, 1600,  0.5, 1.2, 1,    0.3, 0.5, 1, -1.5, 100,  -0.1, false, 8}},
    {"stack5",    {{"yan-1"},    192,  500,  -1,    0,    -100, 2600,  0.3, 0.6, 1,    0.2, 0.5, 1, -2,   100,  -0.1, false, 4}},
    {"stack1-cp", {{"yan-1"},    192,  900,  -3,    0,     0,   1600,  0.2, 1.2, 1.3,  0.5, 1,   2, -2,   100,  -1,   false, 40}},
};
// clang-format on

const std::map<std::string_view, Pipe> pipes{
    {"guan1", {{50, 180}, -80, "stack2"}},  {"guan3", {{0, 50}, 0, "stack1"}},
    {"guan4", {{0, 140}, 0, "stack1"}},     {"guan5", {{-20, 0}, 80, "stack2"}},
    {"guan6", {{90, 0}, -90, "stack3"}},    {"guan7", {{35, 150}, -80, "stack1"}},
    {"guan7-1", {{105, 0}, -90, "stack2"}},
};

}  // namespace

Emission exhaustPreset(std::string_view name) {
    const auto found = presets.find(name);
    if (found == presets.end()) throw ProgramError("Equip action name " + std::string(name) + " not exists");
    const Preset& preset = found->second;
    ParticleType type{.imageWidth = preset.size,
                      .imageHeight = preset.size,
                      .velocityStart = preset.speed,
                      .velocityChange = preset.speedChange,
                      .directionVariation = preset.spread,
                      .weight = preset.weight,
                      .rotationVariation = 360,
                      .rotationChange = preset.spin,
                      .scaleStart = preset.scale,
                      .scaleInSpeed = preset.scaleSpeed,
                      .scaleMax = preset.scaleMax,
                      .alphaStart = preset.alpha,
                      .alphaMax = preset.alphaMax,
                      .fadeInSpeed = preset.fadeIn,
                      .fadeOutSpeed = preset.fadeOut,
                      .fadeOutDelay = preset.fadeOutDelay,
                      .lifeTime = preset.life,
                      .killOutsideScreen = preset.endsOffScreen};
    for (const std::string picture : preset.pictures)
        type.imagePath.emplace_back("assets/images/scene/particle/equips-" + picture + ".png");
    return {.type = std::move(type), .rate = preset.rate};
}

std::optional<Pipe> findPipe(std::string_view name) {
    const auto found = pipes.find(name);
    return found == pipes.end() ? std::nullopt : std::optional(found->second);
}

ParticleObject::ParticleObject(const Pipe& pipe, std::string imagePath, Ref<Group> drawnIn)
    : pipe_(pipe), imagePath_(std::move(imagePath)), drawnIn_(std::move(drawnIn)) {}

void ParticleObject::build() {
    emitter_ = createIn<Emitter>(*this, {.x = -pipe_.offset.x,
                                         .y = -pipe_.offset.y,
                                         .rotation = pipe_.rotation,
                                         .isLooping = true,
                                         .drawnIn = std::move(drawnIn_)});
    emission_ = &emitter_->attach(exhaustPreset(pipe_.preset));
    createIn<Image>(*this, imagePath_);
}

void ParticleObject::follow(double driveSpeed, double maxSpeed) {
    emitter_->rotation =
        pipe_.rotation - fullBend * (maxSpeed > 0 ? std::clamp(driveSpeed / maxSpeed, -1.0, 1.0) : 0);
    emission_->rate = std::abs(driveSpeed) < idleSpeed ? idleRate : drivingRate;
}

}  // namespace ruxi::car
