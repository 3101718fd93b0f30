#pragma once

#include <optional>
#include <string>

#include "engine/display/canvas_texture.h"
#include "engine/display/group.h"

namespace ruxi::mini_game {

// A cartoon eye whose pupil follows something, and drifts back to its rest place when there is
// nothing to follow. The pupil shows only on the white.
class Eye : public Group {
  public:
    Eye(std::string eyePicture, std::string pupilPicture, Vec2 offset = {});

    // Looks at the target as it is seen from the centre, a point in content coordinates. Two eyes
    // with one centre don't squint.
    void stareAt(Vec2 centre, const Ref<DisplayObject>& target);
    void stareAt(Vec2 centre, Vec2 target);
    void stopStaring() { stare_.reset(); }

    Vec2 pupilPlace() const { return {eyeball_->x, eyeball_->y}; }

  private:
    struct Stare {
        Vec2 centre, point;
        Ref<DisplayObject> target;  // in place of the point
    };

    void build() override;
    void onRemove() override;
    void update(double time);
    Vec2 goal() const;

    const std::string eyePicture_, pupilPicture_;
    const Vec2 offset_;  // of the rest place from the middle
    Ref<CanvasTexture> canvas_;
    Ref<DisplayObject> eyeball_;
    std::optional<Stare> stare_;
    std::optional<double> lastTime_;
};

}  // namespace ruxi::mini_game
