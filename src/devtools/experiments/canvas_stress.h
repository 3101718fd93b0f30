#pragma once

#include "devtools/test_base.h"
#include "strokes/canvas/record_canvas.h"

namespace ruxi::devtools {

// Paints random zigzags without end and shows a count, so that one can watch a canvas whose list only grows.
class CanvasStress : public TestBase {
  protected:
    explicit CanvasStress(int stepMax) : TestBase("TestCanvasCrash"), stepMax_(stepMax) {}
    void init(const std::any&) override;

    virtual void drawAt(Vec2 place) = 0;
    virtual void endSegment() {}
    virtual std::string status() const = 0;

    int stepMax_;    // in one tick
    int count_ = 0;  // of places drawn

  private:
    void onTick();
    // Walks on along the segment. Nothing when that is done, and the next step begins another.
    std::optional<Vec2> step();

    Vec2 currentPoint_;
    std::optional<Vec2> nextPoint_;
    double distance_ = 0, transitionSpeed_ = 16, perpendicularOffset_ = 100;
    Ref<Text> counter_;
};

// One place a tick, as strokes of a canvas that can undo them.
class RecordStress : public CanvasStress {
  public:
    explicit RecordStress(int stepMax = 1) : CanvasStress(stepMax) {}

  protected:
    void init(const std::any& params) override;
    virtual Ref<RecordCanvas> createCanvas(CanvasOptions options);
    void drawAt(Vec2 place) override;
    void endSegment() override;
    std::string status() const override { return std::to_string(count_); }

    Ref<RecordCanvas> canvas_;
    Ref<CanvasStroke> stroke_;
};

// Many places a tick, also written to a stream: the temporary file "pack" once the test is left.
class StreamStress : public RecordStress {
  public:
    StreamStress() : RecordStress(40) {}

  private:
    Ref<RecordCanvas> createCanvas(CanvasOptions options) override;
    void drawAt(Vec2 place) override;
    std::string status() const override;
    void onRemove() override;

    Ref<DrawDataPacker> packer_ = packStream(StreamLayout::singleTouch);
};

// Display objects in a bare canvas texture. The controls choose their shape.
class TextureStress : public CanvasStress {
  public:
    TextureStress() : CanvasStress(20) {}

  private:
    void init(const std::any& params) override;
    void drawAt(Vec2 place) override;
    std::string status() const override { return std::to_string(texture_->count()); }

    Ref<CanvasTexture> texture_;
    Ref<Shape> (*newShape_)() = nullptr;
};

}  // namespace ruxi::devtools
