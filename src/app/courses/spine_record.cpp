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

enum class PartLook { picture, strokes };

// Recordings for the parts that are drawn, pictures for the others.
PartFactory recordedParts(const std::string& nameOrJsonPath, const BonesConfig& config, PartLook look) {
    const std::string folder = roleFolderOf(jsonFileOf(nameOrJsonPath));
    return [=](Group& group, const Skeleton& skeleton, const Slot& slot) -> Ref<DisplayObject> {
        const std::string& bone = slot.bone->data->name;
        if (slot.attachment->type != AttachmentType::region || !config.checkRecordDraw(bone))
            return createPartImage(group, skeleton, slot, folder + "images/");
        const Ref<Group> part = createIn<Group>(group);
        part->name = slot.attachment->name;
        const auto drawn = createIn<RecordDataMesh>(*part, folder + "record_data/" + part->name + ".json");
        drawn->drawScale = config.getDrawScale(bone);
        if (look == PartLook::strokes) drawn->showStrokes();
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

// A lesson that holds the picture parts; they are taken out of the list.
CourseLesson takePhotos(std::vector<RolePart>& parts) {
    CourseLesson lesson;
    const auto isPhoto = [](const RolePart& part) { return !part.view.as<RecordDataMesh>(); };
    for (const RolePart& part : parts)
        if (isPhoto(part)) lesson.photoList.push_back({part.imagePath, part.object->localToContent({0, 0})});
    std::erase_if(parts, isPhoto);
    return lesson;
}

// All steps of a drawn part, anchored at its origin.
void addSteps(const RolePart& part, double lessonScale, CourseLesson& lesson) {
    const Ref<RecordDataMesh> drawn = part.view.as<RecordDataMesh>();
    const Transform toContent = drawn->contentTransform();
    const LessonAnchor anchor{toContent.apply(Vec2()), drawn->drawScale * lessonScale, part.bone()};
    for (const StrokeSteps& steps : drawn->data().outline)
        lesson.outline.push_back(onScreen(steps, toContent));
    for (const StrokeSteps& steps : drawn->data().color) lesson.color.push_back(onScreen(steps, toContent));
    lesson.outlineAnchors.resize(lesson.outline.size(), anchor);
    lesson.colorAnchors.resize(lesson.color.size(), anchor);
}

// Moves the anchors of a part's outline steps to what they draw, and numbers the steps.
void followSteps(CourseLesson& lesson, std::size_t first) {
    Bounds before{-1, -1, 1, 1};
    for (std::size_t i = first; i < lesson.outline.size(); ++i) {
        LessonAnchor& anchor = lesson.outlineAnchors[i];
        if (i > first) {
            anchor.place = lesson.outlineAnchors[i - 1].place;
            anchor.boneName += "@" + std::to_string(i - first + 1);
        }
        const Bounds box = boundsOf(lesson.outline[i]);
        if (distance(box.centre(), anchor.place) >= nearby && !liesWithin(box, inset(before, -margin)))
            anchor.place = box.centre();
        before = box;
    }
}

}  // namespace

SpineRecord::SpineRecord(const std::string& nameOrJsonPath)
    : SpineRecord(nameOrJsonPath, roleConfigOf(nameOrJsonPath)) {}

SpineRecord::SpineRecord(const std::string& nameOrJsonPath, BonesConfig config)
    : SpineRole(nameOrJsonPath,
                {.parts = recordedParts(nameOrJsonPath, config, PartLook::picture), .isStill = true}),
      bonesConfig(std::move(config)) {}

std::vector<Ref<DisplayObject>> SpineRecord::getTargetParts(const std::string& step) const {
    return SpineRole::getTargetParts(variantType(step));
}

CourseLesson SpineRecord::getRecordData(double lessonScale) const {
    std::vector<RolePart> drawn = parts();
    CourseLesson lesson = takePhotos(drawn);
    std::ranges::stable_sort(drawn, {},
                             [&](const RolePart& part) { return bonesConfig.getDrawOrder(part.bone()); });
    for (const RolePart& part : drawn) {
        const std::size_t first = lesson.outline.size();
        addSteps(part, lessonScale, lesson);
        followSteps(lesson, first);
    }
    return lesson;
}

std::set<std::string> SpineRecord::getGrids(const DisplayObject& canvas,
                                            const std::function<std::string(Vec2)>& getIdInPosition) const {
    std::set<std::string> cells;
    const Vec2 centre{screen().CX, screen().CY};
    for (const RolePart& part : parts()) {
        const Ref<RecordDataMesh> drawn = part.view.as<RecordDataMesh>();
        if (!drawn) continue;
        const Transform toCanvas = canvas.contentTransform().inverse() * drawn->contentTransform();
        for (const StrokeSteps& steps : drawn->data().outline)
            for (const StrokeStep& step : steps)
                for (const StrokePoint& point : step.points)
                    cells.insert(getIdInPosition(toCanvas.apply(point.place()) + centre));
    }
    return cells;
}

SpineDrawPlayer::SpineDrawPlayer(const std::string& nameOrJsonPath)
    : SpineRole(nameOrJsonPath,
                {.parts = recordedParts(nameOrJsonPath, roleConfigOf(nameOrJsonPath), PartLook::strokes)}) {}

CourseLesson SpineDrawPlayer::getRecordData() const {
    std::vector<RolePart> drawn = parts();
    CourseLesson lesson = takePhotos(drawn);
    for (const RolePart& part : drawn) {
        lesson.partNames.push_back(part.bone());
        addSteps(part, 1, lesson);
    }
    return lesson;
}

Ref<SpineRecord> createCombinedRole(const Combination& role,
                                    const std::optional<CombinationKey>& combination) {
    const SkeletonFile file = role.createCombinedJsonFile(combination);
    return create<SpineRecord>(file.path);
}

}  // namespace ruxi
