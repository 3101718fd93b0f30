#pragma once

#include <array>
#include <optional>
#include <vector>

#include "lib/scenes/context.h"
#include "lib/system/callback.h"
#include "lib/ui/ui.h"
#include "strokes/records/drawing_info.h"
#include "strokes/replay/stroke_player.h"

namespace ruxi {

struct ReplayPopupOptions {
    std::optional<Vec2> place;  // of the content's centre; unless given, the screen's
    double scaleValue = 1;
    double width = 0, height = 0;          // of the panel and the canvases before scaling; 0: the usable area
    std::array<int, 2> drawSpeed{5, 20};   // of the layers, in points a tick
    bool manualStep = false;               // waits for playNextStep() after each step …
    bool manualStepButton = false;         // … or for this button
    bool isBare = false;                   // lies in a popup that has a panel and a cross already
    double rotation = 0;                   // of the drawing …
    std::string orientation = "portrait";  // … which fits the device held like this
    double orientationDir = 1;             // -1 on a tablet that was last held upside down
    int numCanvas = 2;                     // of a drawing: one for each of its layers
};

// Replays a document over the screen, one player after the other, on a panel
// that lets no touch through. What lies around the strokes is added on request.
class ReplayPopup : public Group {
  public:
    using Options = ReplayPopupOptions;

    Signal<> onStepComplete;
    Signal<> onBigStepComplete;  // a player is done, and another one follows
    Signal<> onAllComplete;

    // Without anything to replay it completes at once.
    void play();
    void playNextStep();
    void stop();
    void setManualStep(bool isManual);

    // Under the strokes; the document's own unless others are given.
    void showPhotos() { showPhotos(info_.photos); }
    void showPhotos(const std::vector<PhotoRecord>& photos);
    void showAttachments();  // over them
    const DrawingInfo& info() const { return info_; }

    // From now on the drawing turns with the device, of which the program event "orientation" tells.
    void addOrientationListener();

    // Fades in.
    void popup(Callback<> done = {});
    // Slides in from a place.
    void moveIn(Vec2 from, Callback<> done = {}, double time = 250, Easing easing = Easing::outElastic);
    // Stops and fades out. It is to be removed then.
    void onClose(Callback<> done = {});

  protected:
    explicit ReplayPopup(ReplayPopupOptions options) : options_(options) {}
    void build() override;
    void onRemove() override {
        turns_.reset();
        resumes_.reset();
    }

    // Makes the players, in the order they play in.
    virtual std::vector<Ref<StrokePlayer>> createPlayers(Group& group) = 0;
    ReplayOptions replayOptions(int layer) const;

    DrawingInfo info_;

  private:
    void createNextStepButton();
    void endPlayer();
    void redraw();
    void turnTo(const std::string& orientation);

    ReplayPopupOptions options_;
    Ref<Group> canvasGroup_;
    Ref<ui::Button> nextStep_;  // or none
    std::vector<Ref<StrokePlayer>> players_;
    std::size_t current_ = 0;
    bool waitsForPlayer_ = false;  // the next player waits for the button
    Subscription turns_, resumes_;
    Context context_;
};

// The panel of a replay, as large as the usable area.
Ref<Rect> createReplayPanel(Group& parent);
// The cross in the top right corner of a panel.
Ref<ui::Button> createCloseButton(Group& parent, const Rect& panel, Context& context, Callback<> onClose);
void fadeIn(const Ref<DisplayObject>& popup, TransitionManager& transMgr, Callback<> done, double time = 250,
            Easing curve = Easing::linear);
void fadeOut(const Ref<DisplayObject>& popup, TransitionManager& transMgr, Callback<> done);

}  // namespace ruxi
