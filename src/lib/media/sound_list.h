#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/sound/sounds.h"

namespace ruxi {

// A sound of the program.
struct SoundEntry {
    std::string file;  // below the folder of sounds
    double volume = 1;
    std::optional<int> channel;      // its own; without one, any that is free
    std::optional<double> duration;  // ms after which it stops
    bool isMusic = false;            // decoded as it plays
    // A common sound is read when it is first played; all others are read and dropped with their group.
    bool isCommon = false;
};

std::map<std::string, SoundEntry> builtInSounds();

// All sounds by id. A group is all ids that begin with the same words
// ("fruit_machine"); a screen loads the groups it needs and drops them when it goes.
// Channels 1 to 3 are kept for the program's music, that of levels, and the engine of the child's car.
class SoundList {
  public:
    // For the start of the program: nothing is loaded, nothing plays.
    void init();

    // Volume and channel are the entry's unless they are given. Returns an empty play
    // when the sound is not loaded or no channel is free. Throws for an unknown id.
    SoundPlay play(const std::string& id, SoundOptions options = {});
    SoundPlay playIfNotPlaying(const std::string& id, SoundOptions options = {});

    // The plays of one sound that are not over.
    std::vector<SoundPlay> plays(const std::string& id) const;
    bool isPlaying(const std::string& id) const { return !plays(id).empty(); }
    void stop(const std::string& id) const;
    void pause(const std::string& id) const;
    void resume(const std::string& id) const;

    // A further sound, or another file for an id. It is not loaded yet.
    void addAudioSource(const std::string& id, SoundEntry entry);
    void load(const std::string& id);  // nothing happens for an unknown id
    void loadSounds();                 // the common ones, which are else read when they are first played

    void dynamicLoadSounds(const std::string& group);
    // Stops them too. A file that other groups name as well stays loaded.
    void removeDynamicSounds(const std::string& group);
    void pauseDynamicSounds(const std::string& group) const;
    void resumeDynamicSounds(const std::string& group) const;

    const SoundEntry* getInfo(const std::string& id) const;  // nothing for an unknown id
    Ref<Sound> findSound(const std::string& id) const;       // nothing when it is not loaded

  private:
    struct Live {
        std::string id;
        SoundPlay play;
    };
    const Ref<Sound>& load(const SoundEntry& entry);

    std::map<std::string, SoundEntry> entries_ = builtInSounds();
    std::map<std::string, Ref<Sound>> loaded_;  // by file; nothing where that can't be read
    std::vector<Live> live_;
};

inline SoundList SoundLoader;

}  // namespace ruxi
