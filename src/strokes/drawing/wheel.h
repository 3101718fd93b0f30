#pragma once

#include <optional>

#include "engine/display/capture.h"
#include "engine/display/image.h"
#include "lib/ui/slider_scale_manager.h"
#include "strokes/drawing/calibrate_line.h"
#include "strokes/drawing/sticker_layer.h"

namespace ruxi {

struct WheelRecord {
    std::string name, filename;
    Placement transform;
    Vec2 size;  // scaled
    std::optional<int> level;
    bool custom = false;  // painted by hand: its picture is `name` and ".png" beside the document
    // Only of a wheel that was drawn in a course: the margin around the wheel in that picture.
    std::optional<double> expandValue;
};

struct WheelOptions {
    std::string name;  // one that begins with "component" is several wheels on an axle
    std::string filename;
    double height = 0;  // 0: the usual one of its kind
    bool noOutline = false;
};

// A wheel on a car or a drawing: a sticker of the type "wheel", whose size goes in steps.
class Wheel : public Sticker, public ScaleTarget {
  public:
    using Options = WheelOptions;
    explicit Wheel(const WheelOptions& options);

    bool isComponent() const { return name.starts_with("component"); }
    bool isWheel() const override { return true; }

    // From 1 to 7, for a component from 2 to 8.
    int inflatingLevel() const { return inflatingLevel_; }
    void setInflatingLevel(int level);
    void setInflatingLevelAndRadius(int level);
    void setInflatingLevelByDiameter(double diameter);

    void setScaleValue(double value) override;
    double getScaleValue() const override;
    std::pair<double, double> getScaleRange() const override;
    void setOutlineVisible(bool isVisible) override;
    void setStrokeWidth(double width) override { view_->strokeWidth = width; }
    // Shows the ground under the wheel as a pale area, in a group at the screen's origin.
    void updateCalibrateLine(bool isShown, Group& parent);

    virtual WheelRecord toData() const;
    // Another one with the same pictures, at the usual height of its kind, that answers fingers the same way.
    Ref<Wheel> clone(Group& parent) const;

  protected:
    void build() override;
    void onRemove() override;
    const Image& view() const { return *view_; }
    virtual Ref<Wheel> createLike(Group& parent) const;

  private:
    double inflatingDelta() const { return isComponent() ? 1.0 / 8 : 1.0 / 6; }

    double height_;
    bool hasOutline_;
    int inflatingLevel_;
    Ref<Image> view_, selectedOutline_;
    Ref<CalibrateLine> calibrateLine_;
};

// A wheel with a child's painting on it, cut out by the wheel's mask.
class WheelCustom : public Wheel {
  public:
    WheelCustom(const WheelOptions& options, Ref<Texture> painting)
        : Wheel(options), painting_(std::move(painting)) {}

    static std::string maskOf(const std::string& filename);
    WheelRecord toData() const override;
    // The painting alone, as documents keep it.
    std::optional<Pixels> capturePainting() const;

  protected:
    void build() override;
    Ref<Wheel> createLike(Group& parent) const override;

  private:
    Ref<Image> addPainting(Group& parent, Vec2 size) const;

    Ref<Texture> painting_;
};

// The wheels among the children of a group, for the tools that place them.
class WheelRack final : public StickerLayer {
  public:
    // Wheels may be dropped anywhere above `bottom`, which unless given is that of `bounds`.
    WheelRack(Ref<Group> car, const Bounds& bounds, std::optional<double> bottom = {})
        : car_(std::move(car)), bounds_(bounds), bottom_(bottom.value_or(bounds.yMax)) {}

    Bounds getBounds() const override { return bounds_; }
    Bounds getAttachmentBounds() const override;
    std::vector<Ref<Wheel>> getAllWheels() const;

  private:
    Group& stickerGroup() const override { return *car_; }

    Ref<Group> car_;
    Bounds bounds_;
    double bottom_;
};

}  // namespace ruxi
