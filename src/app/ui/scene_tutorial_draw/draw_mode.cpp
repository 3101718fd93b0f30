#include "app/ui/scene_tutorial_draw/draw_mode.h"

#include <algorithm>

#include "app/drawings/open_drawing.h"
#include "app/ui/scene_tutorial_draw/custom_page.h"
#include "app/ui/scene_tutorial_draw/scene_tutorial_draw.h"
#include "lib/layout/layout_node.h"
#include "lib/storage/data_manager.h"
#include "lib/system/screen.h"

namespace ruxi::tutorial_draw {

namespace {

constexpr double largestCanvas = 4096;  // that pictures can be made of

Ref<CanvasManager> newCanvasLayer(CustomPage& page, CanvasManagerOptions options) {
    options.width = std::min(options.width, largestCanvas);
    options.height = std::min(options.height, largestCanvas);
    options.drawingBounds = Worktable::drawingBounds();
    const Ref<CanvasManager> canvasLayer = createIn<CanvasManager>(page, std::move(options), page);
    canvasLayer->x = screen().CX;
    canvasLayer->y = screen().CY;
    canvasLayer->setDrawable(false);
    return canvasLayer;
}

// --- An empty sheet, perhaps with something to draw on

class FreeMode : public DrawMode {
  public:
    explicit FreeMode(std::string objectFile) : objectFile_(std::move(objectFile)) {}

    Ref<CanvasManager> createCanvasLayer(CustomPage& page) override {
        return newCanvasLayer(page, {.width = screen().RW,
                                     .height = screen().RH,
                                     .packer = page.saver().packer(),
                                     .isFreeMode = true});
    }

    void start(CustomPage& page) override {
        if (!objectFile_.empty())
            page.canvasLayer().addThePartsThatNoNeedToDraw({{createObject(page), objectFile_}});
        page.canvasLayer().prepareToColor();
        page.prepareToDraw();
    }

  private:
    Ref<DisplayObject> createObject(Group& page) const {
        if (objectFile_.ends_with("layout.json")) {
            const Ref<LayoutNode> object = createIn<LayoutNode>(page, objectFile_);
            object->centering();
            return object;
        }
        const Vec2 place = Worktable::drawingBounds().centre();
        const Ref<Image> object = createIn<Image>(page, objectFile_, screen().CX, place.y);
        object->scale(0.85, 0.85);
        return object;
    }

    std::string objectFile_;
};

// --- A saved drawing

class EditMode : public DrawMode {
  public:
    explicit EditMode(SavedDrawing drawing) : drawing_(std::move(drawing)) {}

    Ref<CanvasManager> createCanvasLayer(CustomPage& page) override {
        const std::optional<Json> course = Data.loadJson(drawing_.dataDir + "course.json");
        hasCourse_ = course.has_value();
        if (hasCourse_) page.saver().setCourse(*course);
        // One that followed a course is made smaller: its canvas still reaches to the edges.
        const double factor = hasCourse_ ? screen().RH / Worktable::drawingBounds().height() : 1;
        // One from a larger screen keeps what lies outside of this one.
        const Vec2 own =
            loadDrawing(drawing_.dataDir + "data.json").value_or(DrawingDocument{}).info.canvasSize;
        const Ref<CanvasManager> canvasLayer = newCanvasLayer(
            page, {.width = std::max(screen().RW * factor, own.x), .height = std::max(screen().RH, own.y)});
        const OpenedDrawing opened = openDrawing(*canvasLayer, drawing_);
        page.saver().load(opened.stream, opened.picturedBytes);
        canvasLayer->setPacker(page.saver().packer());
        return canvasLayer;
    }

    void start(CustomPage& page) override {
        constexpr double brushSize = 0.6;
        page.adoptAttachments();
        page.showNextStep();
        page.setSliderValue(brushSize);
        page.canvasLayer().setEditTransform(!hasCourse_);
        page.prepareToDraw();
    }

  private:
    SavedDrawing drawing_;
    bool hasCourse_ = false;
};

}  // namespace

std::unique_ptr<DrawMode> createDrawMode(const TutorialDrawParams& params) {
    if (!params.dataDir.empty()) return std::make_unique<EditMode>(SavedDrawing{params.dataDir, params.type});
    return std::make_unique<FreeMode>(params.objectFile);
}

}  // namespace ruxi::tutorial_draw
