#include "engine/sound/sound_device.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <chrono>
#include <vector>

#include "engine/base/error.h"

namespace ruxi {

namespace {

constexpr auto pollTime = std::chrono::milliseconds(3);
constexpr int slicesInSecond = mixRate / static_cast<int>(SoundSlice().size());

// The open device with one source, which plays a row of slices.
class Output {
  public:
    Output() {
        device_ = alcOpenDevice(nullptr);
        if (!device_) return;
        const ALCint wishes[] = {ALC_FREQUENCY, mixRate, 0};
        context_ = alcCreateContext(device_, wishes);
        if (!context_ || !alcMakeContextCurrent(context_)) return;
        alGenSources(1, &source_);
        free_.resize(slicesAhead());
        freeCount_ = free_.size();
        alGenBuffers(static_cast<ALsizei>(freeCount_), free_.data());
        // Two channels as they are, without a room around them.
        if (alIsExtensionPresent("AL_SOFT_direct_channels"))
            alSourcei(source_, AL_DIRECT_CHANNELS_SOFT, AL_TRUE);
        isOpen_ = alIsExtensionPresent("AL_EXT_float32") && alGetError() == AL_NO_ERROR;
    }
    ~Output() {
        if (source_) alDeleteSources(1, &source_);
        alcMakeContextCurrent(nullptr);
        if (context_) alcDestroyContext(context_);
        if (device_) alcCloseDevice(device_);
    }
    Output(const Output&) = delete;

    bool isOpen() const {
        ALCint isConnected = 1;
        if (isOpen_ && alcIsExtensionPresent(device_, "ALC_EXT_disconnect"))
            alcGetIntegerv(device_, ALC_CONNECTED, 1, &isConnected);
        return isOpen_ && isConnected;
    }

    bool takesMore() {
        ALint played = 0;
        alGetSourcei(source_, AL_BUFFERS_PROCESSED, &played);
        alSourceUnqueueBuffers(source_, played, free_.data() + freeCount_);
        freeCount_ += static_cast<std::size_t>(played);
        return freeCount_ > 0;
    }

    void add(const SoundSlice& slice) {
        const ALuint buffer = free_[--freeCount_];
        alBufferData(buffer, AL_FORMAT_STEREO_FLOAT32, slice.data(), sizeof slice, mixRate);
        alSourceQueueBuffers(source_, 1, &buffer);
    }

    // The source stops by itself when it was given too little in time.
    void keepPlaying() {
        ALint state = 0;
        alGetSourcei(source_, AL_SOURCE_STATE, &state);
        if (state != AL_PLAYING) alSourcePlay(source_);
    }

    void pause() { alcDevicePauseSOFT(device_); }
    void resume() { alcDeviceResumeSOFT(device_); }

  private:
    // How many slices wait for the device: what it takes at once and two more. With
    // more the sound comes late after the touch, with fewer it breaks off.
    std::size_t slicesAhead() const {
        ALCint takesInSecond = 0;
        alcGetIntegerv(device_, ALC_REFRESH, 1, &takesInSecond);
        return static_cast<std::size_t>(slicesInSecond / std::max(takesInSecond, 10)) + 3;
    }

    ALCdevice* device_ = nullptr;
    ALCcontext* context_ = nullptr;
    ALuint source_ = 0;
    std::vector<ALuint> free_;
    std::size_t freeCount_ = 0;
    bool isOpen_ = false;
};

}  // namespace

SoundDevice::SoundDevice(std::function<bool(SoundSlice&)> mix)
    : mix_(std::move(mix)), thread_([this] { run(); }) {}

SoundDevice::~SoundDevice() {
    {
        const std::lock_guard lock(mutex_);
        isEnding_ = true;
    }
    wakes_.notify_one();
    thread_.join();
}

void SoundDevice::wake() {
    {
        const std::lock_guard lock(mutex_);
        isWoken_ = true;
    }
    wakes_.notify_one();
}

void SoundDevice::run() {
    Output output;
    SoundSlice slice;
    int silentSlices = 0;
    bool goesOn = true;
    while (goesOn && output.isOpen()) {
        while (output.takesMore()) {
            silentSlices = mix_(slice) ? 0 : silentSlices + 1;
            output.add(slice);
        }
        output.keepPlaying();
        const bool rests = silentSlices >= slicesInSecond;
        if (rests) output.pause();
        goesOn = wait(rests);
        if (!rests) continue;
        output.resume();
        silentSlices = 0;
    }
    if (!goesOn) return;
    logLine("no sound device: playing on in silence");
    isMissing_ = true;
}

bool SoundDevice::wait(bool untilWoken) {
    std::unique_lock lock(mutex_);
    if (untilWoken)
        wakes_.wait(lock, [this] { return isWoken_ || isEnding_; });
    else
        wakes_.wait_for(lock, pollTime, [this] { return isEnding_; });
    isWoken_ = false;  // what plays by now is in the next mix
    return !isEnding_;
}

}  // namespace ruxi
