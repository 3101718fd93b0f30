/*
 * Maps sound ids to files and settings, loads the files and plays them. entries_ says what exists,
 * loaded_ holds the opened sounds by file, and live_ records what was started, so that it can be
 * stopped, paused or resumed by id. Common sounds load when first played, if not sooner; the
 * others belong to groups, named by the start of their id, and must be loaded before play(). Call
 * init() first, as it fills the table and empties the rest.
 */
#include "lib/media/sound_list.h"

#include <algorithm>

#include "engine/base/error.h"

namespace ruxi {

namespace {

using Entries = std::map<std::string, SoundEntry>;

// A plain comparison of beginnings: "gallery" takes in "gallery_camera". Common sounds belong to
// no group, whatever their id.
bool isInGroup(const Entries::value_type& sound, const std::string& group) {
    return !sound.second.isCommon && sound.first.starts_with(group);
}

// Calls visit(id, entry) for each sound of a group.
template <class Visit>
void eachDynamic(const Entries& entries, const std::string& group, Visit visit) {
    // Every id starts with an empty text, so an empty name would reach all sounds that are not
    // common.
    if (group.empty()) throw ProgramError("name cannot be nil");
    for (const auto& sound : entries)
        if (isInGroup(sound, group)) visit(sound.first, sound.second);
}

// Whether a sound beyond the group uses the same file. Common ones count too: "car_win_ribbon"
// shares its file with the common "win_ribbon".
bool isNamedOutside(const Entries& entries, const std::string& group, const std::string& file) {
    return std::ranges::any_of(
        entries, [&](const auto& sound) { return sound.second.file == file && !isInGroup(sound, group); });
}

}  // namespace

Entries builtInSounds() {
    Entries sounds = {
        {"back", {.file = "tap.mp3", .isCommon = true}},
        {"button", {.file = "tap.mp3", .isCommon = true}},
        {"touch", {.file = "tap.mp3", .isCommon = true}},
        {"cut", {.file = "cut.mp3", .isCommon = true}},
        {"paging", {.file = "paging.mp3", .isCommon = true}},
        {"win_ribbon", {.file = "win_ribbon.mp3", .isCommon = true}},
        {"bg", {.file = "bg.mp3", .channel = 1, .isMusic = true, .isCommon = true}},

        {"connect_common_count", {"connect/count.wav"}},
        {"connect_common_send", {"connect/send.mp3"}},
        {"connect_common_bonus", {"connect/bonus.mp3"}},
        {"connect_common_tip", {"connect/bonus.mp3"}},
        {"draw_hit_color", {"tap.mp3"}},
        {"draw_moving", {"drawing_move.mp3", 0.2}},
        {"gallery_camera", {"camera.mp3"}},
        {"gallery_delete", {"delete.mp3"}},
        {"game_common_success1", {"game_common/success1.mp3", 0.4}},

        {"fruit_machine_stop", {"fruit_machine/stop.mp3"}},
        {"fruit_machine_switch", {"fruit_machine/switch.mp3"}},
        {"fruit_machine_oil", {"fruit_machine/oil.mp3"}},
        {"fruit_machine_ink", {"fruit_machine/ink.mp3"}},
        {"fruit_machine_salute", {"fruit_machine/salute.mp3"}},
        {"vending_machine_processing", {"vending_machine/processing.mp3"}},
        {"vending_machine_select", {"vending_machine/select.mp3"}},
        {"vending_machine_switch", {"vending_machine/switch.mp3"}},
        {"vending_machine_switch2", {"vending_machine/switch2.mp3"}},
        {"slot_machine_switch", {"fruit_machine/switch.mp3"}},
        {"slot_machine_select", {"vending_machine/select.mp3"}},
        {"slot_machine_stop", {"fruit_machine/stop.mp3"}},
        {"egg_machine_switch", {"fruit_machine/switch.mp3"}},
        {"egg_machine_select", {"vending_machine/select.mp3"}},
        {"pinball_select", {"vending_machine/select.mp3"}},
        {"pinball_processing", {"vending_machine/processing.mp3"}},

        {"car_bg_normal", {.file = "car/bg_normal.mp3", .channel = 2, .isMusic = true}},
        {"car_run", {.file = "car/run.wav", .channel = 3}},
        {"car_win_ribbon", {"win_ribbon.mp3"}},
        {"car_light1", {"car/light2.wav"}},
        {"car_place_block1", {"car/place_block.mp3"}},
    };
    // Three machines share six files: "pinball_spin3" plays "fruit_machine/spin_3.mp3", for
    // example.
    for (const char* machine : {"fruit_machine", "slot_machine", "pinball"})
        for (const char* note : {"1", "2", "3", "4", "5", "6"})
            sounds[std::string(machine) + "_spin" + note] = {std::string("fruit_machine/spin_") + note +
                                                             ".mp3"};
    // The ending is added here: names in this list are .wav files, those in the next one .mp3. A
    // name in the wrong list leads to a path that does not exist.
    for (const char* loop : {"light2", "weather_rain", "truck_moving1", "mini_boatmove",
                             "magnetbox_truck_moving", "minigame_train_move"})
        sounds[std::string("car_") + loop] = {std::string("car/") + loop + ".wav"};
    for (const char* effect : {"jump", "speak", "fail", "select_block", "place_block", "drop_block", "right1",
                               "wrong1", "minigame_end", "handauge1", "slider_stick1", "truck_close1",
                               "magnetbox_control_catch", "minigame_train_beep", "click"})
        sounds[std::string("car_") + effect] = {std::string("car/") + effect + ".mp3"};
    return sounds;
}

// Starts afresh: sources added with addAudioSource() are dropped as well, and have to be added
// again.
void SoundList::init() {
    entries_ = builtInSounds();
    loaded_.clear();
    live_.clear();
    // The table above names the channels 1 to 3; keep this number in step with it.
    reserveChannels(3);
}

SoundPlay SoundList::play(const std::string& id, SoundOptions options) {
    const SoundEntry* entry = getInfo(id);
    if (!entry) throw ProgramError("cannot find sound " + id);
    // A common sound is loaded on the spot if need be. A group's sound is only looked up: if it is
    // not loaded, the result is an empty play and no error, while an unknown id throws.
    const Ref<Sound> sound = entry->isCommon ? load(*entry) : findSound(id);
    if (!sound) return {};
    // What the caller set wins; the entry only fills the gaps.
    if (!options.volume) options.volume = entry->volume;
    if (!options.channel) options.channel = entry->channel;
    if (!options.duration) options.duration = entry->duration;
    const SoundPlay play = sound->play(std::move(options));
    // Ended plays are cleared out at each new one, so the list does not grow with every sound ever
    // played.
    std::erase_if(live_, [](const Live& live) { return !live.play.isActive(); });
    // A play that did not start is not recorded.
    if (play) live_.push_back({id, play});
    return play;
}

SoundPlay SoundList::playIfNotPlaying(const std::string& id, SoundOptions options) {
    // If it is already playing, the caller gets an empty play, not the running one; plays() finds
    // that.
    return isPlaying(id) ? SoundPlay() : play(id, std::move(options));
}

std::vector<SoundPlay> SoundList::plays(const std::string& id) const {
    std::vector<SoundPlay> found;
    // Ended plays can still be in live_ until the next play(), so they are sifted out here. The
    // result is a list of its own, which callers can go through whatever happens to live_.
    for (const Live& live : live_)
        if (live.id == id && live.play.isActive()) found.push_back(live.play);
    return found;
}

void SoundList::stop(const std::string& id) const {
    // One id can be playing several times over; all of them stop. The same holds for pause() and
    // resume().
    for (const SoundPlay& play : plays(id)) play.stop();
}
void SoundList::pause(const std::string& id) const {
    for (const SoundPlay& play : plays(id)) play.pause();
}
void SoundList::resume(const std::string& id) const {
    for (const SoundPlay& play : plays(id)) play.resume();
}

void SoundList::addAudioSource(const std::string& id, SoundEntry entry) {
    // Replaces an entry with the same id. Nothing is loaded yet: a sound that is not common still
    // needs load() before it can be heard.
    entries_[id] = std::move(entry);
}

void SoundList::load(const std::string& id) {
    // An unknown id is passed over here, whereas play() throws for it.
    if (const SoundEntry* entry = getInfo(id)) load(*entry);
}

void SoundList::loadSounds() {
    for (const auto& [id, entry] : entries_)
        if (entry.isCommon) load(entry);
}

void SoundList::dynamicLoadSounds(const std::string& group) {
    // Loading a group again costs little, as files already in loaded_ are not opened twice.
    eachDynamic(entries_, group, [&](const std::string&, const SoundEntry& entry) { load(entry); });
}

// Ends a group's sounds and lets go of their files, except those that are named outside it. Being
// named is enough, whether or not the other group is loaded: the "fruit_machine" spin files stay
// because "slot_machine" and "pinball" name them too.
void SoundList::removeDynamicSounds(const std::string& group) {
    eachDynamic(entries_, group, [&](const std::string& id, const SoundEntry& entry) {
        // Stops by id, so the same file started under an id of another group plays on.
        stop(id);
        if (!isNamedOutside(entries_, group, entry.file)) loaded_.erase(entry.file);
    });
}

void SoundList::pauseDynamicSounds(const std::string& group) const {
    // Common sounds such as "bg" are not touched and play on.
    eachDynamic(entries_, group, [&](const std::string& id, const SoundEntry&) { pause(id); });
}
void SoundList::resumeDynamicSounds(const std::string& group) const {
    eachDynamic(entries_, group, [&](const std::string& id, const SoundEntry&) { resume(id); });
}

// Null for an unknown id. The pointer leads into entries_, so do not keep it across init(), which
// replaces the table.
const SoundEntry* SoundList::getInfo(const std::string& id) const {
    const auto found = entries_.find(id);
    return found == entries_.end() ? nullptr : &found->second;
}

// Null in three cases: the id is unknown, its file is not loaded, or loading it failed. Nothing is
// loaded here.
Ref<Sound> SoundList::findSound(const std::string& id) const {
    const SoundEntry* entry = getInfo(id);
    const auto found = entry ? loaded_.find(entry->file) : loaded_.end();
    return found == loaded_.end() ? nullptr : found->second;
}

// Opens a file at most once while it stays in loaded_. Ids that name the same file share one
// sound, and the entry that comes first decides whether it is opened as music.
const Ref<Sound>& SoundList::load(const SoundEntry& entry) {
    // The place is taken before the file is opened, and a failure leaves null in it. A missing
    // file is therefore tried and logged once, not at every play(), until it is removed from
    // loaded_.
    const auto [place, isNew] = loaded_.try_emplace(entry.file);
    if (!isNew) return place->second;
    const std::string path = "assets/audios/" + entry.file;
    place->second = entry.isMusic ? openMusic(path) : loadSound(path);
    if (!place->second) logLine("missing or damaged sound: " + path);
    return place->second;
}

}  // namespace ruxi
