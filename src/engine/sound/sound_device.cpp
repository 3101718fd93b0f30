/*
 * Opens the SDL audio device and fills its buffers from SDL's audio thread by calling mix_ for
 * each slice. fill() counts the silent slices in a row; restIfSilent() pauses the device on that
 * count and wake() starts it again. The counter is atomic, as both sides write it.
 */
#include "engine/sound/sound_device.h"

#include <SDL.h>

#include "engine/base/error.h"

namespace ruxi {

namespace {

constexpr int slicesAtOnce = 2;  // 11 ms
constexpr int slicesInSecond = mixRate / static_cast<int>(SoundSlice().size());

}  // namespace

SoundDevice::SoundDevice(std::function<bool(SoundSlice&)> mix) : mix_(std::move(mix)) {
    SDL_AudioSpec spec{};
    spec.freq = mixRate;
    spec.format = AUDIO_F32SYS;
    spec.channels = 2;
    spec.samples = slicesAtOnce * SoundSlice().size();
    spec.userdata = this;
    spec.callback = [](void* device, Uint8* to, int length) {
        static_cast<SoundDevice*>(device)->fill(reinterpret_cast<SoundSlice*>(to),
                                                static_cast<std::size_t>(length) / sizeof(SoundSlice));
    };
    // The 0 for allowed changes makes SDL convert, so the callback gets the format asked for. The
    // device opens paused and waits for wake().
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device_ = SDL_OpenAudioDevice(nullptr, 0, &spec, nullptr, 0);
    if (isMissing()) logLine("no sound device: playing on in silence");
}

SoundDevice::~SoundDevice() {
    if (device_) SDL_CloseAudioDevice(device_);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void SoundDevice::fill(SoundSlice* to, std::size_t count) {
    for (std::size_t i = 0; i < count; ++i) silentSlices_ = mix_(to[i]) ? 0 : silentSlices_ + 1;
}

void SoundDevice::wake() {
    // Reset first, or an old count could pause the device again at once.
    silentSlices_ = 0;
    if (device_) SDL_PauseAudioDevice(device_, 0);
}

void SoundDevice::restIfSilent() {
    if (device_ && silentSlices_ >= slicesInSecond) SDL_PauseAudioDevice(device_, 1);
}

}  // namespace ruxi
