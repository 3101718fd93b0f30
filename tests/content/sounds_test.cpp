/*
 * Makes sounds from small JSON recipes and judges the finished files. A test hands a recipe to the
 * fixture, which writes it as the one entry of sounds.json, takes the first job that soundJobs
 * returns and runs it. The test then reads the output back as samples or raw bytes, or looks at
 * the text of the error. The folder is shared by the tests, and each recipe overwrites the one
 * before.
 */
#include "sounds.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>

#include "sound_file.h"

namespace {

namespace fs = std::filesystem;

class Sounds : public testing::Test {
  protected:
    Sounds() { fs::create_directories(m_folder / "sounds"); }

    // Makes the one sound of this recipe.
    fs::path make(const std::string& recipe) {
        // The stream is a temporary that closes at the end of this statement, so the recipe is on
        // disk before soundJobs is called.
        std::ofstream(m_folder / "sounds/sounds.json") << "{ \"test\": " << recipe << " }";
        const content::Job job = content::soundJobs(m_folder, m_folder).at(0);
        job.run();
        return job.outputs.at(0);
    }

    // The reason why it cannot be made.
    std::string fault(const std::string& recipe) {
        try {
            make(recipe);
        } catch (const std::runtime_error& error) {
            return error.what();
        }
        // No expected reason is part of this word, so a faulty recipe that is accepted fails its
        // test.
        return "none";
    }

    const fs::path m_folder = testing::TempDir();
};

std::string bytes(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

// Coding must neither lengthen a sound nor delay what is in it: loops and rhythms depend on both.
TEST_F(Sounds, KeepLengthAndTimingInBothFormats) {
    for (const std::string ending : {"mp3", "wav"}) {
        const fs::path file = make(R"({ "to": "a/knock.)" + ending + R"(", "ms": 1437, "play": [
            { "wood": "E4" }, { "wood": "E4", "at": 700 } ] })");
        const std::vector<float> samples = content::readSound(file);
        // 1437 ms at 44100 samples a second are 63371.7 samples, rounded up to 63372.
        ASSERT_EQ(samples.size(), 63372u) << ending;
        const auto loud = [](float x) { return std::abs(x) > 0.05; };
        // Starts at sample 20000, about 454 ms in, so that the first knock is skipped. The second
        // is due at 700 ms, which is sample 30870.
        const auto second = std::find_if(samples.begin() + 20000, samples.end(), loud) - samples.begin();
        EXPECT_NEAR(second / 44.1, 700, 1) << ending;
        EXPECT_NEAR(content::measureSound(samples).loudest, -18, 1.5) << ending;
    }
}

TEST_F(Sounds, ComeOutTheSameEveryTime) {
    const std::string recipe = R"({ "to": "rustle.mp3", "ms": 500, "play": [
        { "paper": [600, 2000], "grain": 700, "times": 4, "every": 90, "vary": 0.5 } ] })";
    // The second run writes the same file again, so the first bytes are copied out before it.
    const std::string first = bytes(make(recipe));
    EXPECT_FALSE(first.empty());
    EXPECT_EQ(first, bytes(make(recipe)));
}

// A tone that rings past the end of a loop goes on at its start.
TEST_F(Sounds, RingOnAcrossTheSeamOfALoop) {
    const std::vector<float> samples = content::readSound(
        make(R"({ "to": "loop.wav", "ms": 2000, "loop": true, "play": [ { "box": "C4", "at": 1800 } ] })"));
    // 4410 samples are the first 100 ms. The only tone starts at 1800 ms, so what sounds here has
    // come round from the end.
    EXPECT_GT(content::measureSound({samples.begin(), samples.begin() + 4410}).loudest, -40);
}

TEST_F(Sounds, FaultsAreNamedAndLeaveNoFile) {
    // A part of a recipe, and a text that its error must contain.
    const std::pair<const char*, const char*> cases[] = {
        {R"("play": [ { "wood": "H4" } ])", "\"H4\""},
        {R"("play": [ { "wood": "C4", "gian": 2 } ])", "\"gian\""},
        {R"("play": [ { "wood": "C4", "at": 300 } ])", "starts with silence"},
        {R"("play": [ { "drop": [400, 400], "ms": 900 } ])", "cut off"},
        {R"("play": [ { "drop": [6000, 7000], "ms": 400 } ])", "shrill"},
        {R"("play": [ { "wood": "C5", "ms": 8 } ])", "loudness"},
        {R"("loop": [100, 333], "play": [ { "drop": [200, 600], "ms": 500, "out": 20 } ])", "clicks"},
        {R"("loop": true, "even": [0, 500], "play": [ { "box": "C4" } ])", "uneven"},
    };
    for (const auto& [recipe, reason] : cases) {
        const std::string said = fault(R"({ "to": "bad.wav", "ms": 500, )" + std::string(recipe) + " }");
        EXPECT_NE(said.find(reason), std::string::npos) << recipe << ": " << said;
        EXPECT_FALSE(fs::exists(m_folder / "assets/audios/bad.wav")) << recipe;
    }
}

}  // namespace
