#include "app/tools/brush_preview_layout.h"

namespace ruxi {

void BrushPreviewLayout::build() {
    const Ref<LayoutNode> layout =
        createIn<LayoutNode>(*this, "assets/images/scene/draw/brush_preview/layout.json");
    const LayoutRecord& room = layout->info("group/preview");
    const Ref<Group> place = layout->getChild("group/preview").as<Group>();
    preview_ = createIn<BrushPreview>(*place, brush_, room.width, room.height);
    layout->centering();
    layout->x = layout->y = 0;
}

void BrushPreviewLayout::update(const DisplayObject& thumb, const BaseBrush* brush) {
    if (brush) preview_->setBrush(*brush);
    const Bounds knob = thumb.contentBounds();
    constexpr double rise = 0.35;
    const Vec2 place =
        parent()->contentToLocal({knob.centre().x, knob.yMin - rise * localBounds()->height()});
    x = place.x;
    y = place.y;
    preview_->refresh();
}

}  // namespace ruxi
