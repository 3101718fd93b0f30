/*
 * Makes the figure of a role without the slots that isStagePart() picks out. The factory from
 * dinosaurParts() does the work for SpineRole: it drops those slots, shows meshes as pictures, and
 * gives any other slot a PartNode with either its picture or a grey dotted outline.
 */
#include "spare/skeletons/spine_dinosaur.h"

#include "app/courses/morphing_config.h"
#include "spare/skeletons/dotted_contour.h"
#include "spare/skeletons/part_node.h"

namespace ruxi::spare {

namespace {

BaseBrush wireBrush() {
    BaseBrush brush = morphing::getContourBrush();
    brush.loadPreset(findBrushPreset("default"));
    brush.setSize(8);
    brush.setColor("#888888ff");
    return brush;
}

PartFactory dinosaurParts(const std::string& images, bool wireMode) {
    return
        [images, wireMode](Group& group, const Skeleton& skeleton, const Slot& slot) -> Ref<DisplayObject> {
            if (isStagePart(slot)) return nullptr;
            if (slot.attachment->type == AttachmentType::mesh)
                return createPartImage(group, skeleton, slot, images);
            // In wire mode a picture without a recorded size leaves its node empty.
            const Ref<PartNode> part = createIn<PartNode>(group, skeleton, slot, images);
            if (!wireMode)
                part->view = createPartImage(*part, skeleton, slot, images);
            else if (recordedSize(part->settings.imagePath))
                part->outline = addDottedContour(*part, part->settings.imagePath, wireBrush());
            return part;
        };
}

}  // namespace

bool isStagePart(const Slot& slot) {
    const CustomData settings(slot.data->name);
    // Being fixed protects pictures only: a fixed picture named "pl_1" stays with the figure, a
    // fixed mesh of that name does not.
    if (slot.attachment->type != AttachmentType::mesh && isFixed(slot)) return false;
    const std::string& name = slot.attachment->name;
    return name == "camera" || name.starts_with("pl_") || settings.value("env") == "1";
}

SpineDinosaur::SpineDinosaur(const std::string& nameOrJsonPath, DinosaurOptions options)
    : SpineRole(nameOrJsonPath, {.parts = dinosaurParts(imageFolderOf(nameOrJsonPath), options.wireMode),
                                 .isStill = options.isStatic}),
      cutoffData(std::move(options.data)) {}

}  // namespace ruxi::spare
