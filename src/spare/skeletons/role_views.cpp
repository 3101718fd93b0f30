/*
 * Builds a role in three forms that differ in the object each slot becomes. Each constructor
 * passes its own part factory to SpineRole, and the methods then sort, or show and hide, what that
 * factory made. Meshes never become a PartNode, so code that goes through the parts must allow for
 * objects of another type. The placeholder groups parts by settings in the slot's name, while the
 * layout goes by a name prefix and the bones.
 */
#include "spare/skeletons/role_views.h"

#include <algorithm>
#include <map>

#include "app/courses/morphing_config.h"
#include "spare/skeletons/dotted_contour.h"
#include "spare/skeletons/spine_dinosaur.h"

namespace ruxi::spare {

namespace {

constexpr std::string_view paperPrefix = "paper_";

bool isMesh(const Slot& slot) {
    return slot.attachment->type == AttachmentType::mesh;
}

// The stage test comes before the mesh test, so meshes of the scenery are dropped as well. The
// folder is captured by copy, because the factory is called after this function has returned.
PartFactory placeholders(const std::string& images, bool shellMode) {
    return [=](Group& group, const Skeleton& skeleton, const Slot& slot) -> Ref<DisplayObject> {
        if (isStagePart(slot)) return nullptr;
        if (isMesh(slot)) return createPartImage(group, skeleton, slot, images);
        const Ref<PartNode> node = createIn<PartNode>(group, skeleton, slot, images);
        // addDottedContour() needs a recorded size, so a picture without one gets a node with no
        // outline, which prepare() passes over.
        if (!shellMode && recordedSize(node->settings.imagePath)) {
            node->outline = addDottedContour(*node, node->settings.imagePath, morphing::getContourBrush());
            node->outline->isVisible = false;
        }
        if (isFixed(slot))
            node->view = createPartImage(*node, skeleton, slot, images);
        else if (shellMode)
            node->addFrame();
        return node;
    };
}

PartFactory frames(const std::string& images) {
    return [=](Group& group, const Skeleton& skeleton, const Slot& slot) -> Ref<DisplayObject> {
        if (isStagePart(slot)) return nullptr;
        if (isMesh(slot)) return createPartImage(group, skeleton, slot, images);
        if (isFixed(slot)) return nullptr;
        const Ref<PartNode> node = createIn<PartNode>(group, skeleton, slot, images);
        // Replaces the attachment's name, which the PartNode constructor has set.
        node->name = slot.data->name;
        node->addFrame();
        return node;
    };
}

PartFactory groupedPictures(const std::string& images) {
    return [=](Group& group, const Skeleton& skeleton, const Slot& slot) -> Ref<DisplayObject> {
        if (isMesh(slot)) {
            const Ref<MeshGroup> mesh = createPartMeshGroup(group, skeleton, slot);
            mesh->name = slot.attachment->name;
            mesh->mesh().fill = Picture(partSettingsOf(skeleton, slot, images).imagePath);
            return mesh;
        }
        const Ref<PartNode> node = createIn<PartNode>(group, skeleton, slot, images);
        node->view = createPartImage(*node, skeleton, slot, images);
        return node;
    };
}

}  // namespace

SpinePlaceholder::SpinePlaceholder(const std::string& nameOrJsonPath, bool shellMode)
    : SpineRole(nameOrJsonPath, {.parts = placeholders(imageFolderOf(nameOrJsonPath), shellMode)}) {}

std::vector<RolePart> SpinePlaceholder::canvasComponents() const {
    std::vector<RolePart> paintable = parts();
    std::erase_if(paintable, [](const RolePart& part) { return isFixed(*part.slot); });
    return paintable;
}

std::vector<std::vector<RolePart>> SpinePlaceholder::analyse() const {
    std::vector<std::vector<RolePart>> groups;
    std::map<std::string, std::size_t> groupOfPaper;
    for (const RolePart& part : canvasComponents()) {
        const std::string paper = CustomData(part.slot->data->name).value("paper");
        // A paper met for the first time is entered with the index of the group about to be made,
        // so an index equal to the count means a new group. Parts A and C on one paper, with B on
        // none between them, give {A, C} and {B}.
        const std::size_t index =
            paper.empty() ? groups.size() : groupOfPaper.try_emplace(paper, groups.size()).first->second;
        if (index == groups.size()) groups.emplace_back();
        groups[index].push_back(part);
    }
    return groups;
}

void SpinePlaceholder::prepare(bool showsFixedPictures) {
    resetToSetup();
    updateNow(1000);
    for (const RolePart& part : parts()) {
        const Ref<PartNode> node = part.object.as<PartNode>();
        if (!node || !node->outline) continue;
        // A part without a picture shows its outline either way; a fixed one shows its picture or
        // its outline, not both.
        node->outline->isVisible = !(node->view && showsFixedPictures);
        if (node->view) node->view->isVisible = showsFixedPictures;
    }
}

SpineLayout::SpineLayout(const std::string& nameOrJsonPath, bool isStatic)
    : SpineRole(nameOrJsonPath, {.parts = frames(imageFolderOf(nameOrJsonPath)), .isStill = isStatic}) {}

std::vector<SpineLayout::Paper> SpineLayout::analyse() const {
    const auto isPaper = [](const RolePart& part) { return part.slot->data->name.starts_with(paperPrefix); };
    const std::vector<RolePart> all = parts();
    // The papers are collected before any child is placed, since a child may come earlier in the
    // list than its paper, and adding papers later could invalidate the iterators from paperOn().
    std::vector<Paper> papers;
    for (const RolePart& part : all)
        if (isPaper(part)) papers.push_back({part});
    const auto paperOn = [&papers](const Bone* bone) {
        return std::ranges::find(papers, bone, [](const Paper& paper) { return paper.view.slot->bone; });
    };
    for (const RolePart& part : all) {
        if (isPaper(part)) continue;
        auto paper = paperOn(part.slot->bone->parent);
        if (paper == papers.end()) paper = paperOn(part.slot->bone);
        if (paper != papers.end()) paper->children.push_back(part);
    }
    return papers;
}

std::vector<RolePart> SpineLayout::components(bool arePapers) const {
    std::vector<RolePart> found = parts();
    std::erase_if(found, [arePapers](const RolePart& part) {
        // Looks at the attachment's name, whereas analyse() looks at the slot's.
        return part.slot->attachment->name.starts_with(paperPrefix) != arePapers;
    });
    return found;
}

SpineCombine::SpineCombine(const std::string& nameOrJsonPath)
    : SpineRole(nameOrJsonPath, {.parts = groupedPictures(imageFolderOf(nameOrJsonPath))}) {}

}  // namespace ruxi::spare
