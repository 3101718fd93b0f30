/*
 * Drives background music and sound effects on a headless engine, whose clock runs only when a
 * test advances it. Music is observed through channel 1, while effects are followed by the handles
 * that play() returns. The cases cover quick switching, handing music from one manager to another,
 * and loading and dropping groups.
 */
#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "lib/config/app.h"
#include "lib/media/sound_list.h"
#include "lib/media/sound_manager.h"
#include "lib/start/set_up.h"

namespace ruxi {

namespace {

struct MediaTest : testing::Test {
    // The body runs after the members below are built, so the engine already exists when the app
    // is set up.
    MediaTest() { EXPECT_TRUE(setUpApp({})); }
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-media"}};
    SoundManager sndMgr{{"fruit_machine"}};

    // The music switch of the home screen.
    void turnMusic(bool isOn) {
        app().config.music_state = isOn;
        isOn ? sndMgr.startCommonBg() : sndMgr.stopCommonBg();
    }
    double musicVolume() { return soundOn(1).volume(); }
};

TEST_F(MediaTest, MusicEndsAsTheSwitchSays) {
    turnMusic(true);
    engine.advance(3000);
    // The switch turns every 100 ms, so a new request can meet the previous one still under way;
    // the last one must decide the outcome.
    for (const bool isOn : {false, true, false, true}) {
        turnMusic(isOn);
        engine.advance(100);
    }
    engine.advance(3000);
    EXPECT_EQ(musicVolume(), 1);
    for (const bool isOn : {false, true, false}) {
        turnMusic(isOn);
        engine.advance(100);
    }
    EXPECT_FALSE(SoundLoader.isPlaying("bg"));
    // Fading and restoring must not bring back music that is switched off, so channel 1 stays
    // empty.
    sndMgr.fadeCommonBg();
    sndMgr.restoreCommonBg();
    EXPECT_FALSE(soundOn(1));
}

TEST_F(MediaTest, MusicGoesOnFromScreenToScreenAndSoftlyWhileAChildDraws) {
    sndMgr.startCommonBg();
    const SoundPlay music = soundOn(1);
    engine.advance(100);
    SoundManager drawing;
    drawing.startCommonBg();
    drawing.fadeCommonBg();
    // Starting from a second manager keeps the running play, so the music does not begin again
    // with a new screen.
    EXPECT_EQ(soundOn(1), music);
    engine.advance(600);
    EXPECT_DOUBLE_EQ(musicVolume(), 0.15);
    drawing.restoreCommonBg();
    engine.advance(600);
    EXPECT_DOUBLE_EQ(musicVolume(), 1);
}

TEST_F(MediaTest, GroupsShareTheirFilesAndLeaveThemToOthers) {
    // A known sound that is not loaded gives an empty play, not an error.
    EXPECT_FALSE(SoundLoader.play("slot_machine_spin1"));
    EXPECT_FALSE(SoundLoader.play("fruit_machine_oil"));
    sndMgr.init();
    // The manager was given fruit_machine alone, yet its init() makes this slot_machine sound
    // playable as well.
    const SoundPlay spin = SoundLoader.play("slot_machine_spin1"),
                    oil = SoundLoader.play("fruit_machine_oil");
    EXPECT_TRUE(spin && oil);
    // The empty result comes from oil still running.
    EXPECT_FALSE(SoundLoader.playIfNotPlaying("fruit_machine_oil"));
    sndMgr.destroy();
    EXPECT_FALSE(oil.isActive());
    EXPECT_TRUE(spin.isActive());  // another group's play
    EXPECT_FALSE(SoundLoader.findSound("fruit_machine_oil"));
    EXPECT_TRUE(SoundLoader.findSound("pinball_spin1"));
}

TEST_F(MediaTest, AnAddedSoundPlaysOnceItIsLoadedAndGoesWithItsGroup) {
    SoundLoader.addAudioSource("garden_snip", {"car/jump.mp3", 0.5});
    // The duration cuts the file off at 100 ms, so the play is over when 200 ms have passed.
    SoundLoader.addAudioSource("garden_hum", {.file = "bg.mp3", .duration = 100});
    SoundLoader.load("garden_hum");
    const SoundPlay hum = SoundLoader.play("garden_hum");
    EXPECT_TRUE(hum.isActive());
    engine.advance(200);
    EXPECT_FALSE(hum.isActive());
    EXPECT_FALSE(SoundLoader.play("garden_snip"));
    SoundLoader.load("garden_snip");
    const SoundPlay snip = SoundLoader.play("garden_snip");
    EXPECT_EQ(snip.volume(), 0.5);
    // The group is named by the part before the underscore; removing it also stops a play in
    // progress.
    SoundLoader.removeDynamicSounds("garden");
    EXPECT_FALSE(snip.isActive());
    SoundLoader.loadSounds();
    EXPECT_TRUE(SoundLoader.findSound("paging") && !SoundLoader.findSound("gallery_camera"));
}

TEST_F(MediaTest, SoundsHaveTheirOwnLoudnessAndKeepOffTheChannelsOfMusic) {
    SoundLoader.dynamicLoadSounds("draw");
    const SoundPlay moving = SoundLoader.play("draw_moving");
    EXPECT_DOUBLE_EQ(moving.volume(), 0.2);
    EXPECT_GT(moving.channel(), 2);
    EXPECT_DOUBLE_EQ(SoundLoader.play("draw_moving", {.volume = 0.5}).volume(), 0.5);
    // Unlike a sound that is merely not loaded, an unknown name is an error.
    EXPECT_THROW(SoundLoader.play("nothing"), ProgramError);
}

}  // namespace

}  // namespace ruxi
