#include "app/courses/spine_role.h"

#include <map>

#include "engine/display/image.h"
#include "engine/files/folders.h"
#include "skeleton/variants/role_files.h"
#include "strokes/records/drawing_info.h"

namespace ruxi {

namespace {

// Outlines and contours lie in a twin of the role folder.
std::string extensionFolderOf(std::string roleFolder) {
    constexpr std::string_view word = "/shape/";
    const std::size_t at = roleFolder.find(word);
    return at == std::string::npos ? roleFolder : roleFolder.replace(at, word.size(), "/shape_ext/");
}

// A reel shows the same few parts dozens of times. Resources never change, so each
// recording is read once.
Vec2 offsetOf(const std::string& recording) {
    static std::map<std::string, Vec2> offsets;
    const auto [entry, isNew] = offsets.try_emplace(fullPath(recording, Folder::resource).value_or(""));
    if (isNew) entry->second = loadPartOffset(recording);
    return entry->second;
}

PartFactory plainParts(const std::string& folder) {
    return [folder](Group& group, const Skeleton& skeleton, const Slot& slot) {
        const bool hasPlain = recordedSize(folder + "images/" + slot.attachment->name + ".png").has_value();
        const Ref<DisplayObject> recorded = hasPlain ? nullptr : createRecordedPicture(group, slot, folder);
        return recorded ? recorded : createPartImage(group, skeleton, slot, folder + "images/");
    };
}

}  // namespace

SpineRole::SpineRole(const std::string& nameOrJsonPath, SpineOptions options)
    : SpineAnimation(nameOrJsonPath, std::move(options)), customData(skeleton, loadPsd(getJsonFile())) {}

std::vector<RolePart> SpineRole::parts() const {
    const std::string extension = extensionFolderOf(basePath());
    std::vector<RolePart> parts;
    for (const int index : skeleton.drawOrder) {
        const Slot& slot = skeleton.slots[index];
        const Ref<DisplayObject> shown = object(slot);
        if (!shown) continue;
        const Ref<Group> group = shown.as<Group>();
        const std::string& name = slot.attachment->name;
        parts.push_back({.slot = &slot,
                         .object = shown,
                         .view = group ? group->child(group->count() - 1) : shown,
                         .customData = customData.getTargetCustomData(slot),
                         .imagePath = getSkinRootPath() + name + ".png",
                         .outlinePath = extension + name + ".png",
                         .contourPath = extension + "path/" + name + ".txt"});
    }
    return parts;
}

std::vector<Ref<DisplayObject>> SpineRole::getTargetParts(const std::string& bone) const {
    std::vector<Ref<DisplayObject>> found;
    for (const RolePart& part : parts())
        if (part.bone() == bone) found.push_back(part.object);
    return found;
}

SpineNormal::SpineNormal(const std::string& nameOrJsonPath)
    : SpineRole(nameOrJsonPath,
                {.parts = plainParts(roleFolderOf(jsonFileOf(nameOrJsonPath))), .isStill = true}) {}

BonesConfig roleConfigOf(const std::string& nameOrJsonPath) {
    return BonesConfig(loadBonesData(roleFolderOf(jsonFileOf(nameOrJsonPath)) + "export/bones.json"));
}

std::string recordedPicturePath(const Slot& slot, const std::string& roleFolder) {
    return roleFolder + "record_images/" + slot.attachment->name + ".png";
}

Ref<DisplayObject> createRecordedPicture(Group& group, const Slot& slot, const std::string& roleFolder) {
    const auto* region = dynamic_cast<const RegionAttachment*>(slot.attachment);
    const std::string picture = recordedPicturePath(slot, roleFolder);
    if (!region || !recordedSize(picture)) return nullptr;
    const Ref<Group> part = createIn<Group>(group);
    part->name = region->name;
    createIn<Rect>(*part, 0, 0, region->width, region->height)->isVisible = false;
    const Vec2 offset = offsetOf(roleFolder + "record_data/" + region->name + ".json");
    createIn<Image>(*part, picture, -offset.x, -offset.y);
    return part;
}

}  // namespace ruxi
