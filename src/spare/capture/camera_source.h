#pragma once

#include "engine/draw/sheet.h"
#include "spare/movie/movie.h"

namespace ruxi::spare {

enum class CameraSide { front, back };

// A camera of the device.
class CameraSource {
  public:
    virtual ~CameraSource() = default;
    // What it sees now; nothing when it is blind.
    virtual Ref<Texture> picture(CameraSide side) = 0;
};

// Stands in for a real one: both sides see the sample movie, over and over.
class MovieCamera : public CameraSource {
  public:
    MovieCamera();
    Ref<Texture> picture(CameraSide side) override;

  private:
    Movie movie_;
    double lastTime_;
};

}  // namespace ruxi::spare
