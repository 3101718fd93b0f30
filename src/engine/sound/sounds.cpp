/*
 * Offers sounds to the rest of the program through one mixer behind a mutex, which these functions
 * share with the device's audio thread. The device is opened at the first wakeDevice() after
 * allowSoundDevice(). Where none is allowed or present, pollSounds() mixes a tick's worth itself,
 * so that sounds still advance and end. Endings are gathered under the lock, and their callbacks
 * run after it is released.
 */
#include "engine/sound/sounds.h"

#include <fcntl.h>

#include <algorithm>
#include <mutex>
#include <string>

#include "engine/base/error.h"
#include "engine/files/descriptor.h"
#include "engine/sound/mixer.h"
#include "engine/sound/sound_device.h"

namespace ruxi {

namespace {

constexpr std::size_t slicesInTick = 3;

// Beyond these a file is damaged, or no sound for a child.
constexpr int leastRate = 4000, mostRate = 200'000;
// A day at the highest rate is 17,280,000,000 frames, more than 32 bits hold.
constexpr std::int64_t mostFrames = std::int64_t{24} * 3600 * mostRate;

// Only the mixer is locked. The rest is touched without the mutex, so these functions belong on
// one thread.
struct {
    std::mutex mutex;
    Mixer mixer;  // behind the mutex: the device's thread plays from it
    std::unique_ptr<SoundDevice> device;
    bool isDeviceAllowed = false;
    std::vector<SoundFrame> tick;
} state;

// Returns work(mixer). No callback may be destroyed under the lock: what it has
// captured may call in here again.
template <class Work>
auto withMixer(Work work) {
    const std::lock_guard lock(state.mutex);
    return work(state.mixer);
}

void wakeDevice() {
    if (!state.isDeviceAllowed) return;
    if (!state.device) {
        state.device = std::make_unique<SoundDevice>(
            [](SoundSlice& slice) { return withMixer([&](Mixer& mixer) { return mixer.mix(slice); }); });
    }
    // Must be reached without the mutex held: SDL may wait here for its callback, which itself
    // waits for the mutex.
    state.device->wake();
}

void playTickInSilence() {
    state.tick.clear();
    SoundSlice slice;
    for (std::size_t i = 0; i < slicesInTick; ++i) {
        withMixer([&](Mixer& mixer) { return mixer.mix(slice); });
        state.tick.insert(state.tick.end(), slice.begin(), slice.end());
    }
}

std::shared_ptr<SoundData> readSoundFile(std::string_view name, Folder folder) {
    const auto path = fullPath(name, folder);
    if (!path) return nullptr;
    const Descriptor file(*path, O_RDONLY);
    const auto size = file.size();
    auto bytes = size ? file.read(0, *size) : std::nullopt;
    if (!bytes) return nullptr;
    auto sound = std::make_shared<SoundData>();
    sound->file = std::move(*bytes);
    const SoundDecoder decoder(sound->file);
    sound->rate = decoder.rate();
    sound->length = decoder.length();
    // A file that cannot be decoded has rate 0 and so fails here too.
    const bool makesSense = sound->rate >= leastRate && sound->rate <= mostRate && sound->length > 0 &&
                            sound->length <= mostFrames;
    return makesSense ? sound : nullptr;
}

// Reads on to the real end, whatever length the file claims to have.
void decodeWhole(SoundData& sound) {
    SoundDecoder decoder(sound.file);
    std::vector<SoundFrame> piece(mixRate);
    while (const std::size_t count = decoder.read(piece))
        sound.frames.insert(sound.frames.end(), piece.begin(),
                            piece.begin() + static_cast<std::ptrdiff_t>(count));
    sound.frames.shrink_to_fit();
    sound.length = static_cast<std::int64_t>(sound.frames.size());
    // The decoder reads from these bytes, so they can go only now. From here on, frames that are
    // not empty make SoundReader do without a decoder.
    sound.file = {};
}

void checkChannel(int channel) {
    if (channel < 1 || channel > soundChannelCount)
        throw ProgramError("no sound channel " + std::to_string(channel));
}

// Does act(voice), unless the play is over.
template <class Act>
void withVoice(SoundPlay play, Act act) {
    const bool isThere = withMixer([&](Mixer& mixer) {
        Voice* voice = mixer.find(play);
        // act() runs under the lock, so it must not call a function here that locks again:
        // std::mutex is not recursive.
        if (voice) act(*voice);
        return voice != nullptr;
    });
    // The device may be resting after a silent second, and the change may let the voice be heard.
    if (isThere) wakeDevice();
}

}  // namespace

Ref<Sound> loadSound(std::string_view name, Folder folder) {
    const std::shared_ptr<SoundData> sound = readSoundFile(name, folder);
    if (!sound) return {};
    decodeWhole(*sound);
    return sound->length > 0 ? new Sound(sound) : nullptr;
}

Ref<Sound> openMusic(std::string_view name, Folder folder) {
    const std::shared_ptr<SoundData> sound = readSoundFile(name, folder);
    // With frames left empty and the bytes kept, SoundReader decodes the music while it plays.
    return sound ? new Sound(sound) : nullptr;
}

double Sound::duration() const {
    // 66150 frames at 44100 a second last 1500 ms. After dispose() it is 0.
    return data_ ? 1000.0 * static_cast<double>(data_->length) / data_->rate : 0;
}

void Sound::dispose() {
    // Done before data_ goes, because the voices are found by its address.
    withMixer([&](Mixer& mixer) { mixer.stopSound(data_.get()); });
    data_.reset();
}

SoundPlay Sound::play(SoundOptions options) {
    // Checked before data_, so a wrong channel throws even for a disposed sound.
    if (options.channel) checkChannel(*options.channel);
    if (!data_) return {};
    const SoundPlay play = withMixer([&](Mixer& mixer) { return mixer.play(data_, options); });
    if (play) wakeDevice();
    return play;
}

bool SoundPlay::isActive() const {
    return withMixer([&](Mixer& mixer) { return mixer.find(*this) != nullptr; });
}

double SoundPlay::volume() const {
    return withMixer([&](Mixer& mixer) {
        const Voice* voice = mixer.find(*this);
        return voice ? voice->volume() : 0;
    });
}

void SoundPlay::setVolume(double volume) const {
    fade(0, volume);
}

void SoundPlay::fade(double milliseconds, double volume) const {
    withVoice(*this, [&](Voice& voice) { voice.fade(milliseconds, volume); });
}

void SoundPlay::fadeOut(double milliseconds) const {
    withVoice(*this, [&](Voice& voice) { voice.fadeOut(milliseconds); });
}

void SoundPlay::stop() const {
    fadeOut(0);
}

void SoundPlay::pause() const {
    withVoice(*this, [](Voice& voice) { voice.pause(); });
}

void SoundPlay::resume() const {
    withVoice(*this, [](Voice& voice) { voice.resume(); });
}

void SoundPlay::seek(double milliseconds) const {
    withVoice(*this, [&](Voice& voice) { voice.seek(milliseconds); });
}

void SoundPlay::setPitch(double pitch) const {
    withVoice(*this, [&](Voice& voice) { voice.setPitch(pitch); });
}

void reserveChannels(int count) {
    if (count < 0 || count > soundChannelCount)
        throw ProgramError("cannot reserve " + std::to_string(count) + " sound channels");
    // Only the choice of a free channel heeds this; sounds already on these channels play on.
    withMixer([&](Mixer& mixer) { mixer.reservedChannels = count; });
}

SoundPlay soundOn(int channel) {
    checkChannel(channel);
    return withMixer([&](Mixer& mixer) { return mixer.on(channel); });
}

void stopSounds(const std::vector<int>& exceptChannels) {
    withMixer([&](Mixer& mixer) { mixer.stopExcept(exceptChannels); });
}

void setMasterVolume(double volume) {
    // 1.5 becomes 1; a negative value or NaN fails the comparison and becomes 0. mix() glides to
    // the new volume within a slice.
    withMixer([&](Mixer& mixer) { mixer.masterVolume = volume > 0 ? std::min(volume, 1.0) : 0; });
}

double masterVolume() {
    return withMixer([](Mixer& mixer) { return mixer.masterVolume; });
}

void allowSoundDevice() {
    state.isDeviceAllowed = true;
}

void pollSounds() {
    const bool isHeard = state.isDeviceAllowed && !(state.device && state.device->isMissing());
    if (!isHeard) playTickInSilence();
    if (state.device) state.device->restIfSilent();
    // The lock is released before the loop begins, so a callback may start or stop sounds.
    for (const Mixer::Ending& ending : withMixer([](Mixer& mixer) { return mixer.takeEndings(); }))
        if (ending.onComplete) guarded([&] { ending.onComplete(ending.end); });
}

void clearSounds() {
    // Goes first: closing the device ends its callbacks, and must not happen under the mutex they
    // wait for.
    state.device.reset();
    state.isDeviceAllowed = false;
    state.tick.clear();
    // The old mixer is destroyed when this function ends, outside the lock, as what its callbacks
    // captured may call in here.
    const Mixer ended = withMixer([](Mixer& mixer) { return std::exchange(mixer, Mixer()); });
}

const std::vector<SoundFrame>& soundOfTick() {
    return state.tick;
}

}  // namespace ruxi
