/*
 * Puts a column of sliders beside a running particle effect, so its numbers can be changed while
 * it plays. An editor reports a slider's name with the new value, and a callback carries that to
 * the effect: the smoke emitter takes it straight into its parameters by name, while the exhaust
 * looks the name up in a table of setters. The names in the range lists are therefore keys, and a
 * changed spelling breaks the link without a compile error.
 */
#include "devtools/experiments/particle_tuning.h"

#include "app/car/vehicles/particle_object.h"
#include "devtools/experiments/value_editor.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

namespace {

constexpr const char* backgroundColour = "56d5d7";

// Starting values, keyed by the names that the emitter reads. Some, such as duration,
// particleLifespan and the blend functions, have no slider in smokeRanges and keep the value given
// here. startColorBlue and finishColorAlpha are the reverse case: they have a slider but no entry
// here.
const TunedEmitter::Parameters smoke{
    {"maxParticles", 256},
    {"duration", -1},
    {"particleLifespan", 0.7237},
    {"angle", -244.11},
    {"angleVariance", -142.62},
    {"speedVariance", 90.79},
    {"gravityy", -671.05},
    {"tangentialAcceleration", -144.74},
    {"tangentialAccelVariance", -92.11},
    {"maxRadiusVariance", 72.63},
    {"rotatePerSecondVariance", 153.95},
    {"startParticleSize", 50.95},
    {"startParticleSizeVariance", 53.47},
    {"finishParticleSize", 64},
    {"finishParticleSizeVariance", 64},
    {"startColorRed", 0.8373094},
    {"startColorGreen", 0.3031555},
    {"startColorAlpha", 1},
    {"startColorVarianceAlpha", 1},
    {"finishColorRed", 1},
    {"finishColorGreen", 0.5443883},
    {"finishColorBlue", 0.3699196},
    {"blendFuncSource", 770},
    {"blendFuncDestination", 1},
    {"yCoordFlipped", -1},
};

// Name, lowest and highest value of each slider, in the order given to the editor. Entries with a
// name alone use the default limits of ValueRange. Where limits are given, the starting value in
// smoke lies within them, as gravityy does with -671.05 between -1000 and 1000; keep that so when
// changing either list.
const std::vector<ValueRange> smokeRanges{
    {"startParticleSize", 1, 500},
    {"finishParticleSize", 1, 500},
    {"startParticleSizeVariance", 0, 200},
    {"finishParticleSizeVariance", 0, 200},
    {"maxRadiusVariance", 0, 200},
    {"rotatePerSecondVariance", 0, 360},
    {"angle", -360, 360},
    {"angleVariance", -360, 360},
    {"speedVariance", -200, 200},
    {"gravityy", -1000, 1000},
    {"maxParticles", 1, 1000},
    {"startColorRed"},
    {"startColorGreen"},
    {"startColorBlue"},
    {"startColorAlpha"},
    {"finishColorRed"},
    {"finishColorGreen"},
    {"finishColorBlue"},
    {"finishColorAlpha"},
};

// Joins a slider to the code that applies its value. The setter is a plain function pointer, so a
// lambda used here cannot capture anything and has to work on the Emission it is given.
struct ExhaustProperty {
    ValueRange range;
    void (*set)(Emission&, double);
};

// The member is a template argument, so each instantiation is an ordinary function that fits
// ExhaustProperty::set. This spares the table one handwritten setter per field.
template <auto member>
void setOfType(Emission& emission, double value) {
    emission.type.*member = value;
}

// One row is all a new slider needs, because both the ranges and the setters are taken from here.
// Names must be unique, since the lookup runs every row that matches. rate has its own lambda
// because it belongs to the Emission itself and not to its type.
const ExhaustProperty exhaustProperties[] = {
    {{"imageWidth", 64, 320}, setOfType<&ParticleType::imageWidth>},
    {{"imageHeight", 64, 320}, setOfType<&ParticleType::imageHeight>},
    {{"velocityStart", 100, 1000}, setOfType<&ParticleType::velocityStart>},
    {{"velocityChange", -30, 30}, setOfType<&ParticleType::velocityChange>},
    {{"rotationVariation", -360, 360}, setOfType<&ParticleType::rotationVariation>},
    {{"rotationChange", -360, 360}, setOfType<&ParticleType::rotationChange>},
    {{"lifeTime", 100, 10000}, setOfType<&ParticleType::lifeTime>},
    {{"scaleStart", 0.01, 4}, setOfType<&ParticleType::scaleStart>},
    {{"scaleInSpeed", -10, 10}, setOfType<&ParticleType::scaleInSpeed>},
    {{"scaleOutSpeed", -10, 10}, setOfType<&ParticleType::scaleOutSpeed>},
    {{"scaleMax", 0.1, 10}, setOfType<&ParticleType::scaleMax>},
    {{"alphaStart", 0, 1}, setOfType<&ParticleType::alphaStart>},
    {{"alphaMax", 0, 1}, setOfType<&ParticleType::alphaMax>},
    {{"fadeInSpeed", -10, 10}, setOfType<&ParticleType::fadeInSpeed>},
    {{"fadeOutSpeed", -10, 10}, setOfType<&ParticleType::fadeOutSpeed>},
    {{"fadeOutDelay", 0, 10000}, setOfType<&ParticleType::fadeOutDelay>},
    {{"weight", -10, 10}, setOfType<&ParticleType::weight>},
    {{"rate", 0, 100}, [](Emission& emission, double rate) { emission.rate = rate; }},
};

// Places the editor by its middle, so half its width is added to the margin: with the left edge at
// 0 and a width of 300, x is 16 + 150 = 166. The width can be asked for only once the editor
// exists, hence the translate after creation.
void addEditorAtLeftEdge(Group& parent, std::vector<ValueRange> ranges, ListEditor::OnChange onChange) {
    constexpr double margin = 16;
    const Ref<ListEditor> editor = createIn<ListEditor>(parent, std::move(ranges), std::move(onChange));
    editor->translate(screen().L + margin + editor->width() / 2, screen().CY);
}

}  // namespace

Ref<TunedEmitter> addSmoke(Group& parent) {
    const Ref<TunedEmitter> emitter =
        createIn<TunedEmitter>(parent, "assets/test/particle/smoke3.png", smoke);
    // Right of the centre, where the sliders do not cover it.
    emitter->translate(screen().CX + 350, screen().CY);
    return emitter;
}

void TestParticleEditor::init(const std::any&) {
    backdrop().tint = Colour::fromHex(backgroundColour);
    const Ref<TunedEmitter> emitter = addSmoke(layer());
    // The callback outlives this method, so it holds its own Ref to the emitter.
    addEditorAtLeftEdge(layer(), smokeRanges, [emitter](const std::string& key, double value) {
        emitter->parameters[key] = value;
    });
}

void TestParticleStack::init(const std::any&) {
    backdrop().tint = Colour::fromHex(backgroundColour);
    const Ref<car::ParticleObject> pipe = createIn<car::ParticleObject>(
        layer(), car::Pipe{{90, 0}, -90, "stack2"}, "assets/images/scene/draw/attachments/guan6.png");
    pipe->translate(screen().CX + 300, screen().CY);
    pipe->startPlay();

    // The ranges are copied out of the table, so every name the editor can report has a setter.
    std::vector<ValueRange> ranges;
    for (const ExhaustProperty& property : exhaustProperties) ranges.push_back(property.range);
    addEditorAtLeftEdge(layer(), ranges, [pipe](const std::string& key, double value) {
        // A linear search is enough for a table this short. A name without a row would simply
        // change nothing.
        for (const ExhaustProperty& property : exhaustProperties)
            if (property.range.name == key) property.set(pipe->emission(), value);
    });
}

}  // namespace ruxi::devtools
