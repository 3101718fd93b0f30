#pragma once

#include <list>

#include "engine/display/group.h"
#include "lib/system/callback.h"
#include "lib/system/transition_manager.h"

namespace ruxi {

// How closely a layer follows the camera: 1 is the world, 0.1 a far background.
struct CameraLayerOptions {
    double moveRatioX = 1, moveRatioY = 1, scaleRatio = 1;
    bool lockX = false, lockY = false, lockScale = false;
    // A band of the screen that the layer must always cover: it slides back as soon as it does not.
    struct Clamp {
        double yMin = 0, yMax = 0;
    };
    std::optional<Clamp> clampInfo;
};

// How a camera follows and glides.
struct CameraStyle {
    bool followsDown = false;  // else only while the focus's own y is above the held point
    double glideGrowth = 1;    // of a glide's speed, in each tick
    Vec2 arrival{1, 1e9};      // a glide ends this near to the held point

    // That of levels: it follows on both axes, and a glide begins slowly.
    static CameraStyle driving() { return {true, 1.05, {4, 4}}; }
};

// Holds a focus object at a point of the screen by moving and scaling layers, each by its own ratio.
// Following, glides and zooms go on in update(), which runs after the physics while the camera tracks. Every
// glide and zoom calls its `done` once: at once when there is nothing to do, and together with its successor
// when a later one replaces it.
class Camera : public RefCounted {
  public:
    static constexpr const char* groundLayer = "grounds";  // the one that scaleBy() measures

    explicit Camera(Ref<Group> view, CameraStyle style = {});

    double originScale = 1;  // of the ground layer at rest
    double boundaryWidth = 0;

    const Ref<Group>& getView() const { return view_; }
    // A layer may lie anywhere, also inside another. It replaces one of the same name.
    void addLayer(const std::string& name, Ref<Group> group, CameraLayerOptions options = {});
    Ref<Group> getLayer(const std::string& name) const;  // empty for an unknown name
    void rmoveLayer(const std::string& name);            // from the display too

    Vec2 position() const { return position_; }  // where the focus is held
    void setPosition(Vec2 position) { position_ = position; }
    const Ref<DisplayObject>& getFocusObject() const { return focus_; }
    // The first focus is taken without a glide.
    void setFocus(Ref<DisplayObject> object, double speed = 0.08, Callback<> done = {});
    void setFocusNow(Ref<DisplayObject> object);
    // Glides there, each tick by the share `speed` of the way left. Returns false when it is there already.
    bool faceTo(Ref<DisplayObject> object, double speed, Callback<> done = {});

    // Zooms all layers until the main one has the target scale, each tick by the share `speed` of what is
    // left. Without an anchor (a point of the screen) each scales about its own origin. While a glide runs,
    // `done` waits for its end.
    void scale(const std::string& mainLayerName, double target, std::optional<Vec2> anchor, double speed,
               Callback<> done = {});
    bool isScaling() const { return zoom_.has_value(); }
    // Zooms the ground to its scale at rest plus `delta`, about the held point.
    virtual void scaleBy(double delta, double speed = 0.03, Callback<> done = {});
    // For a camera that also zooms by itself.
    virtual void setAutoScale(bool /*isAutomatic*/) {}

    // Unlocking glides back to the focus.
    virtual void lockXTracking(bool isLocked);
    // The vertical follow fades out quickly and comes back slowly. Clamped layers are left alone.
    virtual void lockYTracking(bool isLocked);

    // Shifts the view to an end of the boundary, and the layers against it by their ratios.
    void moveToxMin(double width) { shiftView(wayToEnd(width)); }
    void moveToxMax(double width) { shiftView(-wayToEnd(width)); }

    // From the screen to the frame of a layer, and back; without a name to that of the view. They throw for
    // an unknown name.
    Vec2 screen2World(Vec2 point, const std::string& layerName = "") const;
    Vec2 world2Screen(Vec2 point, const std::string& layerName = "") const;

    virtual void update();
    void track() { isTracking_ = true; }
    void stopTrack() { isTracking_ = false; }
    bool isTracking() const { return isTracking_; }
    void pause();
    void resume();  // tracks again if it did before the pause
    // Stops without reporting, and removes the view.
    virtual void removeSelf();

  protected:
    // From the focus to the held point, on the screen.
    virtual Vec2 followOffset() const;

  private:
    struct Layer : CameraLayerOptions {
        std::string name;
        Ref<Group> group;
        double initMoveRatioY = 1;
    };
    // A glide or zoom under way.
    struct Move {
        double speed = 0;
        std::vector<Callback<>> waiting;
    };
    static void begin(std::optional<Move>& move, double speed, Callback<> done);
    static void finish(std::optional<Move>& move);

    const Group& frameOf(const std::string& layerName) const;
    void forgetLayer(const std::string& name);
    bool hasArrived() const;
    void stepZoom();
    void stepGlide();
    void moveLayers(Vec2 way);
    void scaleLayer(const Layer& layer, double factor);
    void clampLayer(const Layer& layer, double overlap);
    double wayToEnd(double width) const;
    void shiftView(double shift);

    Ref<Group> view_;
    CameraStyle style_;
    std::list<Layer> layers_;  // transitions point into them
    Ref<DisplayObject> focus_;
    Vec2 position_;
    bool lockX_ = false, lockY_ = false;
    bool isTracking_ = false, tracksAfterPause_ = false;
    std::optional<Move> glide_, zoom_;
    struct {
        std::string mainLayerName;
        double scale = 1;
        std::optional<Vec2> anchor;
    } scaleParams_;
    TransitionManager transMgr_;
    Subscription everyTick_;
};

}  // namespace ruxi
