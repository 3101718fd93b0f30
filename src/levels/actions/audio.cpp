/*
 * Plays and stops sounds for two actions, audio and audio_bg, which share a schema with different
 * defaults and a check that the sound is there. An effect is started at once. Music replaces what
 * plays on channel 2: the old piece fades while a record in the root context holds the new one,
 * and a timer starts it afterwards. The music setting is read when music is asked for and again
 * when the timer fires, while stopping works without it.
 */
#include "levels/actions/action_table.h"
#include "levels/runtime/helper.h"
#include "lib/config/app.h"
#include "lib/media/sound_list.h"

namespace ruxi::levels {

namespace {

constexpr int musicChannel = 2;
constexpr double silenceBetweenMusic = 100;

void checkSound(const Values& items, const Ref<DisplayObject>& target) {
    const std::string name = items["name"].toText();
    const SoundEntry* entry = SoundLoader.getInfo(name);
    if (entry && (entry->isCommon || SoundLoader.findSound(name))) return;
    throw ProgramError("audio " + name + " not existed or not loaded. In " + levelNameOf(target) + " (" +
                       uniqueNameOf(target) + ")");
}

// The entry is used without a test, so the name must be one that checkSound accepts. An entry
// volume of 0.5 with an action volume of 2 gives 1.
SoundOptions optionsOf(const Action& action, std::optional<int> channel) {
    return {.channel = channel,
            .loops = std::max(static_cast<int>(action.number("loops")), endlessLoops),
            .volume = SoundLoader.getInfo(action.text("name"))->volume * action.number("volume"),
            .fadeIn = action.number("fadein")};
}

void end(const SoundPlay& play, double fadeOut) {
    fadeOut > 0 ? play.fadeOut(fadeOut) : play.stop();
}

void stopSound(const Action& action) {
    for (const SoundPlay& play : SoundLoader.plays(action.text("name"))) end(play, action.number("fadeout"));
}

void playEffect(LevelContext&, Action& action) {
    if (action.flag("stop")) return stopSound(action);
    const bool isMusic = action.number("channel") == musicChannel;
    if (isMusic && !app().config.music_state) return;
    SoundLoader.play(action.text("name"),
                     optionsOf(action, isMusic ? std::optional(musicChannel) : std::nullopt));
}

// The music that waits for the one before to fade. There is one for a level and all its sub-levels.
struct NextMusic : LevelPart {
    static constexpr const char* key = "next music";
    std::string name;
    SoundOptions options;
    Ref<Timer> timer;

    // The timer's callback holds this record and the record holds the timer; emptying the field
    // breaks that ring.
    void removeSelf() override {
        if (timer) std::exchange(timer, {})->cancel();
    }
};

void playMusic(LevelContext& ctx, Action& action) {
    LevelContext& root = ctx.root();
    const std::string name = action.text("name");
    Ref<NextMusic> next = root.enterFrames.find<NextMusic>(NextMusic::key);
    if (action.flag("stop")) {
        if (next && next->name == name) root.enterFrames.remove(next.get());
        return stopSound(action);
    }
    if (!app().config.music_state) return;

    const SoundOptions options = optionsOf(action, static_cast<int>(action.number("channel")));
    if (!next) {
        const SoundPlay playing = soundOn(musicChannel);
        if (!playing.isActive()) return void(SoundLoader.play(name, options));
        if (std::ranges::count(SoundLoader.plays(name), playing) > 0) return;

        end(playing, action.number("fadeout"));
        next = new NextMusic;
        root.enterFrames.add(next, NextMusic::key);
        // With the default fadeout of 500 the wait is 600. The name is read when the timer fires,
        // not now.
        next->timer = root.timerMgr.setTimeout(action.number("fadeout") + silenceBetweenMusic, [&root, next] {
            // The music may have been switched off meanwhile, in a pause.
            if (app().config.music_state) SoundLoader.playIfNotPlaying(next->name, next->options);
            root.enterFrames.remove(next.get());
        });
    }
    // A request during the wait replaces the name and options but keeps the timer: with A fading
    // and B waiting, C takes B's place and starts at B's time.
    next->name = name;
    next->options = options;
}

// The channel default of -1 for audio is not channel 2, so playEffect passes no channel on.
Schema soundSchema(int loops, int fadeIn, int fadeOut, int channel) {
    return {textProperty("name", {}).required(),
            numberProperty("volume", 1, 0, 2),
            numberProperty("loops", loops, -10000, 10000),
            numberProperty("fadein", fadeIn, 0, 100000),
            numberProperty("fadeout", fadeOut, 0, 100000),
            numberProperty("channel", channel, 2, 30),
            flagProperty("stop", false)};
}

}  // namespace

ActionTypes audioActions() {
    return {
        {"audio", Listed::inVocabulary, soundSchema(0, 0, 0, -1), runs(playEffect), checkSound},
        {"audio_bg", Listed::inVocabulary, soundSchema(endlessLoops, 1000, 500, musicChannel),
         runs(playMusic), checkSound},
    };
}

}  // namespace ruxi::levels
