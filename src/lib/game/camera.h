#pragma once

#include <map>

#include "engine/display/group.h"
#include "lib/system/callback.h"

namespace ruxi {

// Holds a focus object at a point of the screen by moving and scaling a view. Following, glides and zooms
// go on only while it tracks. Every glide and zoom reports its end once: also one with nothing to do, and
// one that a later one replaces, which reports with that.
class Camera : public RefCounted {
  public:
    explicit Camera(Ref<Group> view);

    // The scale at rest.
    const double initScaleValue;

    void addLayer(const std::string& name, Ref<Group> layer) { layers_[name] = std::move(layer); }
    Ref<Group> getLayer(const std::string& name) const;  // empty for an unknown name

    Vec2 position() const { return position_; }  // where the focus is held
    void setPosition(Vec2 position) { position_ = position; }
    const Ref<DisplayObject>& getFocusObject() const { return focus_; }
    // Glides there: each tick by a share of the way left, which starts at `speed` and grows.
    virtual void setFocus(Ref<DisplayObject> object, double speed = 0.08, Callback<> done = {});
    virtual void setFocusNow(Ref<DisplayObject> object);

    // Zooms to the scale at rest plus `delta`, each tick by the share `speed` of what is left.
    virtual void scaleBy(double delta, double speed = 0.03, Callback<> done = {});
    // The plain camera has no zoom of its own to switch.
    virtual void setAutoScale(bool /*isAutomatic*/) {}

    // Unlocking glides back to the focus.
    virtual void lockXTracking(bool isLocked);
    virtual void lockYTracking(bool isLocked);

    void track();
    void stopTrack() { everyTick_.reset(); }
    bool isTracking() const { return everyTick_.isActive(); }
    void pause() { stopTrack(); }
    // Stops without reporting. The view stays.
    virtual void removeSelf();

  protected:
    virtual void update();

  private:
    // A glide or zoom under way.
    struct Move {
        double speed = 0;
        std::vector<Callback<>> waiting;
    };
    static void begin(std::optional<Move>& move, double speed, Callback<> done);
    static void finish(std::optional<Move>& move);
    void setLock(bool& lock, bool isLocked);
    Vec2 offset() const;
    void moveView(Vec2 way);
    void stepZoom();

    Ref<Group> view_;
    std::map<std::string, Ref<Group>> layers_;
    Ref<DisplayObject> focus_;
    Vec2 position_;
    bool lockX_ = false, lockY_ = false;
    std::optional<Move> glide_, zoom_;
    double targetScale_ = 1;
    Subscription everyTick_;
};

}  // namespace ruxi
