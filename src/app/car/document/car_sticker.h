#pragma once

#include "app/car/document/car_config.h"
#include "engine/display/image.h"
#include "strokes/drawing/sticker.h"

namespace ruxi {
class SpineAnimation;
}

namespace ruxi::car {

// A sticker of the catalogue: a picture, a sprite or a skeleton.
class CarSticker : public Sticker {
  public:
    explicit CarSticker(const CatalogueEntry& entry);
    ~CarSticker() override;

    void setStrokeWidth(double width) override { frame_->strokeWidth = width; }
    void setPlaying(bool isPlaying) override;
    // Holds its animation on the current frame.
    virtual void setPaused(bool isPaused);
    AttachmentRecord toRecord() const override;

  protected:
    void build() override;

  private:
    CatalogueEntry entry_;
    Ref<Sprite> sprite_;
    Ref<SpineAnimation> skeleton_;
    Ref<Rect> frame_;  // carries the stroke
};

}  // namespace ruxi::car
