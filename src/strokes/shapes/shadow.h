#pragma once

#include <functional>
#include <optional>
#include <queue>

#include "engine/display/canvas_texture.h"
#include "engine/display/group.h"
#include "engine/display/image.h"

namespace ruxi {

// A soft grey shadow around a picture, drawn once and shown twice: a little up
// and left, and a little down and right. Put it beneath what casts it.
class Shadow : public Group {
  public:
    enum class Look { blur, outline };

    // Of a picture, a texture or a material, as large as it is shown.
    Shadow(const Fill& fill, double width, double height);
    // Of an object, drawn as it stands now with so many pixels a unit. The object is consumed.
    explicit Shadow(const Ref<DisplayObject>& object, double pixelScale = 1);
    // Of a canvas, which is shown itself: the shadow follows what is drawn there.
    explicit Shadow(Ref<CanvasTexture> texture);
    static Ref<Shadow> createByMaterial(Group& parent, const Shape& material);

    // Draws it again at the resolution it has on the screen now, from another fill if one is given.
    // Without one, a shadow of a canvas stays as it is.
    void rePaint(const std::optional<Fill>& fill = {});
    void changeEffect(Look look);
    // How far the blur reaches on the screen, and its shade. Only for that look.
    void expand(double value, double grey);

    // From now on the shadow falls the same way on the screen, however it is turned and scaled.
    void startAutoUpdate();
    // Work for its owner to put off: one piece is done in each tick, once it updates itself.
    std::queue<std::function<void()>> procedures;

  protected:
    void build() override;
    void onRemove() override;

  private:
    void update();

    Ref<Group> source_;  // holds what is drawn; nothing for a canvas
    Vec2 size_;
    Ref<CanvasTexture> texture_;
    std::array<Ref<Rect>, 2> copies_;
    Subscription everyTick_;
};

}  // namespace ruxi
