#include "app/courses/attachment_objects.h"

#include <sstream>

#include "app/courses/morphing_config.h"
#include "engine/base/error.h"
#include "lib/graphics/material.h"
#include "skeleton/variants/role_files.h"
#include "skeleton/view/spine_animation.h"
#include "strokes/shapes/shadow.h"

namespace ruxi {

namespace {

constexpr double shadowRoom = 32;  // that a baked part grows by

std::string defaultOf(std::string_view key) {
    const morphing::ComponentDefaults& defaults = morphing::componentDefaults;
    std::ostringstream text;
    if (key == "min") text << defaults.min;
    if (key == "max") text << defaults.max;
    if (key == "allowance") text << defaults.allowance;
    if (key == "allowanceMax") text << defaults.allowanceMax;
    if (key == "material") text << defaults.material;
    if (key == "scale") text << defaults.scale;
    return text.str();
}

bool isScenery(const PartSettings& part) {
    return part.customData.value("env") == "1";
}

bool hasShadow(const PartSettings& part) {
    return part.customData.value("shadow") != "0" && !isScenery(part);
}

std::optional<std::string> materialOf(const PartSettings& part) {
    if (part.customData.value("material") == "0" || isScenery(part)) return std::nullopt;
    return morphing::findTexture(part.valueByKey("material"));
}

Ref<Image> plainImage(const PartSettings& part) {
    return new Image(Picture(part.imagePath), part.size.x, part.size.y);
}

Ref<Image> imageOf(const Ref<CanvasTexture>& texture) {
    return new Image(Picture(texture), texture->width(), texture->height());
}

void addShadow(Group& group, const Image& image) {
    createIn<Shadow>(group, image.fill.picture, image.width(), image.height());
}

// --- From slots to settings

bool isMesh(const Slot& slot) {
    return slot.attachment->type == AttachmentType::mesh;
}

using PartMaker =
    std::function<Ref<DisplayObject>(Group&, const Skeleton&, const Slot&, const PartSettings&)>;

PartFactory withSettings(const std::string& nameOrJsonPath, PartMaker make) {
    const std::string file = jsonFileOf(nameOrJsonPath);
    return [images = roleFolderOf(file) + "images/", psd = loadPsd(file), make = std::move(make)](
               Group& group, const Skeleton& skeleton, const Slot& slot) {
        const Ref<DisplayObject> object =
            make(group, skeleton, slot, partSettingsOf(skeleton, slot, images, psd));
        object->name = slot.attachment->name;
        return object;
    };
}

Ref<DisplayObject> createBakedMesh(Group& group, const Skeleton& skeleton, const Slot& slot,
                                   const PartSettings& part, const CutoutData& cutouts) {
    const Ref<MeshGroup> mesh = createPartMeshGroup(group, skeleton, slot);
    bakeUserMeshGroup(*mesh, part, cutouts);
    return mesh;
}

}  // namespace

std::string PartSettings::valueByKey(std::string_view key) const {
    std::string value = customData.value(key);
    if (value.empty()) value = rootConfig.value(key);
    if (value.empty()) return defaultOf(key);
    return key == "material" && value != defaultOf(key) ? "large/" + value : value;
}

PartSettings partSettingsOf(const Skeleton& skeleton, const Slot& slot, const std::string& imageFolder,
                            const std::optional<Json>& psd) {
    const SkeletonCustomData settings(skeleton, psd);
    PartSettings part{.rootConfig = settings.getRootConfig()};
    if (const CustomData* own = settings.getTargetCustomData(slot)) part.customData = *own;
    if (const auto* mesh = dynamic_cast<const MeshAttachment*>(slot.attachment)) {
        part.imagePath = imageFolder + mesh->path + ".png";
        part.size = {mesh->width, mesh->height};
    } else {
        const auto& region = static_cast<const RegionAttachment&>(*slot.attachment);
        part.imagePath = imageFolder + region.name + ".png";
        part.size = {region.width, region.height};
    }
    if (const std::optional<PictureSize> size = recordedSize(part.imagePath); size && part.size == Vec2())
        part.size = {size->width, size->height};
    return part;
}

void BaseSpineNode::setView(Ref<Shape> view) {
    if (!view) throw ProgramError("SpineNode's view must be [ShapeObject].");
    if (view_) view_->removeSelf();
    view_ = std::move(view);
    insert(view_);
}

// --- One part

Ref<BaseSpineNode> createAttachmentObject(Group& group, const PartSettings& part) {
    const Ref<BaseSpineNode> node = createIn<BaseSpineNode>(group);
    const Ref<Image> image = plainImage(part);
    if (hasShadow(part)) addShadow(*node, *image);
    addOverlay(*node, part.imagePath);
    node->setView(image);
    return node;
}

Ref<BaseSpineNode> createCustomAttachmentObject(Group& group, const PartSettings& part,
                                                const CutoutData& cutouts) {
    const Ref<BaseSpineNode> node = createIn<BaseSpineNode>(group);
    const Ref<CanvasTexture> cutout =
        hasShadow(part) ? createCutoff(cutouts, part.customData.slotName, part.imagePath) : nullptr;
    const Ref<Image> image = cutout ? imageOf(cutout) : plainImage(part);
    if (hasShadow(part)) addShadow(*node, *image);
    if (const std::optional<std::string> material = materialOf(part); material && !cutout)
        node->setView(new CompositeMaterial(*material, part.imagePath, part.size.x, part.size.y));
    else
        node->setView(image);
    return node;
}

void bakeUserMeshGroup(MeshGroup& mesh, const PartSettings& part, const CutoutData& cutouts) {
    const Ref<CanvasTexture> cutout = createCutoff(cutouts, part.customData.slotName, part.imagePath);
    const Ref<Image> image = cutout ? imageOf(cutout) : plainImage(part);
    const Ref<Group> layers = new Group;
    if (hasShadow(part)) addShadow(*layers, *image);
    layers->insert(image);
    if (!cutout) addOverlay(*layers, part.imagePath);

    const double room = hasShadow(part) ? shadowRoom : 0;
    const Ref<CanvasTexture> baked = new CanvasTexture(part.size.x + room, part.size.y + room);
    baked->draw(layers);
    baked->invalidate();
    mesh.mesh().fill = Picture(baked);
    mesh.mesh().xScale = baked->width() / part.size.x;
    mesh.mesh().yScale = baked->height() / part.size.y;
}

std::optional<Fill> compositePaint(const PartSettings& part) {
    const std::string effect = part.valueByKey("composite");
    if (effect.empty() || effect == "0") return std::nullopt;
    const std::string paper = "assets/images/" + part.valueByKey("paper");
    if (!recordedSize(paper)) return Fill(Picture(part.imagePath));
    return Fill::composite(part.imagePath, paper, "composite." + effect);
}

// --- Whole roles

PartFactory attachmentObjects(const std::string& nameOrJsonPath) {
    return withSettings(nameOrJsonPath,
                        [](Group& group, const Skeleton& skeleton, const Slot& slot,
                           const PartSettings& part) -> Ref<DisplayObject> {
                            if (!isMesh(slot)) return createAttachmentObject(group, part);
                            return createPartMesh(group, skeleton, slot, Picture(part.imagePath));
                        });
}

PartFactory customAttachmentObjects(const std::string& nameOrJsonPath, CutoutData cutouts) {
    return withSettings(nameOrJsonPath,
                        [cutouts](Group& group, const Skeleton& skeleton, const Slot& slot,
                                  const PartSettings& part) -> Ref<DisplayObject> {
                            if (!isMesh(slot)) return createCustomAttachmentObject(group, part, cutouts);
                            return createBakedMesh(group, skeleton, slot, part, cutouts);
                        });
}

PartFactory userMeshGroupAttachments(const std::string& nameOrJsonPath, CutoutData cutouts) {
    return withSettings(nameOrJsonPath, [cutouts](Group& group, const Skeleton& skeleton, const Slot& slot,
                                                  const PartSettings& part) {
        return createBakedMesh(group, skeleton, slot, part, cutouts);
    });
}

PartFactory compositePaints(const std::string& nameOrJsonPath) {
    return withSettings(nameOrJsonPath,
                        [](Group& group, const Skeleton& skeleton, const Slot& slot,
                           const PartSettings& part) -> Ref<DisplayObject> {
                            const Fill fill = compositePaint(part).value_or(Picture(part.imagePath));
                            if (isMesh(slot)) return createPartMesh(group, skeleton, slot, fill);
                            const Ref<Rect> rect = createIn<Rect>(group, 0, 0, part.size.x, part.size.y);
                            rect->fill = fill;
                            return rect;
                        });
}

}  // namespace ruxi
