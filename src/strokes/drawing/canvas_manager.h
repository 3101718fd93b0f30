#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/display/image.h"
#include "lib/system/transition_manager.h"
#include "strokes/canvas/multitouch_canvas.h"
#include "strokes/drawing/drawing_page.h"
#include "strokes/drawing/sticker_layer.h"

namespace ruxi {

struct RemoteTouch;
class WheelRack;

struct CanvasManagerOptions {
    double width = 1536, height = 2048;
    Ref<DrawDataPacker> packer;  // without one nothing is written
    Bounds drawingBounds;        // the part of the screen that is left for drawing
    bool isFreeMode = false;     // shows the next button a while after the first stroke
};

// Which strokes a recorded step is made of, on each canvas.
struct NewRecords {
    std::shared_ptr<StrokeRecord> outline, color;
};

struct BoundsOptions {
    bool noStickers = false;
    bool outlineOnly = false;
    std::optional<Bounds> clip;
    bool ignoreScale = false;  // for the bounds on screen: as if the drawing had scale 1
};

// A drawing as the page sees it: an outline canvas over a colour canvas, both drawn
// on with one brush, stickers over them and photos under them. It knows when the
// child draws and when it places stickers, restores a saved drawing and describes a
// new one. The canvases themselves are there for all that concerns only one of them.
//
// The middle of the drawing is its origin. Bounds are design coordinates: as they
// would be with the manager on the screen's centre at scale 1.
class CanvasManager : public Group, public StickerLayer {
  public:
    using Options = CanvasManagerOptions;
    // The page holds the manager and outlives it.
    CanvasManager(CanvasManagerOptions options, DrawingPage& page)
        : options_(std::move(options)), page_(page) {}

    CanvasSignals& signals() const { return outlineCanvas().signals(); }  // of both canvases

    MultitouchCanvas& outlineCanvas() const { return *canvasList_[0]; }
    MultitouchCanvas& colorCanvas() const { return *canvasList_[1]; }
    MultitouchCanvas& getCurrentCanvas() const { return *canvasList_[current_]; }
    void setCurrentCanvas(int layer) { current_ = layer == 2 ? 1 : 0; }
    void setDrawable(bool isDrawable);  // the current one; the other never is
    void setPacker(const Ref<DrawDataPacker>& packer);

    BaseBrush& brush() { return *brush_; }
    void shareBrushOf(const CanvasManager& other);
    void setBrushMode(BrushMode mode);  // while it erases, the other canvas pales
    // The brush gets the size that was last chosen for this preset.
    void setBrushPreset(const BrushPreset& preset);
    void setBrushSizeScale(double scale);
    bool isDrawingOutline() const { return current_ == 0 && !brush_->isEraserMode(); }

    // Commits what was drawn since the last time.
    NewRecords record();  // on the current canvas
    NewRecords recordAll();
    bool hasNoRecord() const;  // nothing is drawn at all
    // From now on nothing is taken back, so an hour of drawing takes no more memory than a minute.
    void endUndo();

    // From now on strokes are cut off at the edge of the drawing area.
    void prepareToColor();
    void prepareToDraw();
    void prepareToAttach();
    void updateColouringTransform(const Placement& transform) { colouringTransform_ = transform; }
    // Glides there, instead of wherever it was going.
    void moveTo(const Placement& transform, double time = 300);
    // Where it has to lie for a painting, in design coordinates, to be seen in the drawing
    // area: lifted, or made smaller down to `leastScale`, while the canvas reaches across the screen.
    Placement placementToFit(const Bounds& painting, double leastScale = 0) const;
    // Fits a reopened drawing into the drawing area, if it followed a course.
    void setEditTransform(bool noCourse);
    // Shows the page's next button a while after the first stroke.
    void awaitFirstStroke();
    // Enough was drawn for the drawing to have bounds.
    void setPaintReady(bool isReady) { isPaintReady_ = isReady; }

    Bounds getBounds() const override { return options_.drawingBounds; }
    Bounds getMaxBounds() const;  // where wheels may be dropped
    Bounds getRecordBound(const BoundsOptions& which = {}) const;
    // The same where it is seen now.
    Bounds getRecordBoundWithTransform(const BoundsOptions& which = {}) const;
    // The same within the usable area.
    Bounds getClampedRecordBound(BoundsOptions which = {}) const;
    // A container around the whole drawing as it is seen now, in the manager's parent.
    Ref<Container> prepareToSave();

    // Wheels lie over the stickers.
    WheelRack wheels() const;
    // Puts a demonstration over all colours and stickers, and the outlines over that.
    void addPlayerToMiddleLayer(const Ref<DisplayObject>& player);

    // A picture of a part that need not be drawn.
    struct Photo {
        Ref<DisplayObject> object;
        std::string filename;
    };
    // They belong to the drawing from now on, although they still lie elsewhere, in a frame like its own.
    void countThePartsThatNoNeedToDraw(const std::vector<Photo>& photos);
    // They come onto the drawing and keep their place, under all others.
    void addThePartsThatNoNeedToDraw(const std::vector<Photo>& photos);

    // From now on the page's tools make room for strokes, and each stroke is saved.
    void cleanTheWorkspaceWhenDrawing();

    // The pictures of both canvases, which are read beside the main thread. Whoever is about to edit() a
    // drawing may hold them until then.
    using Pictures = std::array<Ref<Texture>, 2>;
    static Pictures loadPictures(const std::string& dataDir, Folder folder = Folder::documents);
    // Restores what lies around the strokes of a saved drawing and, of one that was
    // finished, its pictures. Returns whether both canvases got theirs: their strokes
    // need no painting then.
    bool edit(const std::string& dataDir, Folder folder, bool isTemporary);
    // The restored pictures show more than the strokes hold: they count as drawn.
    void countPictures() { arePicturesCounted_ = true; }
    std::string fromTpl;
    int editTimes = 0;
    DrawingInfo toData() const;

    // Draws and records the steps of both canvases.
    void drawRecordData(const DrawingLayers& layers);
    // Draws a stream; with `isFake` it only remembers the strokes.
    void drawRecordDataLocally(DrawDataReader& reader, bool isFake = false);
    // One phase of a finger on another device. False when it is invalid.
    bool drawRemoteData(std::string_view text);
    bool drawRemoteTouch(const RemoteTouch& touch);
    // Ends the strokes of another device. To be called when that has left.
    void endRemoteFingers();

    // The whole drawing with some border, one pixel a unit, or as many pixels wide as wanted at the most.
    // Nothing when it is empty.
    Ref<CanvasTexture> createPicture(double border = 32, double widest = largestCanvas) const;

  protected:
    void build() override;

  private:
    Group& stickerGroup() const override { return *body_; }
    void listenTo(MultitouchCanvas& canvas);
    void countDown();
    Bounds boundsOf(const DisplayObject& object) const;
    void restorePicture(MultitouchCanvas& canvas, const Ref<Image>& picture);

    CanvasManagerOptions options_;
    DrawingPage& page_;
    std::shared_ptr<BaseBrush> brush_ = std::make_shared<BaseBrush>();
    Ref<Group> car_, body_;
    std::array<Ref<MultitouchCanvas>, 2> canvasList_;  // outline, colours
    int current_ = 0;
    std::vector<Photo> photo_;                    // front to back
    std::vector<AttachmentRecord> lostStickers_;  // whose pictures the program lacks
    std::vector<PhotoRecord> lostPhotos_;

    struct ChosenSize {
        double size, sliderValue;
    };
    std::map<std::string, ChosenSize, std::less<>> brushPresetDict_;

    Placement colouringTransform_;
    std::optional<Bounds> artworkBounds_, paintingBounds_;
    bool isPaintReady_ = false, arePicturesCounted_ = false;

    double nextStepTimer_ = 5000;  // ms
    bool countStarted_ = false, hasDrawData_ = false, isPaused_ = false;
    bool makesRoom_ = false;
    bool isDrawingRemote_ = false;  // the tools make no room for another child's strokes
    std::optional<double> roomSince_;
    TransitionManager transMgr_;
    Subscription everyTick_;
};

}  // namespace ruxi
