#include "engine/sound/sound_device.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <array>
#include <chrono>

#include "engine/base/error.h"

namespace ruxi {

namespace {

// Slices that wait for the device, 39 ms in all: more would be heard as a delay
// after the touch, fewer run out when the machine is busy.
constexpr int slicesAhead = 7;
constexpr auto pollTime = std::chrono::milliseconds(3);

// A second of silence.
constexpr int slicesBeforeRest = 180;

// The open device with one source, which plays a row of slices.
class Output {
  public:
    Output() {
        device_ = alcOpenDevice(nullptr);
        if (!device_) return;
        // The mix's own rate, and small steps: the device takes its sound 10 ms at a time.
        const ALCint wishes[] = {ALC_FREQUENCY, mixRate, ALC_REFRESH, 100, 0};
        context_ = alcCreateContext(device_, wishes);
        if (!context_ || !alcMakeContextCurrent(context_)) return;
        alGenSources(1, &source_);
        alGenBuffers(static_cast<ALsizei>(free_.size()), free_.data());
        freeCount_ = free_.size();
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
    ALCdevice* device_ = nullptr;
    ALCcontext* context_ = nullptr;
    ALuint source_ = 0;
    std::array<ALuint, slicesAhead> free_{};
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
    std::unique_lock lock(mutex_);
    while (!isEnding_ && output.isOpen()) {
        isWoken_ = false;  // what plays by now is heard by the mix below
        lock.unlock();
        while (output.takesMore()) {
            silentSlices = mix_(slice) ? 0 : silentSlices + 1;
            output.add(slice);
        }
        output.keepPlaying();
        lock.lock();
        if (silentSlices < slicesBeforeRest) {
            wakes_.wait_for(lock, pollTime, [this] { return isEnding_; });
            continue;
        }
        output.pause();
        wakes_.wait(lock, [this] { return isWoken_ || isEnding_; });
        output.resume();
        silentSlices = 0;
    }
    if (isEnding_) return;
    logLine("no sound device: playing on in silence");
    isMissing_ = true;
}

}  // namespace ruxi
