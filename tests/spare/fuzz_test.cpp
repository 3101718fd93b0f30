/*
 * Feeds damaged photos, movies, atlases, saved figures and packed strokes to their readers. Every
 * test starts from a sound sample and damages it anew in each round with the fixture's random
 * numbers. A reader may refuse the result, but whatever it accepts has to be consistent enough for
 * the next step, such as showing or packing it. Refusal means an empty optional or a ProgramError;
 * another exception fails the test.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "damaged.h"
#include "engine/app/engine.h"
#include "engine/files/file.h"
#include "engine/files/json.h"
#include "skeleton/data/texture_atlas.h"
#include "spare/capture/photo_library.h"
#include "spare/free_morphing/cutoff_manager.h"
#include "spare/free_morphing/free_document.h"
#include "spare/movie/movie_rect.h"
#include "spare/skeletons/spine_dinosaur.h"
#include "spare/strokes/compress.h"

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
        // Without this check a decoder that refused everything would pass, because refused rounds
        // are skipped.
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
        // Damage is concentrated in the first 640 bytes of the first picture and spread over all
        // of the second. Every other round also cuts the bytes off at a random length, which may
        // be 0.
        std::string bytes = damaged(picture.substr(0, head), random) + picture.substr(head);
        bytes += damaged(picture, random);
        if (round % 2) bytes.resize(random.whole(0, static_cast<int>(bytes.size())));
        Movie movie(bytes, 25);
        // Five steps of 40 are more than the two pictures need at 25 a second. The movie has to be
        // over by then, whether it played or failed.
        for (int i = 0; i < 5; ++i) movie.advance(40);
        ASSERT_NE(movie.state(), Movie::State::active);
    }
}

TEST_F(SpareFuzzTest, DamagedAtlasesAreRefusedOrSound) {
    const std::string whole =
        readFile("assets/spine/shape/walker/export/skeleton.atlas", Folder::resource).value();
    for (int round = 0; round < 300; ++round) {
        try {
            for (const AtlasPage& page : readAtlas(damaged(whole, random)))
                for (const AtlasRegion& region : page.regions) ASSERT_GT(region.size.x * region.orig.y, 0);
        } catch (const ProgramError&) {
        }
    }
}

TEST_F(SpareFuzzTest, DamagedFreeMorphsAreRefusedOrCanBeShown) {
    const std::string whole = R"({"version":1,"isFreeMode":true,"name":"walker","dict":{"mouth":{
        "isAcurrateCut":true,"textureFile":"large/img_90","offsetX":0,"offsetY":0,"wh":[120,80],
        "paintPath":"part-1.png"}}})";
    const std::string painting = readFile("assets/images/scene/common/close.png", Folder::resource).value();
    const SavedDrawing entry{"data/free_1/"};
    std::filesystem::create_directories(*fullPath(entry.folder(), Folder::documents));
    int shown = 0;
    for (int round = 0; round < 1000; ++round) {
        // Every fiftieth round leaves the text whole and damages the painting instead. Both files
        // are written each time, so no damage remains from the round before.
        const bool hitsPainting = round % 50 == 0;
        const std::string text = hitsPainting ? whole : damaged(whole, random);
        if (!Json::accept(text)) continue;  // set aside before the reader sees it
        ASSERT_TRUE(writeFile(entry.dataDir + "data.json", text));
        ASSERT_TRUE(
            writeFile(entry.dataDir + "part-1.png", hitsPainting ? damaged(painting, random) : painting));
        const std::optional<FreeMorph> morph = loadFreeMorph(entry);
        if (!morph) continue;
        const auto role = create<SpineDinosaur>(morph->roleName, DinosaurOptions{.isStatic = true});
        const auto manager = create<CutoffManager>(role);
        manager->deserialize(morph->cutouts);
        shown += manager->partCount();
        // The damage may have renamed or dropped the mouth, so this also asks for a part that the
        // figure no longer has.
        createCutoff(morph->cutouts, "mouth", "assets/spine/shape/walker/images/mouth.png");
        clearStage();
    }
    // 1000 / 50 gives 20 rounds with a whole text, and each of them has to show its one part even
    // if the painting cannot be read.
    EXPECT_GE(shown, 20);
}

TEST_F(SpareFuzzTest, DamagedPackedBytesAreRefusedOrCanBePackedAgain) {
    const StrokeStep step{std::vector<StrokePoint>(20, {300, -2}), {"brush_test04", 26.5}};
    const std::string whole = compress::pack(compress::toValue({{step, step}, {step}}));
    for (int round = 0; round < 1000; ++round) {
        std::optional<compress::Value> value;
        try {
            value = compress::unpack(damaged(whole, random));
        } catch (const ProgramError&) {
            continue;
        }
        // An accepted value must survive another round trip, which fails if unpack lets through
        // something that pack cannot express.
        ASSERT_NO_THROW(compress::unpack(compress::pack(*value)));
    }
}

}  // namespace
}  // namespace ruxi::spare
