#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/ref.h"
#include "engine/files/folders.h"

namespace ruxi {

struct SoundData;
struct SoundFrame;

// One play of a sound, as a number: copy it and keep it as long as you like. Once
// the play is over, all calls do nothing. An empty one never played.
class SoundPlay {
  public:
    SoundPlay() = default;
    SoundPlay(long number, int channel) : number_(number), channel_(channel) {}

    explicit operator bool() const { return number_ != 0; }
    friend bool operator==(const SoundPlay&, const SoundPlay&) = default;

    int channel() const { return channel_; }  // 1 to 32; 0 for an empty one
    bool isActive() const;                    // playing, paused, or fading to a volume

    double volume() const;  // at this moment of a fade; 0 once it is over
    void setVolume(double volume) const;
    // Takes the place of an earlier fade, from the present volume on.
    void fade(double milliseconds, double volume) const;
    // The play counts as over at once; what is still heard of it fades away.
    void fadeOut(double milliseconds) const;
    void stop() const;
    void pause() const;
    void resume() const;
    void seek(double milliseconds) const;
    void setPitch(double pitch) const;  // 0.5 to 2, 1 is normal

  private:
    long number_ = 0;
    int channel_ = 0;
};

struct SoundEnd {
    int channel;
    SoundPlay play;
    bool completed;  // played at least once in full, and its channel was not taken over
};

inline constexpr int endlessLoops = -1;

struct SoundOptions {
    std::optional<int> channel;      // taken over from what plays there; without one, a free channel
    int loops = 0;                   // further rounds, or endlessLoops
    std::optional<double> volume;    // 1 unless given
    double fadeIn = 0;               // ms
    std::optional<double> duration;  // ms after which it stops
    std::function<void(const SoundEnd&)> onComplete;  // called in a tick, however the play ended
};

// A sound to play as often as one likes, also several times at once.
class Sound : public RefCounted {
  public:
    explicit Sound(std::shared_ptr<const SoundData> data) : data_(std::move(data)) {}

    // Returns an empty play, and changes nothing, when no channel is free.
    // Plays go on when nobody holds the sound any more.
    SoundPlay play(SoundOptions options = {});
    double duration() const;  // ms
    // Stops its plays. It stays silent from then on.
    void dispose();

  private:
    std::shared_ptr<const SoundData> data_;
};

// Reads a short sound (MP3 or WAV) whole. Empty when it can't be read.
Ref<Sound> loadSound(std::string_view name, Folder folder = Folder::resource);
// The same for a long one, which is decoded as it plays.
Ref<Sound> openMusic(std::string_view name, Folder folder = Folder::resource);

// Channels are numbered from 1 to 32. The lowest `count` are used only when asked
// for by number from now on.
inline constexpr int soundChannelCount = 32;
void reserveChannels(int count);
// What plays on a channel now.
SoundPlay soundOn(int channel);
void stopSounds(const std::vector<int>& exceptChannels = {});

void setMasterVolume(double volume);
double masterVolume();

// For the engine. Sounds are heard on the system's device, which the first play
// opens, once that is allowed. Before that, and without a device, they play on in
// silence, tick by tick.
void allowSoundDevice();
void pollSounds();   // once a tick: runs the callbacks of finished plays
void clearSounds();  // stops everything without callbacks

// What the last tick would have sounded like, when it played in silence.
const std::vector<SoundFrame>& soundOfTick();

}  // namespace ruxi
