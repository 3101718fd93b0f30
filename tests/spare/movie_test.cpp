/*
 * Plays movies made of JPEG pictures set one after another and counts how often the shown picture
 * changes while the headless engine ticks. Damaged movies are put together from the sample's first
 * picture. Each stop is recorded with whether the movie was completed, so a test can check both
 * how it ended and that it was told once.
 */
#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/files/file.h"
#include "spare/movie/movie_rect.h"

namespace ruxi::spare {
namespace {

struct MovieTest : testing::Test {
    // The order of the members matters: the engine must run before the sample is read, and the
    // first picture is cut from the whole.
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-movie"}};
    const std::string whole = readFile(sampleMovie, Folder::resource).value();
    const std::string first = whole.substr(0, jpegLength(whole).value());
    std::vector<bool> stops;  // whether each was completed

    Ref<MovieRect> open(MovieOptions options) {
        options.width = options.height = 100;
        options.listener = [this](MovieStopped event) { stops.push_back(event.completed); };
        return create<MovieRect>(options);
    }
    // How often the picture changes in that many ticks.
    int changesIn(const MovieRect& movie, int ticks) {
        int changes = 0;
        for (int i = 0; i < ticks; ++i) {
            const Picture before = movie.fill.picture;
            engine.tick();
            // Losing the picture at the end is not counted as a change.
            changes += movie.fill.picture && movie.fill.picture != before;
        }
        return changes;
    }
};

TEST_F(MovieTest, ShowsEachPictureOnceAndLetsGoAtTheEnd) {
    const Ref<MovieRect> movie = open({.filename = sampleMovie});
    EXPECT_EQ(movie->fill.picture.texture->pixelWidth(), 576);
    EXPECT_EQ(changesIn(*movie, 10), 0);
    movie->play();
    // A second call must not speed up the movie, which the count below would show.
    movie->play();
    EXPECT_EQ(changesIn(*movie, 61), 25);
    movie->pause();
    // The pause holds through the reset, and the movie goes on from where it was: the first
    // picture with 25 and 24 changes makes 50.
    movie->reset();
    EXPECT_EQ(changesIn(*movie, 100), 0);
    movie->play();
    EXPECT_EQ(changesIn(*movie, 59), 24);
    EXPECT_TRUE(stops.empty());
    // The last picture is shown for its time before the stop is reported and the picture let go.
    engine.advance(50);
    EXPECT_EQ(stops, std::vector{true});
    EXPECT_FALSE(movie->fill.picture);
    movie->play();
    EXPECT_FALSE(movie->isPlaying());
}

TEST_F(MovieTest, ALoopRunsUntilItIsStoppedAndMayKeepItsPicture) {
    const Ref<MovieRect> movie = open({.filename = sampleMovie, .fps = 500, .loop = true, .preserve = true});
    movie->play();
    // At 500 pictures a second nearly every tick has to bring a new one.
    EXPECT_GT(changesIn(*movie, 40), 30);
    movie->stop();
    // Neither a second stop nor a later play has any effect, so there is one report only.
    movie->stop();
    movie->play();
    EXPECT_EQ(changesIn(*movie, 10), 0);
    EXPECT_EQ(stops, std::vector{false});
    EXPECT_TRUE(movie->fill.picture);
}

TEST_F(MovieTest, ADamagedMovieEndsThereAndDoesNotLoop) {
    const struct {
        const char* name;
        std::optional<std::string> bytes;
        // Opening already shows the first picture, so two good pictures make one change. Playing
        // ends at the damage even when a good picture follows it, and despite the loop.
        int changes;
    } cases[] = {
        {"missing", std::nullopt, 0},
        {"empty", "", 0},
        {"cut", first + first + first.substr(0, 900), 1},
        {"cut-and-continued", first + first.substr(0, 900) + first, 0},
        {"undecodable", first + first + "\xff\xd8\xff\xd9" + first, 1},
    };
    for (const auto& [name, bytes, changes] : cases) {
        SCOPED_TRACE(name);
        stops.clear();
        if (bytes) writeFile(name, *bytes, Folder::temporary);
        const Ref<MovieRect> movie = open({.filename = name, .baseDir = Folder::temporary, .loop = true});
        movie->play();
        EXPECT_EQ(changesIn(*movie, 20), changes);
        EXPECT_EQ(stops, std::vector{false});
    }
}

TEST_F(MovieTest, AThumbnailInsideAPictureDoesNotEndIt) {
    // The length is given because the literal contains a zero byte, which would otherwise end the
    // string.
    const std::string segment("\xff\xe1\x00\x06\xff\xd8\xff\xd9", 8);
    const std::string picture = first.substr(0, 2) + segment + first.substr(2);
    EXPECT_EQ(jpegLength(picture + first), picture.size());
}

TEST_F(MovieTest, ItsListenerMayRemoveIt) {
    const int objects = RefCounted::liveObjects();
    MovieRect* movie = nullptr;
    // A plain pointer is kept, since a Ref held here would keep the object alive and spoil the
    // final count.
    movie = create<MovieRect>({.filename = "missing", .listener = [&] { movie->removeSelf(); }}).get();
    movie->play();
    engine.advance(50);
    EXPECT_EQ(RefCounted::liveObjects(), objects);
}

}  // namespace
}  // namespace ruxi::spare
