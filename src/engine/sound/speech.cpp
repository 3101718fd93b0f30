/*
 * Turns text into speech in one go and plays it like an ordinary sound. speak() stops the last
 * speech, picks a voice by the text's bytes and lets eSpeak NG synthesize; eSpeak passes the
 * samples to collect(), which appends them to the new sound. Once rate and length are set, the
 * loudness is evened out and the play is kept in `spoken`, through which stopSpeaking() and
 * isSpeaking() work.
 */
#include "engine/sound/speech.h"

#include <espeak-ng/espeak_ng.h>

#include <algorithm>
#include <cmath>
#include <memory>

#include "engine/sound/sound_data.h"
#include "engine/sound/sounds.h"

namespace ruxi {

namespace {

SoundPlay spoken;

// eSpeak calls this with one piece of the speech after another, and with null samples at the end.
// The vector is the one speak() passes as user data. Returning 0 lets the synthesis go on; 1 would
// break it off.
int collect(short* samples, int count, espeak_EVENT* events) {
    auto& frames = *static_cast<std::vector<SoundFrame>*>(events->user_data);
    for (int i = 0; samples && i < count; ++i) {
        const float value = samples[i] / 32768.0f;
        frames.push_back({value, value});
    }
    return 0;
}

// As loud as the program's effects. What counts is the loudest tenth of a second.
void setLoudness(SoundData& sound) {
    constexpr double wanted = 0.15;
    const std::vector<SoundFrame>& frames = sound.frames;
    const std::size_t window = sound.rate / 10;
    const auto energy = [&](std::size_t i) { return double{frames[i].left} * frames[i].left; };
    double now = 0, loudest = 0;
    for (std::size_t i = 0; i < frames.size(); ++i) {
        // A running sum: the new frame comes in and the one a window earlier drops out, so the
        // whole takes one pass. The left side is enough, as collect() writes both alike.
        now += energy(i) - (i < window ? 0 : energy(i - window));
        loudest = std::max(loudest, now);
    }
    // Pure silence would divide by zero below.
    if (loudest == 0) return;
    // The root of the mean square: a loudest window of 0.05 gives a gain of 3.
    const auto gain = static_cast<float>(wanted / std::sqrt(loudest / static_cast<double>(window)));
    for (SoundFrame& frame : sound.frames) frame = {frame.left * gain, frame.right * gain};
}

bool setUp() {
    constexpr int wordsPerMinute = 150;  // slower than for grown-ups
    constexpr int volume = 50;           // from about 80 the voice cuts off its own peaks
    espeak_ng_InitializePath(nullptr);
    if (espeak_ng_Initialize(nullptr) != ENS_OK) return false;
    // Synchronous, so that espeak_ng_Synthesize returns after the last call of collect() and
    // speak() can read the frames right away.
    if (espeak_ng_InitializeOutput(ENOUTPUT_MODE_SYNCHRONOUS, 0, nullptr) != ENS_OK) return false;
    espeak_SetSynthCallback(collect);
    espeak_ng_SetParameter(espeakRATE, wordsPerMinute, 0);
    espeak_ng_SetParameter(espeakVOLUME, volume, 0);
    return true;
}

// The plain "cmn" voice would read the tones as English numbers.
const char* voiceFor(const std::string& text) {
    const bool isAscii = std::ranges::all_of(text, [](unsigned char byte) { return byte < 0x80; });
    return isAscii ? "en" : "cmn-latn-pinyin";
}

bool chooseVoice(const char* name) {
    static std::string current;
    espeak_VOICE wanted{.languages = name};
    // The voice is set anew just when it changes. After a failure the name is empty, so the next
    // text tries again.
    if (current != name) current = espeak_ng_SetVoiceByProperties(&wanted) == ENS_OK ? name : "";
    return !current.empty();
}

}  // namespace

bool speak(const std::string& text) {
    // Tried once: a failed setup stays failed for the whole run.
    static const bool hasVoice = setUp();
    stopSpeaking();
    if (!hasVoice || !chooseVoice(voiceFor(text))) return false;
    const auto sound = std::make_shared<SoundData>();
    espeak_ng_Synthesize(text.c_str(), text.size() + 1, 0, POS_CHARACTER, 0, espeakCHARS_UTF8, nullptr,
                         &sound->frames);
    if (sound->frames.empty()) return false;
    sound->rate = espeak_ng_GetSampleRate();
    sound->length = std::ssize(sound->frames);
    // Needs the rate set above, from which it takes its window.
    setLoudness(*sound);
    spoken = Ref<Sound>(new Sound(sound))->play();
    return true;
}

void stopSpeaking() {
    spoken.stop();
}

bool isSpeaking() {
    return spoken.isActive();
}

}  // namespace ruxi
