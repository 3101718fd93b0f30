#pragma once

#include <optional>
#include <vector>

#include "lib/scenes/context.h"
#include "lib/system/callback.h"
#include "lib/system/object_trans.h"
#include "strokes/drawing/sticker_layer.h"

namespace ruxi {

// Looks after the stickers on a drawing: knows which one is selected, turns and
// mirrors it with three buttons at the edge of the screen, keeps all of them within
// the drawing and their number within limits.
class AttachmentManager : public Group {
  public:
    // `onChange`: a sticker was placed, changed or taken away.
    AttachmentManager(Context& context, StickerLayer& canvasLayer, Callback<> onChange = {})
        : context_(context), canvasLayer_(canvasLayer), onChange_(std::move(onChange)) {}

    StickerLayer& canvasLayer() const { return canvasLayer_; }

    // The selected sticker: the one placed or moved last. Nothing when it is gone.
    Ref<Sticker> topActiveObject() const;

    // A finger takes hold of a sticker. While it does, the buttons act on that too.
    void active(const Ref<Sticker>& sticker);
    void deactive(const Ref<Sticker>& sticker);
    bool isDragging() const;
    // Whether its middle lies on the layer, and not only its rim.
    virtual bool isOverLayer(const Sticker& sticker) const;
    // A finger let go of it: it is placed and selected, or vanishes.
    void drop(const Ref<Sticker>& sticker);

    // Removes a sticker.
    void deleteSticker(const Ref<Sticker>& sticker);
    // Selects the sticker on top. Where there are too many, those placed before it go.
    void checkActive();
    // A sticker was turned, mirrored or resized.
    void finishChange();
    // Slides a sticker that sticks out back into the drawing.
    void checkBounds(DisplayObject& sticker) { checkBounds(sticker, canvasLayer_.getBounds()); }
    void checkBounds(DisplayObject& sticker, const Bounds& area);

    // The stroke around a sticker is equally wide at any scale.
    static void setTargetStrokeWidth(Sticker& sticker);
    void hideAllStroke();

    // The buttons are there only while there are stickers. Hiding drops what fingers still hold.
    void show();
    void hide();

  protected:
    void build() override;
    void onRemove() override { setTurn(0); }
    // A dropped sticker is about to be placed.
    virtual void makeRoomFor(const Sticker&) {}

  private:
    void addTurnButton(int direction, double place);
    void select(const Ref<Sticker>& sticker);
    void hideButtons();
    void setTurn(int direction);
    void turn();
    void flip();
    bool checkAmount(const Sticker* latest) const;

    Context& context_;
    StickerLayer& canvasLayer_;
    Callback<> onChange_;
    std::vector<Ref<Sticker>> activeObjects_;
    Ref<Sticker> topActiveObject_;
    int turn_ = 0;  // 1 clockwise, -1 the other way, as long as its button is held
    Ref<Group> buttons_;
    std::optional<ObjectTrans> slide_;  // nothing for a manager without buttons
    Subscription everyTick_;
};

}  // namespace ruxi
