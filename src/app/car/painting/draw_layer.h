#pragma once

#include "app/car/painting/spine_canvas_layer.h"
#include "app/tools/drawing_sound.h"
#include "levels/runtime/level_context.h"
#include "lib/scenes/context.h"
#include "lib/system/object_trans.h"
#include "lib/ui/ui.h"

namespace ruxi::car {

// A sheet that slides over a level, with a figure to paint and the tools of the car page. Once every
// paintable part has some paint it can be confirmed: it slides away and reports to the level. It begins
// below the screen.
class DrawLayer : public levels::PaintingLayer {
  public:
    DrawLayer(levels::LevelContext& ctx, std::string figure, Ref<DisplayObject> tag);

    void show(double time) override;
    void hide() override;
    void start() override;  // a moment later the figure lays its parts out

    SpineCanvasLayer& canvasLayer() const { return *canvasLayer_; }
    Ref<SpineAnimation> clonePainting(Group& parent) const override {
        return canvasLayer_->figure().cloneIn(parent);
    }

  private:
    void build() override;
    void onRemove() override;
    void addPreview();
    void addSmallCopy(double bottom);
    void addConfirmButton();
    void offerConfirm();
    void confirm();
    void clear();

    Ref<levels::LevelContext> ctx_;  // until it is removed
    std::string jsonName_;
    Ref<DisplayObject> tag_;
    Context context_;
    std::optional<DrawingSound> sound_;  // while it is shown
    std::optional<ObjectTrans> slide_;
    Ref<SpineCanvasLayer> canvasLayer_;
    Ref<ui::SwitchButton> go_;
};

// For HostServices::newPaintingLayer. Throws for a figure that is not among the resources.
Ref<levels::PaintingLayer> newDrawLayer(levels::LevelContext& ctx, const std::string& figure,
                                        const Ref<DisplayObject>& tag);

}  // namespace ruxi::car
