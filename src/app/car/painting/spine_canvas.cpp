/*
 * Shows a skeleton figure whose marked parts can be painted. While the animation is built,
 * canvasParts() decides slot by slot between an ordinary picture and a PaintablePart with a canvas
 * texture. The textures sit in a map shared by a figure and its clones, so paint belongs to the
 * picture's path and not to one figure. Callers get the parts from paintableParts() and send
 * stamps to paint(), which converts them to the part's own coordinates.
 */
#include "app/car/painting/spine_canvas.h"

#include "engine/display/image.h"
#include "skeleton/variants/role_files.h"
#include "skeleton/view/custom_data.h"

namespace ruxi::car {

namespace {

constexpr double outlineCoarseness = 8;

PartFactory canvasParts(const std::string& figure, std::shared_ptr<SpineCanvas::Canvases> canvases) {
    const std::string folder = roleFolderOf(jsonFileOf(figure)) + "images/";
    // Captures by value: the factory is used after this function has returned and must own the
    // folder name and a share of the map.
    return [=](Group& group, const Skeleton& skeleton, const Slot& slot) -> Ref<DisplayObject> {
        const std::string path = folder + slot.attachment->name + ".png";
        const std::optional<PictureSize> size = recordedSize(path);
        // A part is paintable when its picture has a recorded size and its slot's data says so;
        // the others become plain pictures.
        if (!size || CustomData(slot.data->name).value("canvas") != "1")
            return createPartImage(group, skeleton, slot, folder);
        // The first part to ask for a path creates the texture and later ones reuse it, be they in
        // a clone or in another slot with the same picture.
        Ref<CanvasTexture>& canvas = (*canvases)[path];
        if (!canvas) canvas = new CanvasTexture(size->width, size->height);
        const Ref<PaintablePart> part = createIn<PaintablePart>(group, path, canvas);
        part->name = slot.attachment->name;
        return part;
    };
}

}  // namespace

PaintablePart::PaintablePart(std::string picturePath, Ref<CanvasTexture> texture)
    : canvas(std::move(texture)), picturePath_(std::move(picturePath)) {
    canvas->endUndo();
}

void PaintablePart::build() {
    createIn<Image>(*this, picturePath_);
    createIn<Image>(*this, picturePath_)->fill = Fill::composite(Picture(canvas), Picture(picturePath_));
}

void PaintablePart::paint(StampBatch dabs, const DisplayObject& from) {
    const Transform toPart = contentTransform().inverse() * from.contentTransform();
    // The root of the determinant is the mean scale of the two axes. For a part shown at half size
    // the determinant is 4 and the zoom 2, so a half size of 10 becomes 20 on the canvas.
    const double zoom = std::sqrt(std::abs(toPart.determinant()));
    for (Stamp& dab : dabs.stamps) {
        const Vec2 centre = toPart.apply(Vec2{dab.x, dab.y});
        dab.x = static_cast<float>(centre.x);
        dab.y = static_cast<float>(centre.y);
        // Capped at 65535, the most the 16-bit field holds; a larger value would not survive the
        // cast.
        dab.halfSize = static_cast<std::uint16_t>(std::min<double>(dab.halfSize * zoom, UINT16_MAX));
    }
    canvas->draw(std::move(dabs));
    canvas->invalidate();
}

Poly PaintablePart::polygon() {
    return Poly::createByImage(picturePath_, outlineCoarseness, this);
}

SpineCanvas::SpineCanvas(const std::string& figure, std::shared_ptr<Canvases> canvases)
    : SpineAnimation(figure, {.parts = canvasParts(figure, canvases), .isStill = true}),
      canvases_(std::move(canvases)) {}

std::vector<Ref<PaintablePart>> SpineCanvas::paintableParts() const {
    std::vector<Ref<PaintablePart>> parts;
    // Ordinary pictures fail the cast and drop out, and the rest keep the order of the group's
    // children.
    for (const Ref<DisplayObject>& child : getSpineGroup()->children())
        if (Ref<PaintablePart> part = child.as<PaintablePart>()) parts.push_back(std::move(part));
    return parts;
}

void SpineCanvas::layOut() {
    // Figures without this animation keep their pose.
    if (!skeleton.data().findAnimation("layout")) return;
    // An animation that has ended leaves the setup pose behind.
    const auto hold = [this](TrackEntry& entry) {
        // Applies the timelines once more at their final moment and then stops updating, so the
        // laid out pose remains.
        for (const auto& timeline : entry.animation->timelines)
            timeline->apply(skeleton, entry.animation->duration, {});
        stopUpdate();
    };
    startUpdate();
    play(0, "layout", {.onComplete = hold});
}

Ref<SpineCanvas> SpineCanvas::cloneIn(Group& parent) const {
    // Passing on the same map is what makes the clone show this figure's paint.
    const Ref<SpineCanvas> clone = createIn<SpineCanvas>(parent, getJsonFile(), canvases_);
    clone->centreContents();
    return clone;
}

}  // namespace ruxi::car
