/*
 * Draws only chosen parts of a role. Partials name bones, and modeOf() finds the first one that
 * covers a slot's bone and derives from it how the slot is drawn. createPart(), handed to
 * SpineRole as its part factory, acts on that mode and makes nothing for a part that is left out.
 */
#include "app/courses/spine_partial_render.h"

#include <algorithm>

namespace ruxi {

bool Partial::covers(const Bone& other) const {
    if (other.data->name == bone) return true;
    if (!other.parent) return false;
    // Normally the search climbs to the root, so all descendants of the bone are covered. With a
    // changed sub-core it goes up one level only: a direct child counts if checkRendering()
    // accepts it, a grandchild never does.
    if (!config || !config->isSubCoreChanged()) return covers(*other.parent);
    return other.parent->data->name == bone && config->checkRendering(other.data->name);
}

std::vector<Partial> getTargetPartials(const Combination& role, const std::string& type) {
    std::vector<Partial> partials;
    const auto bones = role.data().dict.find(type);
    if (bones == role.data().dict.end()) return partials;
    for (const std::string& bone : bones->second)
        partials.push_back({.bone = bone, .config = role.getBoneConfig(type)});
    return partials;
}

std::vector<Partial> getAllPartials(const Combination& role) {
    std::vector<Partial> partials;
    // The order of the types matters, since modeOf() takes the first partial that covers a bone.
    for (const std::string& type : role.types())
        std::ranges::move(getTargetPartials(role, type), std::back_inserter(partials));
    return partials;
}

// options_ is set only after the SpineRole base is built, and createPart() needs it through
// modeOf().
SpinePartialRender::SpinePartialRender(const std::string& nameOrJsonPath, PartialRenderOptions options)
    : SpineRole(nameOrJsonPath, {.parts = [this](Group& group, const Skeleton&,
                                                 const Slot& slot) { return createPart(group, slot); },
                                 .isStill = true}),
      options_(std::move(options)) {}

void SpinePartialRender::eachPart(const std::function<void(const RolePart&)>& visit) const {
    for (const RolePart& part : parts())
        if (!isFixed(*part.slot)) visit(part);
}

bool SpinePartialRender::isFixed(const Slot& slot) const {
    const CustomData* data = customData.getTargetCustomData(slot);
    return data && data->value("fixed") == "1";
}

RenderMode SpinePartialRender::modeOf(const Slot& slot) const {
    // Comes before the partials, so with renderFixed a fixed part shows even where no partial
    // covers it.
    if (options_.renderFixed && isFixed(slot)) return RenderMode::normal;
    const auto partial =
        std::ranges::find_if(options_.partials, [&](const Partial& each) { return each.covers(*slot.bone); });
    // A first match with mode none hides the part, even if a later partial covers it as well.
    if (partial == options_.partials.end() || partial->mode == RenderMode::none) return RenderMode::none;
    // Fixed parts and meshes have no other look than the normal one: a mesh under a wire partial
    // is still drawn normally.
    return isFixed(slot) || slot.attachment->type == AttachmentType::mesh ? RenderMode::normal
                                                                          : partial->mode;
}

Ref<DisplayObject> SpinePartialRender::createPart(Group& group, const Slot& slot) const {
    const RenderMode mode = modeOf(slot);
    if (mode == RenderMode::none) return nullptr;
    Ref<DisplayObject> part;
    // The group starts empty, and because it already counts as the part, both picture steps below
    // are skipped.
    if (mode == RenderMode::wire) part = createIn<Group>(group);
    if (const auto* mesh = dynamic_cast<const MeshAttachment*>(slot.attachment)) {
        const Ref<MeshGroup> meshGroup = createPartMeshGroup(group, skeleton, slot);
        meshGroup->mesh().fill = Picture(getSkinRootPath() + mesh->path + ".png");
        part = meshGroup;
    }
    // A recorded picture takes precedence; the plain image from the skin folder is the fallback.
    if (!part) part = createRecordedPicture(group, slot, basePath());
    if (!part) part = createPartImage(group, skeleton, slot, getSkinRootPath());
    part->name = slot.attachment->name;
    return part;
}

}  // namespace ruxi
