// The contest: both children copy one character, and may throw three props at each other.

#include "app/connect/connect_service.h"
#include "app/courses/spine_record.h"
#include "app/ui/two_device/magic_props.h"
#include "app/ui/two_device/timed_game.h"
#include "lib/config/app.h"
#include "lib/system/screen.h"

namespace ruxi::two_device {

namespace {

constexpr double contestSeconds = 60, cellSize = 15, modelAlpha = 0.1, modelFadeTime = 1000;
constexpr Vec2 contestRoleMargin{200, 350};

class Contest : public TimedGame {
  public:
    explicit Contest(GamePage& page)
        : TimedGame(page, contestSeconds),
          otherCanvas_(page.addPartnerCanvas<GridMultitouchCanvas>(partnerBlue, grid_)),
          canvas_(page.addOwnCanvas<GridMultitouchCanvas>(canvasFactor, grid_)),
          courseRole_(character_.createRole()),
          props_(page.scene(), page.underMask(), page.scene().view(),
                 [this](const std::string& name) { throwProp(name); }) {
        // The partner's strokes are collected here all through the round but stay out of sight
        // until the result.
        otherCanvas_->conceal();
        courseRole_->alpha = modelAlpha;
        page.addGuide(courseRole_, contestRoleMargin);
        // Taken once, after the guide was added. Ids become indices because the strokes store
        // indices, and the score compares the two sets.
        const auto idAt = [this](Vec2 point) { return grid_.getIdInPosition(point); };
        for (const std::string& id : courseRole_->getGrids(*canvas_, idAt))
            courseGrids_.insert(Grid::getIndexInId(id));
    }

  private:
    GameCanvas& canvas() const override { return *canvas_; }

    // The faint character fades out while a finger draws and comes back on release.
    void onTouch(TouchPhase phase) override {
        TimedGame::onTouch(phase);
        if (phase == TouchPhase::began) fadeModel(0);
    }

    void onFingerRelease() override {
        TimedGame::onFingerRelease();
        fadeModel(modelAlpha);
    }

    void fadeModel(double alpha) {
        // A tap shorter than the fade would otherwise leave two transitions pulling alpha in
        // opposite directions.
        page_.scene().transMgr.cancel(courseRole_.get());
        page_.scene().transMgr.add(courseRole_, {.time = modelFadeTime, .alpha = alpha});
    }

    void throwProp(const std::string& name) {
        page_.base().sendSignal("magic_props", name);
        // In the simulator the prop also plays on this side, so that its effect can be seen there.
        if (app().pf.isSimulator) props_.play(name);
    }

    void onSignal(const std::string& event, const std::string& bytes) override {
        // A prop only takes effect while the partner may draw. The signal goes on to the base
        // class in either case, as that handles the other events.
        if (event == "magic_props" && mayPartnerDraw()) props_.play(bytes);
        TimedGame::onSignal(event, bytes);
    }

    void onDrawingOver() override { props_.hidePicker(); }

    void onStop() override {
        TimedGame::onStop();
        props_.clear();
    }

    GameDrawing scored(const Ref<GridMultitouchCanvas>& canvas) const {
        // An empty canvas yields a drawing without a score, which differs from a score of 0.
        if (canvas->isEmpty()) return GameDrawing({canvas});
        // The painted cells are spread by 1 first, so a stroke slightly beside the character still
        // counts. With 200 cells in the character and 150 of them reached, the score is 0.75.
        return GameDrawing({canvas}, calcScore(courseGrids_, Grid::spread(canvas->getRecordGrids(), 1)));
    }

    GameResult result() override {
        // The own drawing comes first and the partner's second.
        return {.layout = "vs_complete", .drawings = {scored(canvas_), scored(otherCanvas_)}};
    }

    void restart(connect::Service& service, const std::string& deviceId) override {
        service.onVsDraw(nextCharacter(), deviceId);
    }

    // Has to stay declared before the canvases: members are built in this order, and both canvases
    // are given the grid.
    const Grid grid_{{screen().CX, screen().CY}, cellSize, cellSize};
    Ref<GridMultitouchCanvas> otherCanvas_, canvas_;
    Ref<SpineRecord> courseRole_;
    CellSet courseGrids_;
    MagicProps props_;
};

}  // namespace

std::unique_ptr<Game> makeContest(GamePage& page) {
    return std::make_unique<Contest>(page);
}

}  // namespace ruxi::two_device
