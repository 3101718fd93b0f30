#pragma once

#include "app/ui/scene_webview/cell.h"

namespace ruxi::webview {

class ZoomCard;

struct ZoomCardOptions {
    std::string actionName, actionImage;
    // Its button was pressed. The card waits, greyed and without buttons, until it is told to fly.
    Callback<ZoomCard&> onAction;
};

// A drawing that has come out of its cell, large, with one thing to do and a way back.
class ZoomCard : public Group {
  public:
    using Options = ZoomCardOptions;
    ZoomCard(ZoomCardOptions options, Context& owner, Cell& cell)
        : options_(std::move(options)), owner_(owner), cell_(&cell) {}

    // Both remove the card at their end.
    void flyBack() { flyTo(startPlace_, startScale_); }
    void flyTo(Vec2 place, double scale);

  protected:
    void build() override;

  private:
    void addButtons(const Image& frame);
    void act();

    ZoomCardOptions options_;
    Context& owner_;
    Ref<Cell> cell_;
    Ref<Rect> veil_, upperVeil_;
    Ref<Group> card_, buttons_;
    Vec2 startPlace_;
    double startScale_ = 1;
    bool isReady_ = false;  // the card has arrived, and none of its buttons was pressed yet
};

}  // namespace ruxi::webview
