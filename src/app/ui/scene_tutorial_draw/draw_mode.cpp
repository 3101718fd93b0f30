#include "app/ui/scene_tutorial_draw/draw_mode.h"

#include <algorithm>
#include <cmath>

#include "app/courses/tutorial_draw_params.h"
#include "app/drawings/drawing_loader.h"
#include "app/ui/scene_tutorial_draw/course_mode.h"
#include "app/ui/scene_tutorial_draw/custom_page.h"
#include "lib/layout/layout_node.h"
#include "lib/storage/data_manager.h"
#include "lib/system/screen.h"

namespace ruxi::tutorial_draw {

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

Vec2 courseCanvasSize() {
    return {screen().RW * screen().RH / Worktable::drawingBounds().height(), screen().RH};
}

namespace {

// The strokes that follow go into the page's stream.
void paintHidden(CustomPage& page, std::optional<DrawingLoader>& loader, std::function<void()> done) {
    page.canvasLayer().isVisible = false;
    loader->paint([&page, &loader, done = std::move(done)] {
        loader.reset();
        page.canvasLayer().isVisible = true;
        page.canvasLayer().setPacker(page.saver().packer());
        done();
    });
}

// --- An empty sheet, perhaps with something to draw on

class FreeMode : public DrawMode {
  public:
    explicit FreeMode(std::string objectFile) : objectFile_(std::move(objectFile)) {}

    Ref<CanvasManager> createCanvasLayer(CustomPage& page) override {
        const Ref<CanvasManager> sheet = newCanvasLayer(page, {.width = screen().RW,
                                                               .height = screen().RH,
                                                               .packer = page.saver().packer(),
                                                               .isFreeMode = true});
        sheet->endUndo();
        return sheet;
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

// --- The drawing of the device that invited

class RemoteMode : public FreeMode {
  public:
    explicit RemoteMode(std::string stream) : FreeMode(""), stream_(std::move(stream)) {}

    void load(CustomPage& page, std::function<void()> done) override {
        page.canvasLayer().setPacker(nullptr);
        loader_.emplace(page.canvasLayer(), std::move(stream_));
        page.saver().packer()->load(loader_->stream());
        paintHidden(page, loader_, std::move(done));
    }

    void start(CustomPage& page) override {
        page.canvasLayer().setPaintReady(true);
        FreeMode::start(page);
        page.showNextStep();
    }

  private:
    std::string stream_;
    std::optional<DrawingLoader> loader_;
};

// --- A saved drawing

// A canvas grows by whole pixels on each side: old strokes and pictures then stay on the
// same pixels, however often the drawing is opened.
double grownSide(double own, double needed) {
    const double pixels = std::round(own);
    return pixels + 2 * std::ceil(std::max(0.0, std::round(needed) - pixels) / 2);
}

class EditMode : public DrawMode {
  public:
    explicit EditMode(SavedDrawing drawing) : drawing_(std::move(drawing)) {}

    Ref<CanvasManager> createCanvasLayer(CustomPage& page) override {
        const std::optional<Json> course = Data.loadJson(drawing_.dataDir + "course.json");
        hasCourse_ = course.has_value();
        if (hasCourse_) page.saver().setCourse(*course);
        const double width = hasCourse_ ? courseCanvasSize().x : screen().RW;
        // One from a larger screen keeps what lies outside of this one. In a game for two the canvas was
        // larger than what the children saw of it.
        const DrawingInfo info = loadDrawing(drawing_.dataDir + "data.json").value_or(DrawingDocument{}).info;
        const Vec2 own = info.isRemote() ? Vec2{} : info.canvasSize;
        return newCanvasLayer(page,
                              {.width = grownSide(own.x, width), .height = grownSide(own.y, screen().RH)});
    }

    void load(CustomPage& page, std::function<void()> done) override {
        loader_.emplace(page.canvasLayer(), drawing_);
        page.saver().load(loader_->stream(), loader_->picturedBytes());
        paintHidden(page, loader_, std::move(done));
    }

    void start(CustomPage& page) override {
        constexpr double brushSize = 0.6;
        page.adoptAttachments();
        if (!page.showNextStep()) page.canvasLayer().awaitFirstStroke();  // all old ones are lost
        page.setSliderValue(brushSize);
        page.canvasLayer().setEditTransform(!hasCourse_);
        page.prepareToDraw();
    }

  private:
    SavedDrawing drawing_;
    bool hasCourse_ = false;
    std::optional<DrawingLoader> loader_;
};

}  // namespace

std::unique_ptr<DrawMode> createDrawMode(const TutorialDrawParams& params) {
    if (!params.dataDir.empty()) return std::make_unique<EditMode>(SavedDrawing{params.dataDir, params.type});
    if (params.character) return std::make_unique<CourseMode>(*params.character);
    if (!params.bytesData.empty()) return std::make_unique<RemoteMode>(params.bytesData);
    return std::make_unique<FreeMode>(params.objectFile);
}

}  // namespace ruxi::tutorial_draw
