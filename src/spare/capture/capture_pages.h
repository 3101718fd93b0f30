#pragma once

#include "spare/capture/camera_source.h"
#include "spare/capture/cover.h"

// The pages of the `Capture` overlay.
namespace ruxi::spare {

class Capture;

// Camera or album?
class CaptureSelectMenu : public Group {
  public:
    explicit CaptureSelectMenu(Capture& capture) : capture_(capture) {}

  protected:
    void build() override;

  private:
    Capture& capture_;
};

// What the camera sees, under the window. It opens on the front camera.
class CameraUI : public Group {
  public:
    explicit CameraUI(Capture& capture) : capture_(capture) {}

    void turnCamera();
    // "portrait" or "portraitUpsideDown"; it hears them as the program event "orientation".
    void orientation(std::string_view type);

  protected:
    void build() override;
    void onRemove() override;

  private:
    void showCamera();
    void shoot();

    Capture& capture_;
    CameraSide dir_ = CameraSide::front;
    Ref<Cover> cover_;
    Ref<Group> buttons_;
    Subscription everyTick_, turns_;
};

// A photo to move, zoom and crop. A photo from the camera can be taken again.
class EditUI : public Group {
  public:
    EditUI(Capture& capture, Picture photo, Vec2 size, bool fromAlbum)
        : capture_(capture), photo_(std::move(photo)), size_(size), fromAlbum_(fromAlbum) {}

  protected:
    void build() override;

  private:
    void cut();

    Capture& capture_;
    Picture photo_;
    Vec2 size_;
    bool fromAlbum_;
    Ref<Cover> cover_;
    Ref<Group> buttons_;
};

}  // namespace ruxi::spare
