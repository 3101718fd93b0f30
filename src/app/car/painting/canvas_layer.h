#pragma once

#include <optional>

#include "app/car/document/car_document.h"
#include "app/drawings/document_writer.h"

namespace ruxi::car {

struct CanvasLayerOptions {
    std::string course;  // empty: a free car
    double bottom = 0;   // of the drawing area, on the screen; it reaches to the other three edges
};

// The car under construction: a canvas that marks cells, the stickers on it, its wheels, and a
// course's guide pictures. It lies in a group at the screen's origin.
class CanvasLayer : public Group, public StickerLayer {
  public:
    using Options = CanvasLayerOptions;
    explicit CanvasLayer(CanvasLayerOptions options) : options_(std::move(options)) {}

    Signal<> onPaintReady;         // enough was painted to finish
    Signal<> onStrokeBegan;        // with its first dab
    Signal<double> onStrokeEnded;  // how long the tools should wait before they return, in ms

    GridCanvas& canvas() const { return *canvas_; }
    bool isPaintReady() const { return isPaintReady_; }
    // Since it was opened: painted on, or handed to the tools that place wheels and stickers.
    bool isChanged() const { return isChanged_; }
    // For a new free layer. Picture, cells, wheels and stickers are fitted in as one.
    void restore(const OpenedCar& car);

    // What takes touches. Only drawing counts towards onPaintReady, and it hides the wheels.
    enum class Mode { draw, wheel, attach };
    void setMode(Mode mode);
    Mode mode() const { return mode_; }
    void setAttachmentVisible(bool isVisible);
    void setWheelVisible(bool isVisible);

    // Wheels have to stay above this line.
    void setBoundsBottom(double y) { rack_.emplace(car_, withBottom(y)); }
    WheelRack& wheels() { return *rack_; }
    Bounds getBounds() const override { return rack_->getBounds(); }
    Bounds getAttachmentBounds() const override { return withBottom(options_.bottom); }
    double getHeightWithoutAttachments() const { return getBounds().height(); }
    Bounds getViewableBounds() const { return car_->contentBounds(); }
    // The bottom of the lowest wheel on the screen, or of a usual wheel on the canvas's lower edge.
    double getWheelYMax() const;
    // Remembers the car's present box, which then moves and scales with the layer.
    void createInitCarBounds();
    Bounds getInitCarBounds() const { return carBounds_ ? carBounds_->contentBounds() : getViewableBounds(); }

    CarDocument toData() const;
    // "body.png", "thumb.png" and the painted wheels.
    std::vector<DocumentFile> capturePictures();

  protected:
    void build() override;
    void onRemove() override { everyTick_.reset(); }

  private:
    Group& stickerGroup() const override { return *body_; }
    static Bounds withBottom(double y);
    void buildFree();
    void buildCourse();
    void addCanvas(Vec2 size, Vec2 place);
    void addWheel(const WheelRecord& record, const SavedDrawing& entry);
    void listenToCanvas();
    void beginStroke();
    void endStroke();
    void countDown();
    void setWheelAlpha(double alpha);

    CanvasLayerOptions options_;
    Vec2 area_;  // its size
    Ref<Group> car_, body_;
    Ref<GridCanvas> canvas_;
    Ref<Image> grey_, sketch_;
    Ref<Rect> carBounds_;
    Vec2 courseSize_;
    std::optional<WheelRack> rack_;
    std::vector<AttachmentRecord> unknownAttachments_;

    Mode mode_ = Mode::draw;
    bool isPaintReady_ = false, isChanged_ = false, countStarted_ = false;
    double nextStepTimer_ = 5000;  // ms
    std::optional<double> strokeSince_;
    Subscription everyTick_;
};

}  // namespace ruxi::car
