/*
 * Lays a drawing canvas over the picture of one part and keeps in `info_` the names, size and fill
 * from which a document can rebuild it. The constructor sets up picture, outline and canvas. After
 * that `fill` changes the picture beneath, while `getPaint` and `restore` write and read what lies
 * on the canvas, under the file name that the info gives.
 */
#include "app/ui/scene_morphing/painted_part.h"

#include "app/courses/morphing_config.h"
#include "engine/base/random.h"
#include "lib/graphics/material.h"

namespace ruxi::morphing {

namespace {

constexpr double outlineCoarseness = 4;
constexpr int nameLength = 12;

// The recorded picture counts only when the part shows something other than its own object and a
// size is known for that picture.
std::string shownPicture(const SpineRole& role, const RolePart& part) {
    const std::string recorded = recordedPicturePath(*part.slot, role.basePath());
    return part.view != part.object && recordedSize(recorded) ? recorded : part.imagePath;
}

}  // namespace

// Members are initialised in the order of their declaration. The outline is made from path and
// picture, so both must stay declared before it.
PaintedPart::PaintedPart(const SpineRole& role, const RolePart& part, std::shared_ptr<BaseBrush> brush)
    : imagePath_(shownPicture(role, part)),
      picture_(part.view.as<Shape>()),
      shape_(Poly::createByImage(imagePath_, outlineCoarseness, picture_)) {
    const CustomData names = part.customData ? *part.customData : CustomData(part.slot->data->name);
    info_ = {.savedName = random().id(nameLength),
             .name = names.name,
             .slotName = names.slotName,
             .wh = {picture_->width(), picture_->height()}};

    Group& group = *picture_->parent();
    canvas_ =
        createIn<TestCanvas>(group, {.width = info_.wh.x, .height = info_.wh.y, .brush = std::move(brush)});
    // One place above the picture, so that whatever stands in front of the part also covers its
    // strokes.
    group.insert(group.indexOf(picture_.get()) + 1, canvas_);
    canvas_->translate(picture_->x, picture_->y);
    canvas_->rotation = picture_->rotation;
    canvas_->xScale = picture_->xScale;
    canvas_->yScale = picture_->yScale;
    canvas_->setDrawable(false);
}

bool PaintedPart::fill(const std::string& textureName) {
    const std::optional<std::string> texture = findTexture(textureName);
    if (!texture || textureName == info_.fillColor) return false;
    const PictureSize size = *recordedSize(imagePath_);
    picture_->fill = CompositeMaterial::createRepeatedMaterial(*texture, imagePath_, size.width, size.height);
    info_.fillColor = textureName;
    return true;
}

DocumentFile PaintedPart::getPaint() const {
    return pictureFile(info_.paintingFile(), *canvas_->texture());
}

void PaintedPart::restore(const SavedPart& saved, const std::string& dataDir) {
    fill(saved.fillColor);
    if (saved.savedName.empty()) return;
    // Taken over before the painting is loaded, so a later `getPaint` uses the saved name even if
    // loading fails.
    info_.savedName = saved.savedName;
    const Ref<Image> painting = createImageFromFile(dataDir + saved.paintingFile(), Folder::documents,
                                                    PictureSize{info_.wh.x, info_.wh.y});
    if (!painting) return;
    canvas_->insert(painting);  // its size is in the canvas's units
    canvas_->paint(painting, canvas_->localToContent({}));
}

}  // namespace ruxi::morphing
