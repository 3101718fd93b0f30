#include "app/courses/spine_record.h"

#include <algorithm>

#include "lib/math/geometry.h"
#include "lib/system/screen.h"
#include "strokes/drawing/record_data_mesh.h"

namespace ruxi {

namespace {

// A step stays with the view of the one before when its middle is nearer than this …
constexpr double nearby = 60;
// … or when it lies within what that one drew, and so much around it.
constexpr double margin = 2;

BonesConfig configOf(const std::string& nameOrJsonPath) {
    return BonesConfig(loadBonesData(roleFolderOf(jsonFileOf(nameOrJsonPath)) + "export/bones.json"));
}

// Recordings for the parts that are drawn, pictures for the others.
PartFactory recordedParts(const std::string& folder, const BonesConfig& config) {
    return [=](Group& group, const Skeleton& skeleton, const Slot& slot) -> Ref<DisplayObject> {
        const std::string& bone = slot.bone->data->name;
        if (slot.attachment->type != AttachmentType::region || !config.checkRecordDraw(bone))
            return createPartImage(group, skeleton, slot, folder + "images/");
        const Ref<Group> part = createIn<Group>(group);
        part->name = slot.attachment->name;
        createIn<RecordDataMesh>(*part, folder + "record_data/" + slot.attachment->name + ".json")
            ->drawScale = config.getDrawScale(bone);
        return part;
    };
}

StrokeSteps onScreen(StrokeSteps steps, const Transform& toContent) {
    for (StrokeStep& step : steps)
        for (StrokePoint& point : step.points) point = StrokePoint::rounded(toContent.apply(point.place()));
    return steps;
}

Bounds boundsOf(const StrokeSteps& steps) {
    const Vec2 first = steps.front().points.front().place();
    Bounds box{first.x, first.y, first.x, first.y};
    for (const StrokeStep& step : steps)
        for (const StrokePoint& point : step.points) box = box.united(point.place());
    return box;
}

}  // namespace

SpineRecord::SpineRecord(const std::string& nameOrJsonPath)
    : SpineRecord(nameOrJsonPath, configOf(nameOrJsonPath)) {}

SpineRecord::SpineRecord(const std::string& nameOrJsonPath, BonesConfig config)
    : SpineAnimation(
          nameOrJsonPath,
          {.parts = recordedParts(roleFolderOf(jsonFileOf(nameOrJsonPath)), config), .isStill = true}),
      bonesConfig(std::move(config)),
      customData(skeleton, loadPsd(getJsonFile())) {}

std::vector<SpineRecord::Part> SpineRecord::parts() const {
    std::vector<Part> parts;
    for (const int index : skeleton.drawOrder) {
        const Slot& slot = skeleton.slots[index];
        const Ref<DisplayObject> shown = object(slot);
        if (!shown) continue;
        const Ref<Group> group = shown.as<Group>();
        parts.push_back(
            {slot.bone->data->name, shown, group ? group->child(0).as<RecordDataMesh>() : nullptr});
    }
    return parts;
}

std::vector<Ref<DisplayObject>> SpineRecord::getTargetParts(const std::string& step) const {
    std::vector<Ref<DisplayObject>> found;
    for (const Part& part : parts())
        if (part.bone == variantType(step)) found.push_back(part.object);
    return found;
}

CourseLesson SpineRecord::getRecordData(double lessonScale) const {
    CourseLesson lesson;
    std::vector<Part> drawn;
    for (const Part& part : parts()) {
        if (part.drawn)
            drawn.push_back(part);
        else
            lesson.photoList.push_back(
                {getSkinRootPath() + part.object->name + ".png", part.object->localToContent({0, 0})});
    }
    std::ranges::stable_sort(drawn, {},
                             [&](const Part& part) { return bonesConfig.getDrawOrder(part.bone); });
    for (const Part& part : drawn) addSteps(part, lessonScale, lesson);
    return lesson;
}

void SpineRecord::addSteps(const Part& part, double lessonScale, CourseLesson& lesson) {
    const Transform toContent = part.drawn->contentTransform();
    const Vec2 origin = toContent.apply(Vec2());
    const double scale = part.drawn->drawScale * lessonScale;
    Vec2 anchor = origin;
    Bounds before{-1, -1, 1, 1};
    int number = 0;
    for (const StrokeSteps& steps : part.drawn->data().outline) {
        lesson.outline.push_back(onScreen(steps, toContent));
        const Bounds box = boundsOf(lesson.outline.back());
        if (distance(box.centre(), anchor) >= nearby && !liesWithin(box, inset(before, -margin)))
            anchor = box.centre();
        before = box;
        ++number;
        lesson.outlineAnchors.push_back(
            {anchor, scale, number > 1 ? part.bone + "@" + std::to_string(number) : part.bone});
    }
    for (const StrokeSteps& steps : part.drawn->data().color) {
        lesson.color.push_back(onScreen(steps, toContent));
        lesson.colorAnchors.push_back({origin, scale, part.bone});
    }
}

std::set<std::string> SpineRecord::getGrids(const DisplayObject& canvas,
                                            const std::function<std::string(Vec2)>& getIdInPosition) const {
    std::set<std::string> cells;
    const Vec2 centre{screen().CX, screen().CY};
    for (const Part& part : parts()) {
        if (!part.drawn) continue;
        const Transform toCanvas = canvas.contentTransform().inverse() * part.drawn->contentTransform();
        for (const StrokeSteps& steps : part.drawn->data().outline)
            for (const StrokeStep& step : steps)
                for (const StrokePoint& point : step.points)
                    cells.insert(getIdInPosition(toCanvas.apply(point.place()) + centre));
    }
    return cells;
}

Ref<SpineRecord> createCombinedRole(const Combination& role,
                                    const std::optional<CombinationKey>& combination) {
    const SkeletonFile file = role.createCombinedJsonFile(combination);
    return create<SpineRecord>(file.path);
}

}  // namespace ruxi
