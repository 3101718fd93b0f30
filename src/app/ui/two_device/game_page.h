#pragma once

#include "app/connect/base_step_controller.h"
#include "app/ui/two_device/game.h"
#include "engine/display/image.h"

namespace ruxi::two_device {

struct GamePageOptions {
    connect::Mode mode;
    RemoteDrawParams params;
    std::unique_ptr<Game> (*makeGame)(GamePage&);
    Callback<> onEnded;
    Callback<> onLeave;  // by the back button, or after the partner was lost
    Callback<const std::string&> onEmoji;
    Callback<> onAgain;  // the partner asks for another round
};

// What the four games have in common. It begins masked. From the back: guides, the partner's
// canvas, the own one, strips over what the partner's screen lacks, controls under the mask,
// the mask, controls over it, and the buttons in the corners.
class GamePage {
  public:
    GamePage(MyScene& scene, GamePageOptions options);
    GamePage(const GamePage&) = delete;
    ~GamePage();

    MyScene& scene() const { return scene_; }
    const RemoteDrawParams& params() const { return options_.params; }
    connect::BaseCustomPage& base() { return base_; }
    Game& game() const { return *game_; }
    Vec2 sharedSize() const { return sharedSize_; }
    Vec2 centre() const { return centre_; }  // of the shared area

    // --- Building

    Group& underMask() const { return *underMask_; }
    Group& overMask() const { return *overMask_; }
    // The canvas is `sizeFactor` times as large as the screen. A partner without a canvas of its own draws on
    // this one.
    template <class Canvas = GameCanvas, class... Args>
    Ref<Canvas> addOwnCanvas(double sizeFactor, Args... args) {
        const Ref<Canvas> canvas(createIn<Canvas>(*canvases_, canvasOptions(sizeFactor), args...));
        useAsOwn(canvas);
        return canvas;
    }
    template <class Canvas = GameCanvas, class... Args>
    Ref<Canvas> addPartnerCanvas(const Colour& colour, Args... args) {
        const Ref<Canvas> canvas(createIn<Canvas>(*canvases_, canvasOptions(1), args...));
        useAsPartners(canvas, colour);
        return canvas;
    }
    // Fits a character into the shared area less a margin, behind the canvases.
    void addGuide(const Ref<DisplayObject>& role, Vec2 margin);
    // Over the mask, and hidden. It is named after its picture.
    Ref<ui::Button> addButton(const std::string& name, Vec2 place, Callback<> onRelease);
    // Over the mask, below `top`, and hidden. It tells a child that the other one has its turn.
    Ref<Image> addHourglass(double top);

    // --- Playing

    void setMask(bool isActive) { mask_->isVisible = isActive; }
    void showUndo(bool isShown) { undoButton_->isVisible = isShown; }
    void showFinish(bool isShown);
    void hideTvButton() { steps_->tvButton().isVisible = false; }
    std::string text(const std::string& key) const;
    // Rings, and says that text.
    void announce(const std::string& key) const;
    void askToFinish(Callback<> onYes, Callback<> onNo = {});
    void closeQuestion();

    bool hasOwnStrokes() const { return canvas_ && !canvas_->isEmpty(); }
    // Take back the last stroke that is in no step yet, also on the TV. False when there is none.
    bool undoOwn();
    bool undoPartners();
    // Ends the strokes under way, own and remote, for everybody.
    void endStrokes();
    void endOwnStrokes();  // the partner draws on
    void end();

  private:
    connect::BaseCustomPageOptions baseOptions();
    void addLayers();
    void addCovers();
    MultitouchCanvasOptions canvasOptions(double sizeFactor) const;
    void placeCanvas(GameCanvas& canvas) const;
    void useAsOwn(const Ref<GameCanvas>& canvas);
    void useAsPartners(const Ref<GameCanvas>& canvas, const Colour& colour);
    void send(const TouchEvent& event);
    bool undo(GameCanvas& canvas, const char* tvEvent);
    std::string getDrawBytesData() const;
    void stop();
    void onPartnerLost();

    MyScene& scene_;
    GamePageOptions options_;
    Vec2 sharedSize_, centre_;
    Ref<Group> root_, canvases_, covers_, underMask_, overMask_;
    Ref<Rect> mask_;
    Ref<ui::Button> undoButton_;
    Ref<GameCanvas> canvas_, otherCanvas_;
    BaseBrush partnerPen_;
    connect::BaseCustomPage base_;
    Ref<connect::BaseStepController> steps_;
    std::unique_ptr<Game> game_;
    bool isPlaying_ = true;
    Dialog question_;
    Subscription touches_, releases_, ticks_;
};

// The partner's crayon, where the two drawings are told apart.
inline const Colour partnerBlue{0, 0.4, 0.8, 1};

}  // namespace ruxi::two_device
