#pragma once

#include <string_view>

#include "engine/display/image.h"
#include "spare/capture/multitouch.h"

namespace ruxi::spare {

// The colour behind a picture. A capture shows it where the picture does not fill the window.
inline const Colour captureBackdrop = Colour::fromHex("#cdeff8ff");

struct CoverKind;

// Veils a picture but for a window in the middle of the screen: what a capture will hold. The window
// is a "circle" or a "rect"; any other cover type has none, and leaves the whole picture clear.
class Cover : public Group {
  public:
    // The picture is shown at `size`, in the middle of the screen.
    Cover(std::string_view coverType, Picture picture, Vec2 size);

    void setPicture(const Picture& picture, Vec2 size);
    // What fingers move and zoom: a copy of the picture, the veil, and in the window a pane of the backdrop's
    // colour under a second copy.
    Group& pictureGroup() const { return *pictureGroup_; }

    void enablePinchZoom();
    void disablePinchZoom();
    // Handles on the edges of the window, if there is one.
    void enableMaskTransform();
    // Off: the plain picture, without veil, window and handles.
    void setVisible(bool isShown);

    Bounds getCaptureBounds() const { return region_->contentBounds(); }
    // Gives a capture of those bounds the shape of the window.
    void addMaskToPicture(DisplayObject& image) const;

  protected:
    void build() override;

  private:
    Mask windowMask(const DisplayObject& object) const;
    void placeWindow();

    const CoverKind& kind_;
    Picture picture_;
    Vec2 size_;
    Ref<Group> pictureGroup_, tempGroup_;
    Ref<Rect> bottom_, black_, pane_, front_, region_;
    Ref<PinchTracker> agent_;
};

}  // namespace ruxi::spare
