#include <gtest/gtest.h>

#include "damaged.h"
#include "engine/app/engine.h"
#include "engine/files/file.h"
#include "spare/capture/photo_library.h"
#include "spare/movie/movie_rect.h"

namespace ruxi::spare {
namespace {

struct SpareFuzzTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-spare-fuzz"}};
    // Another one in each repetition with --gtest_shuffle.
    Random random{static_cast<std::uint64_t>(testing::UnitTest::GetInstance()->random_seed())};
};

TEST_F(SpareFuzzTest, DamagedPhotosAreWholeOrNothing) {
    const std::string movie = readFile(sampleMovie, Folder::resource).value();
    const std::string png = readFile("assets/images/scene/common/close.png", Folder::resource).value();
    for (const std::string& whole : {png, movie.substr(0, jpegLength(movie).value())}) {
        ASSERT_TRUE(decodePhoto(whole, 50));
        for (int round = 0; round < 50; ++round) {
            const std::optional<RawPicture> photo = decodePhoto(damaged(whole, random), 50);
            if (!photo) continue;
            ASSERT_LE(std::max(photo->width, photo->height), 50);
            ASSERT_EQ(photo->rgba.size(), std::size_t{4} * photo->width * photo->height);
        }
    }
}

TEST_F(SpareFuzzTest, DamagedMoviesEnd) {
    const std::string whole = readFile(sampleMovie, Folder::resource).value();
    const std::string picture = whole.substr(0, jpegLength(whole).value());
    constexpr std::size_t head = 640;  // the sizes and tables, where damage does most
    for (int round = 0; round < 100; ++round) {
        std::string bytes = damaged(picture.substr(0, head), random) + picture.substr(head);
        bytes += damaged(picture, random);
        if (round % 2) bytes.resize(random.whole(0, static_cast<int>(bytes.size())));
        Movie movie(bytes, 25);
        for (int i = 0; i < 5; ++i) movie.advance(40);
        ASSERT_NE(movie.state(), Movie::State::active);
    }
}

}  // namespace
}  // namespace ruxi::spare
