#pragma once

#include <gtest/gtest.h>

#include "engine/display/group.h"
#include "engine/display/touches.h"
#include "engine/files/file.h"
#include "strokes/canvas/multitouch_canvas.h"

namespace ruxi {

// Canvases in the middle of the content, a stream, and fingers. There are no
// pictures: brushes are soft discs.
class StrokesTest : public testing::Test {
  protected:
    StrokesTest() {
        EXPECT_TRUE(setBaseFolders(testing::TempDir() + "home", testing::TempDir()));
        brush = std::make_shared<BaseBrush>(BrushLook{"brush_test04", 26, {1, 0, 0, 1}});
        packer = packStream();
    }
    ~StrokesTest() override {
        clearStage();
        touches().clear();
    }

    // Draws on a canvas of its own while nothing else lies over it.
    Ref<MultitouchCanvas> canvas(int layer = 1) {
        const auto made = create<MultitouchCanvas>({.brush = brush, .layerIndex = layer, .packer = packer});
        made->x = 768;
        made->y = 1024;
        return made;
    }
    void press(long finger, Vec2 place) { touches().press(finger, place, 0); }
    void move(long finger, Vec2 place) { touches().move(finger, place, 0); }
    void release(long finger, Vec2 place) { touches().release(finger, place, 0); }
    void draw(long finger, Vec2 from, Vec2 to) {
        press(finger, from);
        for (int i = 1; i <= 10; ++i) move(finger, from + (to - from) * (i / 10.0));
        release(finger, to);
    }
    std::string stream() const { return packer->stream(); }

    std::shared_ptr<BaseBrush> brush;
    Ref<DrawDataPacker> packer;
};

// The middle of each dab on a canvas, oldest first.
inline std::vector<Vec2> dabs(const BaseCanvas& canvas) {
    std::vector<Vec2> places;
    for (int i = 0; i < canvas.texture()->count(); ++i) {
        const auto* batch = std::get_if<std::shared_ptr<const StampBatch>>(&canvas.texture()->entry(i));
        if (!batch) continue;
        for (const Stamp& stamp : (*batch)->stamps) places.push_back({stamp.x, stamp.y});
    }
    return places;
}

}  // namespace ruxi
