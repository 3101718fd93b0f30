#pragma once

#include <memory>

#include "engine/display/image.h"
#include "lib/scenes/context.h"
#include "lib/system/callback.h"
#include "spare/capture/camera_source.h"

namespace ruxi::spare {

// An overlay that gets one picture from the camera or the album, cropped by the child:
//
//     capture = create<Capture>("circle", [this](const Ref<Image>& image) { … capture->removeSelf(); });
//     capture->showMenu();
//
// The image lies on the stage and is the owner's. Completing leaves the overlay open; its close
// buttons remove it without a result. It shows one page at a time.
class Capture : public Group, public Context {
  public:
    using OnComplete = Callback<const Ref<Image>&>;
    // Without a camera of its own it uses a `MovieCamera`.
    explicit Capture(std::string coverType, OnComplete onComplete = {},
                     std::unique_ptr<CameraSource> camera = {});

    const std::string coverType;  // see `Cover`

    void registerCallBack(OnComplete callback) { onCompleteCalls_.push_back(std::move(callback)); }
    void showMenu();

    // For its pages.
    void callCamera();
    void callAlbum();
    void editPicture(const Picture& photo, Vec2 size, bool fromAlbum);
    void editStandIn(bool fromAlbum);  // the simulator's photo
    void onComplete(const Ref<Image>& image);
    CameraSource& camera();

  protected:
    void build() override;
    void onRemove() override;

  private:
    void turnTo(Ref<Group> page);

    std::vector<OnComplete> onCompleteCalls_;
    std::unique_ptr<CameraSource> camera_;
    Ref<Group> page_;
};

}  // namespace ruxi::spare
