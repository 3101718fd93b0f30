#pragma once

#include <functional>

#include "engine/display/group.h"
#include "engine/display/image.h"
#include "lib/scenes/context.h"
#include "lib/system/callback.h"

namespace ruxi::webview {

inline const std::string images = "assets/images/scene/webview/";
inline const std::string cellFrameImage = images + "ui7-kuang-2-1.png";

// Puts a drawing's picture into a group, within so much room.
using PictureHanger = std::function<void(const Ref<Group>& group, Vec2 room)>;

// One frame of the grid. It is a button once it has a picture, until it is ticked off.
class Cell : public Group {
  public:
    Cell(Context& owner, Callback<Cell&> onRelease) : owner_(owner), onRelease_(std::move(onRelease)) {}

    // Keeps `border` free of the frame's width and height. Returns the group that holds the picture.
    Ref<Group> showPicture(PictureHanger hanger, Vec2 border);
    const PictureHanger& hanger() const { return hanger_; }

    void showDownloads(int count);
    // For a drawing that has been downloaded or uploaded.
    void tickOff();
    // The button works also when the cell itself is ticked off.
    void addReplayButton(Callback<Group&> onRelease);

    Vec2 frameSize() const;

  protected:
    void build() override;

  private:
    Context& owner_;
    Callback<Cell&> onRelease_;
    PictureHanger hanger_;
    Ref<Group> face_;
};

}  // namespace ruxi::webview
