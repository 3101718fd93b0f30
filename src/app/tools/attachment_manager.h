#pragma once

#include <optional>
#include <vector>

#include "app/tools/tool_page.h"
#include "lib/system/object_trans.h"
#include "strokes/drawing/canvas_manager.h"

namespace ruxi {

// Looks after the stickers on a drawing: knows which one is selected, turns and
// mirrors it with three buttons at the edge of the screen, keeps all of them within
// the drawing and their number within limits.
class AttachmentManager : public Group {
  public:
    AttachmentManager(ToolPage& page, CanvasManager& canvasLayer) : page_(page), canvasLayer_(canvasLayer) {}

    // The one placed or moved last. Nothing when that is gone.
    Ref<Sticker> topActiveObject() const;

    // While a finger drags a sticker the buttons act on that too.
    void active(const Ref<Sticker>& sticker);
    void deactive(const Ref<Sticker>& sticker);
    bool isDragging() const;

    // Removes a sticker.
    void deleteSticker(const Ref<Sticker>& sticker);
    // Selects the sticker on top. Where there are too many, those placed before it go.
    void checkActive();
    // A sticker was turned, mirrored or resized: saves the drawing.
    void finishChange();
    // Slides a sticker that sticks out back into the drawing.
    void checkBounds(DisplayObject& sticker);

    // The buttons are there only while there are stickers.
    void show();
    void hide();

  protected:
    void build() override;
    void onRemove() override { setTurn(0); }

  private:
    void addTurnButton(int direction, double place);
    void setTurn(int direction);
    void turn();
    void flip();
    bool checkAmount(const Sticker* latest) const;

    ToolPage& page_;
    CanvasManager& canvasLayer_;
    std::vector<Ref<Sticker>> activeObjects_;
    Ref<Sticker> topActiveObject_;
    int turn_ = 0;  // 1 clockwise, -1 the other way, as long as its button is held
    Ref<Group> buttons_;
    std::optional<ObjectTrans> slide_;
    Subscription everyTick_;
};

}  // namespace ruxi
