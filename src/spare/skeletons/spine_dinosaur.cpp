#include "spare/skeletons/spine_dinosaur.h"

#include "app/courses/morphing_config.h"
#include "skeleton/variants/role_files.h"
#include "spare/skeletons/dotted_contour.h"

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
            const Ref<Group> part = createIn<Group>(group);
            part->name = slot.attachment->name;
            if (!wireMode)
                createPartImage(*part, skeleton, slot, images);
            else if (const std::string path = images + part->name + ".png"; recordedSize(path))
                addDottedContour(*part, path, wireBrush());
            return part;
        };
}

}  // namespace

bool isStagePart(const Slot& slot) {
    const CustomData settings(slot.data->name);
    if (slot.attachment->type != AttachmentType::mesh && settings.value("fixed") == "1") return false;
    const std::string& name = slot.attachment->name;
    return name == "camera" || name.starts_with("pl_") || settings.value("env") == "1";
}

SpineDinosaur::SpineDinosaur(const std::string& nameOrJsonPath, DinosaurOptions options)
    : SpineRole(nameOrJsonPath, {.parts = dinosaurParts(roleFolderOf(jsonFileOf(nameOrJsonPath)) + "images/",
                                                        options.wireMode),
                                 .isStill = options.isStatic}),
      cutoffData(std::move(options.data)) {}

}  // namespace ruxi::spare
