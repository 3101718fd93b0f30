/*
 * Checks the way between picture files and textures: what a file name yields, what a lost picture
 * shows and logs, and what a capture writes or returns. A texture is judged by painting it and
 * reading one pixel back. Memory is judged by the difference between two readings of
 * textureMemory(), so what was held before does not matter.
 */
#include "engine/draw_fixture.h"
#include "files_fixture.h"

namespace ruxi {
namespace {

class PictureFilesTest : public FilesTest {
  protected:
    // Alpha takes the same byte as the colours, so grey 0 gives a picture that is transparent as
    // well as black.
    static std::string plainPng(int side, unsigned char grey) {
        return *encodePng({side, side, std::vector<unsigned char>(std::size_t{4} * side * side, grey)});
    }
    static Colour shown(const Ref<Texture>& texture) {
        return pixelAt(painted(8, 8,
                               [&](Painter& painter) {
                                   painter.box(Picture(texture), {}, {0, 0, 8, 8});
                               }),
                       4, 4);
    }
};

TEST_F(PictureFilesTest, textureIsSharedUntilItsFileChanges) {
    const std::size_t before = textureMemory();
    writeFile("a.png", plainPng(16, 255));
    Ref<Texture> first = loadTexture("a.png", Folder::documents);
    EXPECT_EQ(first, loadTexture("a.png", Folder::documents));
    EXPECT_EQ(shown(first).r, 1);
    EXPECT_GE(textureMemory(), before + 16 * 16 * 4);

    writeFile("a.png", plainPng(32, 0));  // a drawing saved again under its name
    const Ref<Texture> second = loadTexture("a.png", Folder::documents);
    EXPECT_EQ(second->pixelWidth(), 32);
    EXPECT_EQ(first->pixelWidth(), 16);

    EXPECT_TRUE(loadTexture("missing.png", Folder::documents)->isBroken());
    const std::size_t both = textureMemory();
    // second is still held, so dropping first must free just the 16 * 16 * 4 = 1024 bytes of the
    // old picture.
    first = nullptr;
    EXPECT_EQ(textureMemory(), both - 16 * 16 * 4);
}

TEST_F(PictureFilesTest, aLostResourceIsSeenAndLogged) {
    testing::internal::CaptureStderr();
    const Ref<Texture> lost = loadTexture("lost.png");
    const Colour colour = shown(lost);
    EXPECT_EQ(colour.r, 1);
    // Drawing it again must not log again: the text compared below has a single line.
    shown(lost);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "missing picture: lost.png\n");
}

TEST_F(PictureFilesTest, capturesAreSaved) {
    const Ref<Rect> object = rect(100, 100, 20, 10, {1, 0, 0});
    ASSERT_TRUE(saveObject(*object, "red.png"));
    // The object stands at (100, 100), but the file starts at the object's own corner.
    const Pixels saved = decodePicture(*readFile("red.png")).value();
    EXPECT_EQ(saved.width, 20);
    EXPECT_EQ(saved.height, 10);
    expectColour(pixelAt(saved, 0, 0), {1, 0, 0, 1});
    EXPECT_FALSE(saveObject(*object, "no such folder/red.png"));

    // Two in one second get two names.
    setPhotosHome(root);
    EXPECT_TRUE(saveObjectToPhotos(*object));
    EXPECT_TRUE(saveScreenToPhotos({0, 0, 50, 50}));
    int photos = 0;
    for (const auto& entry : std::filesystem::directory_iterator(root / "Pictures" / "Ruxi Pintamo"))
        photos += entry.path().extension() == ".png" && entry.file_size() > 60;
    EXPECT_EQ(photos, 2);
    setPhotosHome("");
}

TEST_F(PictureFilesTest, anEmptyCanvasIsReadWithoutMemoryOfItsOwn) {
    const Ref<CanvasTexture> canvas(new CanvasTexture(40, 30));
    const std::size_t before = textureMemory();
    EXPECT_EQ(capturePixels(*canvas)->rgba, std::vector<unsigned char>(40 * 30 * 4));
    EXPECT_EQ(textureMemory(), before);
    canvas->draw(rect(0, 0, 9, 9, {1, 0, 0}));
    canvas->invalidate();
    // (20, 15) lies outside the 9 by 9 rectangle as given, so the canvas is expected to fit what
    // it draws to its own size.
    expectColour(pixelAt(*capturePixels(*canvas), 20, 15), {1, 0, 0, 1});
}

}  // namespace
}  // namespace ruxi
