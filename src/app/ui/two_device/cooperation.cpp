// A half each: both children draw their parts of one character, which meet on the card.

#include "app/connect/connect_service.h"
#include "app/ui/two_device/random_role.h"
#include "app/ui/two_device/spine_coorperation.h"
#include "app/ui/two_device/timed_game.h"
#include "engine/display/helpers.h"
#include "lib/graphics/display.h"

namespace ruxi::two_device {

namespace {

constexpr double cooperationSeconds = 30, largestZoom = 2.2, zoomTime = 300;
constexpr Vec2 roleMargin{200, 200}, zoomMargin{300, 400};

class Cooperation : public TimedGame {
  public:
    explicit Cooperation(GamePage& page)
        : TimedGame(page, cooperationSeconds),
          otherCanvas_(page.addPartnerCanvas({0, 0, 0, 1})),
          canvas_(page.addOwnCanvas(canvasFactor)) {
        // A positive index from the page's parameters picks the half; zero or less means a random
        // one.
        const int half = page.params().configIndex;
        courseRole_ = SpineCoorperation::of(character_, half > 0 ? half : randomConfigIndex());
        page.addGuide(courseRole_, roleMargin);
        otherCanvas_->conceal();
    }

  private:
    GameCanvas& canvas() const override { return *canvas_; }

    // Zooms in on the own parts. The canvas goes along, so its units stay those of the partner.
    void onCounted() override {
        const std::optional<Bounds> region = courseRole_->getDrawRegion();
        // Without a region there is nothing to zoom in on, and the game begins at once at its
        // normal size.
        if (!region) return begin();
        const double fitting =
            getObjectScaleValue({region->width(), region->height()}, page_.sharedSize() - zoomMargin).x;
        // Never shrinks and never goes beyond the largest zoom: 0.7 becomes 1, and 3 becomes 2.2.
        const double factor = std::clamp(fitting, 1.0, largestZoom);
        // Brings the middle of the region to the middle of the page. With the page's centre at
        // 500, the region's at 600 and a factor of 2, the target is 500 - 100 * 2 = 300; the
        // region's centre then lies 200 from there, at 500.
        const Vec2 target = page_.centre() - (region->centre() - page_.centre()) * factor;
        canvas_->scale(factor, factor);
        putAt(*canvas_, target);
        // The canvas has jumped to its new place already, while the character glides there.
        // begin() waits for the end of the glide, when both match again. The character's scale is
        // multiplied, not replaced, to keep the size it had as a guide.
        page_.scene().transMgr.add(courseRole_, {.time = zoomTime,
                                                 .x = target.x,
                                                 .y = target.y,
                                                 .xScale = courseRole_->xScale * factor,
                                                 .yScale = courseRole_->yScale * factor,
                                                 .onComplete = [this] { begin(); }});
    }

    void onTouch(TouchPhase phase) override {
        TimedGame::onTouch(phase);
        // The first touch hides the model of the own parts, and it stays hidden between strokes.
        if (phase == TouchPhase::began) courseRole_->hideDraw();
    }

    void onUndo() override {
        TimedGame::onUndo();
        // Asked after the base class has undone the stroke, so the model returns as soon as the
        // last one is gone.
        if (canvas_->isEmpty()) courseRole_->showDraw();
    }

    GameResult result() override {
        // Both canvases go into one drawing, so that the halves lie over each other as a single
        // picture, without a score.
        return {.layout = "pingpong_complete", .drawings = {GameDrawing({canvas_, otherCanvas_})}};
    }

    void restart(connect::Service& service, const std::string& deviceId) override {
        service.onCooperationDraw(nextCharacter(), randomConfigIndex(), deviceId);
    }

    Ref<GameCanvas> otherCanvas_, canvas_;
    Ref<SpineCoorperation> courseRole_;
};

}  // namespace

std::unique_ptr<Game> makeCooperation(GamePage& page) {
    return std::make_unique<Cooperation>(page);
}

}  // namespace ruxi::two_device
