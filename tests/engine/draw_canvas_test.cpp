/*
 * Tests the canvas, a texture that is painted with stamps and objects and can take entries back,
 * and the capture of objects as pixels. draw() adds an entry, invalidate() asks for the new ones
 * to be painted, and redraw() makes the picture anew from those that are left; the work may wait
 * until somebody looks, through glName() or a capture. Checkpoints shorten a redraw, so the main
 * tests compare the outcome with a fresh canvas that got the same entries without any undo. Others
 * count objects and texture bytes to see what a canvas holds on to.
 */
#include <cmath>

#include "engine/base/random.h"
#include "engine/display/group.h"
#include "engine/draw/gl_texture.h"
#include "engine/draw_fixture.h"

namespace ruxi {
namespace {

constexpr int canvasSide = 64;

// A movement of a brush, all over a canvas of this side or in one corner of it; the same
// number gives the same.
StampBatch movement(int number, int count, int side = canvasSide) {
    Random chance(static_cast<std::uint64_t>(number));
    StampBatch batch;
    Effect disc("filter.custom.circle");
    disc.set("softness", chance.share() / 2);
    batch.effect = std::make_shared<const Effect>(disc);
    if (chance.whole(0, 4) == 0) batch.blendMode = BlendMode::erase;
    const Colour colour{chance.share(), chance.share(), chance.share(), chance.between(0.1, 0.9)};
    // With the full reach the centre stays within 0.01 of the middle. With a fifth of it, 6.4 on a
    // side of 64, it lies anywhere from -25.6 to 25.61, so the dabs still fit into a corner. The
    // 0.01 keeps the upper end above the lower one when both would be 0.
    const double half = side / 2.0, reach = chance.whole(0, 2) == 0 ? half : half / 5;
    const Vec2 centre = {chance.between(reach - half, half + 0.01 - reach),
                         chance.between(reach - half, half + 0.01 - reach)};
    for (int i = 0; i < count; ++i)
        batch.stamps.push_back(
            Stamp::make(centre + Vec2{chance.between(-reach, reach), chance.between(-reach, reach)},
                        chance.between(1, 6), chance.between(0, 360), 0, colour));
    return batch;
}

// The reference for the undo tests: the same movements in order on a new canvas, painted in one
// go.
std::vector<unsigned char> drawingOf(const std::vector<int>& numbers, int count, int side = canvasSide) {
    const Ref<CanvasTexture> canvas(new CanvasTexture(side, side));
    for (const int number : numbers) canvas->draw(movement(number, count, side));
    canvas->invalidate();
    return capturePixels(*canvas)->rgba;
}

TEST(Canvas, stampsLieWhereTheySay) {
    const Ref<CanvasTexture> canvas(new CanvasTexture(40, 40));
    // Positions count from the middle of the canvas, so -8, -4 is pixel 12, 16, and a size of 6
    // covers 6 pixels to each side. The pixel string below is given its length of 16, as it would
    // otherwise end at its first zero byte.
    StampBatch batch;
    // Four colours: red and green above, blue and white below.
    const Ref<Texture> quarters =
        textureFromPixels(2, 2, std::string("\xff\0\0\xff\0\xff\0\xff\0\0\xff\xff\xff\xff\xff\xff", 16));
    batch.sheet = Sheet::grid(quarters, 1, 1, 1, 1, 1);
    batch.stamps = {Stamp::make({-8, -4}, 6, 90, 0, {}), Stamp::make({10, 10}, 4, 0, 0, {1, 0, 1, 0.5})};
    canvas->draw(batch);
    canvas->invalidate();
    const Pixels pixels = *capturePixels(*canvas);
    // Turned clockwise by a quarter: what was at the top left is at the top right.
    expectColour(pixelAt(pixels, 16, 12), {1, 0, 0, 1});
    expectColour(pixelAt(pixels, 16, 19), {0, 1, 0, 1});
    expectColour(pixelAt(pixels, 7, 12), {0, 0, 1, 1});
    expectColour(pixelAt(pixels, 32, 32), {1, 0, 1, 0.5});  // white, tinted
    // One pixel beyond the stamp's right edge at 18.
    EXPECT_EQ(pixelAt(pixels, 19, 12).a, 0);
}

TEST(Canvas, aRepaintGoesOverThePresentPicture) {
    const Ref<CanvasTexture> canvas(new CanvasTexture(20, 20));
    canvas->draw(rect(0, 0, 10, 10, {1, 0, 0, 0.5}));
    canvas->invalidate();
    canvas->repaint();
    // The second layer covers half of what the first left open: 0.5 + 0.5 * 0.5. A redraw starts
    // from an empty picture and gives 0.5 again.
    expectColour(pixelAt(*capturePixels(*canvas), 10, 10), {1, 0, 0, 0.75});
    canvas->redraw();
    expectColour(pixelAt(*capturePixels(*canvas), 10, 10), {1, 0, 0, 0.5});
}

TEST(Canvas, undoAnywhereGivesTheDrawingWithoutIt) {
    // Long enough for checkpoints, also while it is drawn and undone at random.
    constexpr int count = 600, side = 600;  // several tiles, the last ones cut off
    const Ref<CanvasTexture> canvas(new CanvasTexture(side, side));
    Random chance(5);
    // Mirrors the canvas's entries, index for index, so each removal has to be made in both.
    std::vector<int> numbers;
    int most = 0;
    for (int step = 0; step < 300; ++step) {
        if (numbers.size() < 20 || chance.share() < 0.7) {
            numbers.push_back(step);
            canvas->draw(movement(step, count, side));
            canvas->invalidate();
        } else {
            const int size = static_cast<int>(numbers.size()), length = chance.whole(1, 3);
            // Mostly the latest entries go, as with an undo button, and one time in ten some from
            // anywhere, which spoils the checkpoints above them. At least 20 entries are there by
            // now, so the range is never negative.
            const int first = chance.share() < 0.9 ? size - length : chance.whole(0, size - length);
            numbers.erase(numbers.begin() + first, numbers.begin() + first + length);
            canvas->remove(first, length);
            canvas->redraw();
        }
        // Looking at random moments paints the queue in pieces of varying length, also between a
        // removal and the next stroke.
        if (chance.share() < 0.5) canvas->glName();  // somebody looks
        most = std::max(most, canvas->checkpointCount());
        ASSERT_LE(canvas->checkpointCount(), 8);
        if (step % 7 != 6) continue;
        // Compared as a plain truth, since a failing EXPECT_EQ would print vectors of 1,440,000
        // bytes. A fresh drawing is slow, so only every seventh step has one.
        ASSERT_TRUE(capturePixels(*canvas)->rgba == drawingOf(numbers, count, side)) << step;
    }
    // Without checkpoints the comparisons above would prove nothing about them.
    EXPECT_GT(most, 2) << "the drawing was too short to try checkpoints";
}

TEST(Canvas, withoutUndoOnlyThePictureIsKept) {
    const Ref<CanvasTexture> canvas(new CanvasTexture(canvasSide, canvasSide));
    const int objects = RefCounted::liveObjects();
    std::vector<int> numbers;
    const auto draw = [&](int number) {
        numbers.push_back(number);
        canvas->draw(movement(number, 600));
        canvas->invalidate();
        // Leaves two of three movements queued for a while.
        if (number % 3 == 0) canvas->glName();
    };
    for (int i = 0; i < 40; ++i) draw(i);
    canvas->removeLast();
    canvas->redraw();  // a plan that nobody has looked at yet
    numbers.pop_back();
    // Undo ends while the redraw without movement 39 is still waiting; it has to be carried out
    // before the entries go, or 39 would stay in the picture.
    canvas->endUndo();
    for (int i = 40; i < 60; ++i) draw(i);
    EXPECT_EQ(canvas->count(), 0);
    EXPECT_EQ(canvas->checkpointCount(), 0);
    // With no entries left, neither call may wipe or change the picture.
    canvas->redraw();
    canvas->repaint();
    EXPECT_EQ(capturePixels(*canvas)->rgba, drawingOf(numbers, 600));

    const Ref<Rect> wipe = rect(0, 0, canvasSide, canvasSide, {});
    wipe->fill.blendMode = BlendMode::erase;
    canvas->draw(wipe);
    canvas->invalidate();
    EXPECT_EQ(pixelAt(*capturePixels(*canvas), 30, 30).a, 0);
    // Neither the movements nor the wipe may leave an object behind in the canvas.
    EXPECT_EQ(RefCounted::liveObjects(), objects + 1) << "only the wipe that this test holds";
}

TEST(Canvas, withoutUndoAHiddenOneForgetsItsDabsToo) {
    const Ref<CanvasTexture> canvas(new CanvasTexture(1, 1));
    canvas->endUndo();
    StampBatch first = movement(0, 1000);
    const std::weak_ptr<const Effect> held = first.effect;
    // Moved in, so that this function no longer holds the effect and only the canvas can keep it
    // alive.
    canvas->draw(std::move(first));
    for (int i = 1; i <= 600; ++i) {
        canvas->draw(movement(i, 1000));
        canvas->invalidate();
    }
    // Nobody has looked at the canvas, yet the queue must not grow without end: the oldest dabs
    // have been painted and let go.
    EXPECT_TRUE(held.expired());
}

TEST(Canvas, anEmptyOneTakesNoMemory) {
    const std::size_t before = GlTexture::totalBytes();
    const Ref<CanvasTexture> canvas(new CanvasTexture(2000, 2000));
    const Ref<Rect> showing = rect(0, 0, 2000, 2000, {});
    showing->fill = Picture(Ref<Texture>(canvas));
    const Ref<CanvasTexture> screen(new CanvasTexture(canvasSide, canvasSide));
    screen->draw(showing);
    screen->invalidate();
    EXPECT_EQ(pixelAt(*capturePixels(*screen), 30, 30).a, 0);
    // A full texture of 2000 by 2000 would take 16,000,000 bytes; the small screen needs 16,384
    // for its pixels. Being shown must not make the empty one allocate either.
    EXPECT_LT(GlTexture::totalBytes() - before, 100'000);
}

// As it is seen at a share of its size, which its smaller copies are for.
std::vector<unsigned char> shownAt(double share, CanvasTexture& canvas) {
    // The size is rounded up, so that even 3 * 0.01 leaves a picture of one pixel.
    const double width = share * canvas.width(), height = share * canvas.height();
    return painted(static_cast<int>(std::ceil(width)), static_cast<int>(std::ceil(height)),
                   [&](Painter& painter) {
                       painter.box(Picture(Ref<Texture>(&canvas)), {}, {0, 0, width, height});
                   })
        .rgba;
}

TEST(Canvas, shownSmallerItFollowsEveryStroke) {
    // Sides that can't be halved evenly, down to a single pixel.
    for (const auto& [width, height] : {std::pair(601, 347), {256, 512}, {3, 600}}) {
        const Ref<CanvasTexture> canvas(new CanvasTexture(width, height));
        std::vector<int> numbers;
        for (int step = 0; step < 60; ++step) {
            SCOPED_TRACE(step);
            if (step % 7 == 6) {
                numbers.pop_back();
                canvas->removeLast();
                canvas->redraw();
            } else {
                numbers.push_back(step);
                // Movements made for a side of 600 run over the edges of the narrower canvases.
                canvas->draw(movement(step, 40, 600));
                canvas->invalidate();
            }
            // Looking at each step, in changing sizes, makes the smaller copies early, so that
            // later strokes and removals have to update them. The fresh canvas below makes its
            // copies only once.
            shownAt(step % 3 ? 0.4 : 0.2, *canvas);
            if (step % 5) continue;
            const Ref<CanvasTexture> fresh(new CanvasTexture(width, height));
            for (const int number : numbers) fresh->draw(movement(number, 40, 600));
            fresh->invalidate();
            for (const double share : {0.4, 0.2, 0.07, 0.01})
                ASSERT_TRUE(shownAt(share, *canvas) == shownAt(share, *fresh)) << share;
        }
    }
}

TEST(Canvas, keptObjectsFollowTheirFieldsAtARedraw) {
    const Ref<CanvasTexture> canvas(new CanvasTexture(canvasSide, canvasSide));
    const Ref<Rect> eye = rect(-20, 0, 10, 10, {1, 0, 0});
    canvas->draw(eye);
    for (int i = 0; i < 40; ++i) canvas->draw(movement(1000, 600));  // checkpoints above the eye
    canvas->invalidate();
    canvas->glName();
    ASSERT_GT(canvas->checkpointCount(), 0);
    // Leaves the eye as entry 0 and a single movement above it.
    canvas->remove(1, 39);
    canvas->redraw();
    eye->x = 20;
    // The checkpoints were painted with the eye at -20, so this redraw can't start from one of
    // them. It takes the fields as they are at the call, which is why the 0 set afterwards doesn't
    // show.
    canvas->redraw();
    eye->x = 0;  // too late for this picture

    const Ref<CanvasTexture> expected(new CanvasTexture(canvasSide, canvasSide));
    expected->draw(rect(20, 0, 10, 10, {1, 0, 0}));
    expected->draw(movement(1000, 600));
    expected->invalidate();
    EXPECT_EQ(capturePixels(*canvas)->rgba, capturePixels(*expected)->rgba);
}

TEST(Canvas, undoIsQuickAgainAfterAWipe) {
    const Ref<CanvasTexture> canvas(new CanvasTexture(canvasSide, canvasSide));
    const auto scribble = [&] {
        for (int i = 0; i < 40; ++i) canvas->draw(movement(i, 600));
        canvas->invalidate();
        canvas->glName();
    };
    scribble();
    const Ref<Rect> rubber = rect(0, 0, canvasSide, canvasSide, {});
    rubber->fill.blendMode = BlendMode::erase;
    canvas->draw(rubber);
    canvas->invalidate();
    canvas->removeAll();
    EXPECT_EQ(canvas->checkpointCount(), 0);
    // removeAll() drops the entries and leaves the picture; it is empty because the rubber has
    // wiped it.
    EXPECT_EQ(pixelAt(*capturePixels(*canvas), 30, 30).a, 0);
    scribble();
    EXPECT_GT(canvas->checkpointCount(), 0);
}

TEST(Canvas, whatWasQueuedIsPaintedBeforeEntriesGo) {
    const Ref<CanvasTexture> canvas(new CanvasTexture(canvasSide, canvasSide));
    canvas->draw(rect(0, 0, canvasSide, canvasSide, {0, 0, 1}));
    // The blue was never invalidated, yet it has to get into the picture before its entry goes.
    // Only the redraw, with no entries left, clears it.
    canvas->removeAll();
    EXPECT_EQ(canvas->count(), 0);
    expectColour(pixelAt(*capturePixels(*canvas), 5, 5), {0, 0, 1, 1});
    canvas->redraw();
    EXPECT_EQ(pixelAt(*capturePixels(*canvas), 5, 5).a, 0);
}

TEST(Canvas, aPictureOfACanvasKeepsWhatThatShowedThen) {
    const Ref<CanvasTexture> drawing(new CanvasTexture(canvasSide, canvasSide)),
        copy(new CanvasTexture(canvasSide, canvasSide));
    drawing->draw(rect(0, 0, canvasSide, canvasSide, {0, 1, 0}));
    drawing->invalidate();
    const Ref<Rect> showing = rect(0, 0, canvasSide, canvasSide, {});
    showing->fill = Picture(Ref<Texture>(drawing));
    copy->draw(showing);
    copy->invalidate();
    // The copy is not painted yet and refers to the drawing's texture, so the green has to be
    // saved or painted before the drawing changes.
    drawing->removeAll();  // a new page, before anybody looked at the copy
    drawing->redraw();
    expectColour(pixelAt(*capturePixels(*copy), 5, 5), {0, 1, 0, 1});
    EXPECT_EQ(pixelAt(*capturePixels(*drawing), 5, 5).a, 0);
}

TEST(Canvas, letsGoOfItsObjects) {
    const int before = RefCounted::liveObjects();
    {
        const Ref<CanvasTexture> canvas(new CanvasTexture(canvasSide, canvasSide));
        for (int i = 0; i < 3; ++i) {
            const Ref<Rect> child = rect(0, 0, 4, 4, {});
            // The hook holds the child and the child holds the hook, a circle that only removal
            // breaks. The count at the end thus shows that the canvas removes its entries, both
            // singly and when it goes itself.
            child->addRemovalHook([child] {});  // holds itself until it is removed
            canvas->draw(child);
        }
        canvas->removeLast();
        EXPECT_EQ(canvas->count(), 2);
    }
    EXPECT_EQ(RefCounted::liveObjects(), before);
}

TEST(Captures, takeTheWholeObjectAtFullStrength) {
    const Ref<Group> above(new Group(500, 300));
    above->alpha = 0.3;
    above->isVisible = false;
    above->xScale = above->yScale = 2;
    const Ref<Group> picture(new Group(-5000, 7));  // off the screen
    picture->alpha = 0.5;
    above->insert(picture);
    const Ref<Rect> frame = rect(0, 0, 32, 16, {1, 0, 0});  // hidden, but it counts in the size
    frame->isVisible = false;
    picture->insert(frame);
    picture->insert(rect(4, 0, 8, 8, {0, 0, 1, 0.5}));

    const Pixels pixels = captureObject(*picture).value();
    // The parent's scale of 2 counts in the size, while its alpha, its being hidden and the
    // object's own alpha don't count in the picture.
    ASSERT_EQ(pixels.width, 64);
    ASSERT_EQ(pixels.height, 32);
    // The frame's middle is pixel 32, 16, and 4 units at double size put the blue square's middle
    // at 40. It starts at 32, so pixel 20 is empty.
    expectColour(pixelAt(pixels, 40, 16), {0, 0, 1, 0.5});
    EXPECT_EQ(pixelAt(pixels, 20, 16).a, 0);
    EXPECT_EQ(picture->alpha, 0.5);
    EXPECT_EQ(captureObject(*picture, 0.5)->width, 32);
    // 64 * 65 would be 4160 pixels wide.
    EXPECT_FALSE(captureObject(*picture, 65)) << "larger than 4096 pixels";
}

}  // namespace
}  // namespace ruxi
