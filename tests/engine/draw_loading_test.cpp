/*
 * Checks the loading of many pictures at once, the reports about lost and damaged ones, and two
 * helpers, smallerCopies and EarlyWork. The picture tests paint each texture into a column of its
 * own, so one rendered row tells whether each was there in time and in its place. The last test
 * holds the only worker busy by hand, so as to stop it while other work may still be waiting.
 */
#include <atomic>
#include <fstream>
#include <thread>

#include "engine/base/error.h"
#include "engine/draw/smaller_copies.h"
#include "engine/draw_fixture.h"
#include "engine/files/early_work.h"
#include "files_fixture.h"
#include "test_run.h"

namespace ruxi {
namespace {

std::string pngOf(int side, unsigned char grey) {
    std::vector<unsigned char> rgba(std::size_t{4} * side * side, grey);
    // Only alpha is overwritten, so even grey 0 is opaque.
    for (std::size_t i = 3; i < rgba.size(); i += 4) rgba[i] = 255;
    return *encodePng({side, side, rgba});
}

class LoadingTest : public FilesTest {
  protected:
    // The setting is not part of the test object, so it is turned off here, which also happens
    // after a failed check.
    ~LoadingTest() override { loadPicturesAhead(false); }

    // A screen with more pictures than there are workers, each in a column of its own.
    static Pixels shown(const std::vector<Ref<Texture>>& textures) {
        return painted(static_cast<int>(textures.size()), 1, [&](Painter& painter) {
            for (double x = 0; const Ref<Texture>& texture : textures) {
                painter.box(Picture(texture), {}, {x, 0, x + 1, 1});
                ++x;
            }
        });
    }
};

TEST_F(LoadingTest, ManyPicturesAreThereAtTheFirstDrawing) {
    constexpr int count = 60;
    for (int i = 0; i < count; ++i)
        writeFile(std::to_string(i) + ".png", pngOf(i % 2 ? 1 : 300, static_cast<unsigned char>(4 * i)));
    for (const bool isAhead : {false, true}) {
        loadPicturesAhead(isAhead);
        std::vector<Ref<Texture>> textures;
        for (int i = 0; i < count; ++i)
            textures.push_back(loadTexture(std::to_string(i) + ".png", Folder::documents));
        textures.erase(textures.begin());  // one that nobody needs any more
        const Pixels picture = shown(textures);
        // With number 0 erased, picture i stands in column i - 1: for i = 25, byte 96 must be 100.
        // The largest grey, 4 * 59 = 236, fits a byte, so no two pictures look alike.
        for (int i = 1; i < count; ++i) EXPECT_EQ(picture.rgba[4 * (i - 1)], 4 * i) << i << isAhead;
    }
}

TEST_F(LoadingTest, LostOnesAreLoggedInTheOrderOfTheScreen) {
    std::string expected;
    std::vector<Ref<Texture>> textures;
    for (int i = 0; i < 20; ++i) {
        textures.push_back(loadTexture("lost " + std::to_string(i)));
        expected += "missing picture: lost " + std::to_string(i) + "\n";
    }
    // The capture begins after the loading, so the lines must be written no earlier than the
    // drawing.
    testing::internal::CaptureStderr();
    shown(textures);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), expected);
}

TEST_F(LoadingTest, ADamagedResourceIsAnErrorThatNamesIt) {
    expectUnhandledErrors();
    std::string heard, reported;
    setDamagedPictureListener([&](const std::string& path) { heard = path; });
    // heard is read at the moment the error arrives, so the expected text also shows that the
    // other listener was called first.
    setErrorListener([&](const ErrorEvent& error) { reported = heard + " / " + error.message; });
    // The stream is a temporary that closes at the end of this statement, so the file is complete
    // before it is loaded.
    std::ofstream(root / "resource" / "half.png") << pngOf(8, 9).substr(0, 40);
    EXPECT_TRUE(loadTexture("half.png")->isBroken());
    EXPECT_EQ(reported, "half.png / damaged picture: half.png");
    setErrorListener(nullptr);
    setDamagedPictureListener(nullptr);
}

// The mean of a picture stays, whatever its shape, and so does a slope.
TEST(SmallerCopiesTest, TheyShowTheSamePicture) {
    for (const auto& [width, height] : {std::pair(8, 8), {37, 5}, {1, 9}, {100, 63}}) {
        RawPicture slope{width, height, {}};
        for (int i = 0; i < width * height; ++i)
            for (const int value : {255 * (i % width) / width, 255 * (i / width) / height, 77, 255})
                slope.rgba.push_back(static_cast<char>(value));
        const SmallerCopies copies = smallerCopies(slope);
        for (int w = width, h = height; const RawPicture& copy : copies) {
            // Each copy halves the one before, rounded down but not below 1: 37 by 5 gives 18 by
            // 2, 9 by 1, 4 by 1, 2 by 1 and 1 by 1.
            w = std::max(1, w / 2), h = std::max(1, h / 2);
            ASSERT_EQ(std::pair(copy.width, copy.height), std::pair(w, h));
            for (int i = 0; i < w * h; ++i) {
                const auto channel = [&](int c) { return static_cast<unsigned char>(copy.rgba[4 * i + c]); };
                // The source holds 255 * x / width, which is 255 * (x + 0.5) / width - 127.5 /
                // width, so a copy keeps the same slope at its own pixel centres. From width 8 to
                // 4, the first pixel is the mean of 0 and 31, and the formula gives 15.9.
                EXPECT_NEAR(channel(0), 255 * (i % w + 0.5) / w - 127.5 / width, 6);
                EXPECT_NEAR(channel(1), 255 * (i / w + 0.5) / h - 127.5 / height, 6);
                EXPECT_EQ(channel(2), 77);
                EXPECT_EQ(channel(3), 255);
            }
        }
        EXPECT_EQ(copies.back().rgba.size(), 4u);
    }
}

TEST(WorkersTest, WhatNobodyBeganIsDroppedAndStillDoneForWhoNeedsIt) {
    std::atomic<bool> mayEnd = false;
    std::atomic<int> done = 0;
    // first blocks whoever runs it until mayEnd is true, so the single worker cannot go on to
    // second before that.
    EarlyWork<int> first([&] { return mayEnd.wait(false), ++done; }), second([&] { return 10 + ++done; });
    Workers workers(1);
    first.begin(workers);
    second.begin(workers);
    // This thread may itself be held up by first, so another one has to release it. Declared last,
    // it is joined before the objects it uses are destroyed.
    std::jthread other([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        mayEnd = true;
        mayEnd.notify_all();
    });
    workers.stop();
    // Whichever runs first, the sum is 1 + 12 or 2 + 11. Work done twice would raise it.
    EXPECT_EQ(first.take() + second.take(), 13);
}

}  // namespace
}  // namespace ruxi
