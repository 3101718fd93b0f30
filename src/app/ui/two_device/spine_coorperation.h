#pragma once

#include "app/courses/character.h"
#include "app/courses/role_config.h"
#include "app/courses/spine_record.h"

namespace ruxi::two_device {

// The character that two children draw a half of each: the own parts are faint guides, the
// partner's look finished.
class SpineCoorperation : public SpineRecord {
  public:
    SpineCoorperation(const std::string& jsonPath, PartSet bonesList)
        : SpineRecord(jsonPath), bonesList_(std::move(bonesList)) {}
    static Ref<SpineCoorperation> of(const Character& character, int configIndex);

    void hideDraw() { showGuides(false); }
    void showDraw() { showGuides(true); }
    // Around the own parts, on the screen. Nothing when there are none.
    std::optional<Bounds> getDrawRegion() const;

  private:
    void build() override;
    void showGuides(bool isShown);

    PartSet bonesList_;
    std::vector<Ref<DisplayObject>> guides_;
};

}  // namespace ruxi::two_device
