/*
 * Writes generated WAV files, plays them in a headless engine and measures the samples that come
 * out. Sound time passes only in listen(), which ticks the engine and collects the left channel,
 * so a test sets something up, listens for some milliseconds and judges what it got. Callbacks set
 * by told() gather in ends. Most checks rest on the sine's known loudness, its 45 periods in 100
 * ms and its largest step between samples.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <string>
#include <vector>

#include "engine/app/engine.h"
#include "engine/base/error.h"
#include "engine/files/file.h"
#include "engine/sound/sound_data.h"
#include "engine/sound/sounds.h"

namespace ruxi {
namespace {

constexpr int rate = 44100;
constexpr double loudness = 0.5;
// 100 ms are 4410 samples, exactly 45 periods, so the 200 ms file ends where its start goes on and
// can loop without a step.
constexpr double period = 98;  // samples: 450 Hz, so that every 100 ms fit together

// A WAV file with one channel of 16 bits.
std::string wavFile(const std::vector<double>& samples) {
    std::string bytes;
    // Writes the lowest byte first. A negative sample arrives as its 32-bit two's complement,
    // whose lower two bytes are the 16-bit value.
    const auto put = [&](std::uint32_t value, int count) {
        for (int i = 0; i < count; ++i) bytes += static_cast<char>(value >> 8 * i);
    };
    const auto size = static_cast<std::uint32_t>(samples.size() * 2);
    bytes += "RIFF";
    // The 36 are the header bytes that follow this field: 4 for WAVE, 24 for the format and 8 for
    // the head of the data.
    put(36 + size, 4);
    bytes += "WAVEfmt ";
    // The byte rate and the frame size follow from one channel of two bytes and have to change
    // along with it.
    put(16, 4), put(1, 2), put(1, 2), put(rate, 4), put(rate * 2, 4), put(2, 2), put(16, 2);
    bytes += "data";
    put(size, 4);
    for (const double sample : samples) put(static_cast<std::uint32_t>(std::lround(sample * 32767)), 2);
    return bytes;
}

double sineAt(std::size_t i) {
    return loudness * std::sin(2 * std::numbers::pi * static_cast<double>(i) / period);
}

std::string sineFile(double milliseconds) {
    std::vector<double> samples(static_cast<std::size_t>(milliseconds * rate / 1000));
    for (std::size_t i = 0; i < samples.size(); ++i) samples[i] = sineAt(i);
    return wavFile(samples);
}

class SoundTest : public testing::Test {
  protected:
    // Loads the same file both ways, as a sound and as music, so that tests can hold both to the
    // same result. With two channels reserved, a play without a number starts at channel 3.
    SoundTest() {
        EXPECT_TRUE(writeFile("sine.wav", sineFile(200)));
        sine = loadSound("sine.wav", Folder::documents);
        music = openMusic("sine.wav", Folder::documents);
        reserveChannels(2);
    }

    // Lets time pass and returns what there was to hear.
    std::vector<float> listen(double milliseconds) {
        std::vector<float> heard;
        // Time goes in ticks of 1/60 s: 200 ms are 12 ticks and 50 ms are 3. Lengths that are no
        // whole number of ticks are rounded.
        for (int ticks = static_cast<int>(std::lround(milliseconds * 60 / 1000)); ticks > 0; --ticks) {
            engine.tick();
            for (const SoundFrame& frame : soundOfTick()) heard.push_back(frame.left);
        }
        return heard;
    }

    // Overwrites any onComplete in the options, so that the end is recorded in ends.
    SoundOptions told(SoundOptions options = {}) {
        options.onComplete = [this](const SoundEnd& end) { ends.push_back(end); };
        return options;
    }

    // Declared before the sounds, so that it exists when the constructor loads them and outlives
    // them on destruction.
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-sound"}};
    Ref<Sound> sine, music;
    std::vector<SoundEnd> ends;
};

// Times count from the start of the given samples, not from the start of the play; toMs itself is
// left out.
double loudest(const std::vector<float>& heard, double fromMs = 0, double toMs = 1e9) {
    double most = 0;
    for (std::size_t i = 0; i < heard.size(); ++i) {
        const double time = 1000.0 * static_cast<double>(i) / rate;
        if (time >= fromMs && time < toMs) most = std::max(most, std::abs(double{heard[i]}));
    }
    return most;
}

// Counts the steps from below zero to zero or above, one for each period. A sine's very first
// start has no sample before it and is not counted, hence the tolerance of 1 in the tests.
int rises(const std::vector<float>& heard) {
    int count = 0;
    for (std::size_t i = 1; i < heard.size(); ++i) count += heard[i - 1] < 0 && heard[i] >= 0;
    return count;
}

// The largest step from one sample to the next. A click stands out far above the
// sine's own.
double steepest(const std::vector<float>& heard) {
    double most = 0;
    for (std::size_t i = 1; i < heard.size(); ++i)
        most = std::max(most, std::abs(double{heard[i]} - heard[i - 1]));
    return most;
}
// The sine's slope where it crosses zero, 0.5 * 2 * pi / 98, about 0.032 per sample.
const double ownStep = loudness * 2 * std::numbers::pi / period;

TEST_F(SoundTest, PlaysEverySampleAndTellsTheEndInItsTick) {
    EXPECT_DOUBLE_EQ(sine->duration(), 200);
    const SoundPlay play = sine->play(told({.volume = 0.5}));
    // As long as the sound itself, so the end has to be reported within the last of these ticks; a
    // second listen shows that it is told once.
    const auto heard = listen(200);
    for (std::size_t i = 0; i < heard.size(); ++i) ASSERT_NEAR(heard[i], 0.5 * sineAt(i), 1e-4) << i;
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_EQ(ends[0].play, play);
    EXPECT_EQ(ends[0].channel, 3) << "the first that is not reserved";
    EXPECT_TRUE(ends[0].completed);
    EXPECT_FALSE(play.isActive());
    EXPECT_EQ(loudest(listen(100)), 0);
    EXPECT_EQ(ends.size(), 1u);
}

TEST_F(SoundTest, PitchTwoDoublesTheFrequencyAndHalvesTheTime) {
    const SoundPlay play = sine->play(told());
    play.setPitch(2);
    // At double pitch 200 ms pass in 100 ms, with the same 90 periods.
    EXPECT_NEAR(rises(listen(100)), 90, 1);
    EXPECT_EQ(ends.size(), 1u);
}

TEST_F(SoundTest, LoopsWithoutGapOrClick) {
    for (const Ref<Sound>& sound : {sine, music}) {
        // Two loops come on top of the first pass: three times 200 ms, 270 periods.
        const SoundPlay play = sound->play(told({.loops = 2}));
        const auto heard = listen(600);
        EXPECT_NEAR(rises(heard), 270, 1);
        EXPECT_LT(steepest(heard), ownStep * 1.01);
        EXPECT_FALSE(play.isActive());
    }
    EXPECT_EQ(ends.size(), 2u);
}

TEST_F(SoundTest, ChangesNeverClick) {
    const SoundPlay play = music->play({.loops = endlessLoops});
    auto heard = listen(50);
    // Makes one change and appends the next 50 ms, so that the seam between before and after is
    // measured too.
    const auto then = [&](auto change) {
        change();
        const auto more = listen(50);
        heard.insert(heard.end(), more.begin(), more.end());
    };
    // Playback stands at 22.5 periods, near zero, and the target lies an eighth into a period, at
    // about 0.35. A bare jump would be eleven times the sine's own step.
    then([&] { play.seek(102.5); });
    then([&] { play.setVolume(0.1); });
    then([&] { play.setVolume(1); });
    then([&] { play.setPitch(0.7); });
    then([&] { play.pause(); });
    then([&] { play.resume(); });
    then([&] { setMasterVolume(0.2); });
    then([&] { setMasterVolume(1); });
    then([&] { sine->play({.channel = play.channel(), .loops = 5}); });
    then([&] { stopSounds(); });
    EXPECT_LT(steepest(heard), ownStep * 1.5);
    // The stop comes at 500 ms, after the first 50 ms and nine changes, and may take 10 ms to die
    // away.
    EXPECT_EQ(loudest(heard, 510), 0);
}

TEST_F(SoundTest, ManyAtOnceDoNotClip) {
    sine->play();
    EXPECT_NEAR(loudest(listen(50)), loudness, 1e-3);
    // Four plays together must come near full scale but not pass 1.
    for (int i = 0; i < 3; ++i) sine->play();
    EXPECT_GT(loudest(listen(50)), 0.9);
    EXPECT_LE(loudest(listen(50)), 1);
}

TEST_F(SoundTest, ALaterFadeReplacesAnEarlierOne) {
    const SoundPlay play = music->play({.channel = 1, .loops = endlessLoops, .fadeIn = 2000});
    // The new fade starts from the volume reached so far, almost 0, not from the target of the
    // fade-in: halfway, at 250 ms, it is at 0.075. Afterwards the older fade must not pull the
    // volume on towards its own end.
    soundOn(1).fade(500, 0.15);
    const auto heard = listen(3000);
    EXPECT_LT(loudest(heard, 0, 50), loudness * 0.02);
    EXPECT_NEAR(loudest(heard, 240, 260), loudness * 0.075, loudness * 0.005);
    EXPECT_NEAR(loudest(heard, 480, 520), loudness * 0.15, 1e-4);
    EXPECT_NEAR(loudest(heard, 520), loudness * 0.15, 1e-4);
    EXPECT_DOUBLE_EQ(play.volume(), 0.15);
    // Fading to 0 is only a volume; ending the play takes fadeOut().
    play.fade(500, 0);
    listen(1000);
    EXPECT_TRUE(play.isActive()) << "silent, but playing on";
}

TEST_F(SoundTest, AFadeOutEndsThePlayAtOnceAndTheSoundInTime) {
    const SoundPlay old = sine->play(told({.channel = 1, .loops = endlessLoops}));
    listen(300);
    // The handle and the channel are free at once and the end is reported, while the sound itself
    // goes on fading for 500 ms. The second listen starts 100 ms into the fade, so its silence
    // begins at 400.
    old.fadeOut(500);
    EXPECT_FALSE(old.isActive());
    EXPECT_FALSE(soundOn(1));
    auto heard = listen(100);
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_TRUE(ends[0].completed) << "one full length was played";
    EXPECT_GT(loudest(heard, 80), loudness * 0.75);
    heard = listen(500);
    EXPECT_GT(loudest(heard, 380, 400), 0);
    EXPECT_EQ(loudest(heard, 400), 0);
}

TEST_F(SoundTest, SeeksToTheSampleWhilePlayingAndPaused) {
    std::vector<double> ramp(rate / 2);  // tells its place by its height
    // The ramp lasts 500 ms, so 400 ms stands at 0.8 and 50 ms later it is at 0.9.
    for (std::size_t i = 0; i < ramp.size(); ++i)
        ramp[i] = static_cast<double>(i) / static_cast<double>(ramp.size());
    writeFile("ramp.wav", wavFile(ramp));
    for (const auto& sound :
         {loadSound("ramp.wav", Folder::documents), openMusic("ramp.wav", Folder::documents)}) {
        const SoundPlay play = sound->play(told());
        listen(50);
        play.seek(400);
        EXPECT_NEAR(listen(50).back(), 0.9, 1e-4);
        play.pause();
        listen(1000);
        // Seeking must not resume a paused play. After resume() the sound goes on from 100 ms and
        // reaches 0.3 at 150.
        play.seek(100);
        EXPECT_EQ(loudest(listen(50)), 0);
        EXPECT_TRUE(play.isActive());
        play.resume();
        EXPECT_NEAR(listen(50).back(), 0.3, 1e-4);
        ends.clear();
        // From 150 ms exactly 350 are left.
        listen(350);
        EXPECT_EQ(ends.size(), 1u);
    }
}

TEST_F(SoundTest, AnOldHandleNeverTouchesANewerSound) {
    const SoundPlay old = sine->play(told({.channel = 1, .loops = endlessLoops}));
    listen(500);
    // Takes channel 1 over from the endless play. From here on, calls through old must do nothing:
    // at pitch 2 there would be 90 rises instead of 45.
    const SoundPlay next = sine->play({.channel = 1, .loops = endlessLoops});
    old.setVolume(0);
    old.setPitch(2);
    old.stop();
    const auto heard = listen(100);
    EXPECT_TRUE(next.isActive());
    EXPECT_NEAR(loudest(heard, 50), loudness, 1e-3);
    EXPECT_NEAR(rises(heard), 45, 1);
    ASSERT_EQ(ends.size(), 1u);
    // More than two lengths were heard, yet a takeover counts as cut short, unlike fadeOut().
    EXPECT_FALSE(ends[0].completed) << "taken over";
}

TEST_F(SoundTest, ReservedChannelsAreTakenByNumberOnly) {
    // Fills channels 3 to 32. The next play finds none free and gives an empty handle, since it
    // may not fall back on reserved ones.
    for (int i = 3; i <= 32; ++i) EXPECT_EQ(sine->play(told()).channel(), i);
    EXPECT_FALSE(sine->play(told()));
    EXPECT_TRUE(sine->play(told({.channel = 2})));
    EXPECT_THROW(sine->play({.channel = 33}), ProgramError);
    // The channels listed are the ones spared.
    stopSounds({2, 5});
    for (int i = 1; i <= 32; ++i) EXPECT_EQ(soundOn(i).isActive(), i == 2 || i == 5) << i;
    listen(200);
    // 30 plays chosen by the engine and the one on channel 2.
    EXPECT_EQ(ends.size(), 31u) << "a play without a channel never calls back";
}

TEST_F(SoundTest, StopsAfterItsDurationAndWithItsSound) {
    // The duration ends even an endless play, and such an end is not a completed one.
    sine->play(told({.loops = endlessLoops, .duration = 100}));
    EXPECT_EQ(loudest(listen(200), 110), 0);
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_FALSE(ends[0].completed);
    const SoundPlay play = sine->play(told({.loops = endlessLoops}));
    sine->dispose();
    EXPECT_FALSE(play.isActive());
    EXPECT_FALSE(sine->play());
}

TEST_F(SoundTest, BrokenFilesAreNoSounds) {
    writeFile("broken.mp3", "no sound at all");
    writeFile("empty.wav", wavFile({}));
    // Nothing to decode, no samples, or a path out of the folder: each gives an empty Ref.
    for (const char* name : {"missing.mp3", "broken.mp3", "empty.wav", "../sine.wav"}) {
        EXPECT_FALSE(loadSound(name, Folder::documents)) << name;
        EXPECT_FALSE(openMusic(name, Folder::documents)) << name;
    }
    std::string cut = sineFile(200);
    // The header still promises the full length while half the bytes are gone. It must open all
    // the same and report its end once.
    cut.resize(cut.size() / 2);
    writeFile("cut.wav", cut);
    const Ref<Sound> sound = openMusic("cut.wav", Folder::documents);
    ASSERT_TRUE(sound);
    sound->play(told());
    listen(200);
    EXPECT_EQ(ends.size(), 1u);
}

}  // namespace
}  // namespace ruxi
