/*
 * Turns each named animation of a skeleton document into an Animation: timelines for colours,
 * attachments, bones, constraints, deforming and drawing order, and a sorted list of events.
 * Targets are looked up by name in the skeleton data, so its bones, slots, skins, constraints and
 * events have to be there first; a name that is not found throws. Each section reader numbers its
 * frames in the order of the keys and passes the timeline to add(), which also stretches the
 * duration. Only lengths are multiplied by the scale.
 */
#include "skeleton/data/animation_json.h"

#include <algorithm>

#include "engine/base/error.h"
#include "skeleton/animation/animation.h"
#include "skeleton/data/json_values.h"

namespace ruxi {

namespace {

// A number of a key: its name in the file, what it is when missing, and whether it
// is a length.
struct KeyValue {
    const char* name;
    // In the units of the document, as the scale is applied to it too.
    double missing = 0;
    bool isLength = false;
};

class AnimationReading {
  public:
    AnimationReading(SkeletonData& data, double scale) : data_(data), scale_(scale) {}

    // The section readers fill the member `animation_`, which is reset here and moved out at the
    // end. Timelines are gathered in this fixed order of sections, whatever their order in the
    // document.
    std::shared_ptr<const Animation> read(const std::string& name, const Json& json) {
        animation_ = {.name = name};
        for (const auto& [slot, kinds] : memberOf(json, "slots").items()) readSlot(slot, kinds);
        for (const auto& [bone, kinds] : memberOf(json, "bones").items()) readBone(bone, kinds);
        for (const auto& [ik, keys] : memberOf(json, "ik").items())
            readIk(found(data_.findIkConstraintIndex(ik), "IK constraint not found: ", ik), keys);
        for (const auto& [transform, keys] : memberOf(json, "transform").items())
            readValues(TimelineType::transformConstraint,
                       found(data_.findTransformConstraintIndex(transform),
                             "Transform constraint not found: ", transform),
                       keys, {{"rotateMix", 1}, {"translateMix", 1}, {"scaleMix", 1}, {"shearMix", 1}});
        for (const auto& [path, kinds] : memberOf(json, "paths").items()) readPath(path, kinds);
        for (const auto& [skin, slots] : memberOf(json, "deform").items()) readDeforms(skin, slots);
        // When a document has both spellings, `drawOrder` is taken and the other is ignored.
        readDrawOrder(memberOf(json, json.contains("drawOrder") ? "drawOrder" : "draworder"));
        readEvents(memberOf(json, "events"));
        return std::make_shared<const Animation>(std::move(animation_));
    }

  private:
    // The duration grows to the latest key time: a rotation up to 0.8 and a colour up to 1.2 give
    // 1.2. All times are looked at, so the result does not depend on the order of the keys.
    template <class Kind>
    void add(std::shared_ptr<Kind> timeline) {
        for (const double time : timeline->times) animation_.duration = std::max(animation_.duration, time);
        animation_.timelines.push_back(std::move(timeline));
    }

    // Four numbers are two control points, x and y of each. An array of another length, or any
    // other value but `stepped`, leaves the frame as the timeline set it up.
    static void readCurve(CurveTimeline& timeline, int frame, const Json& key) {
        const Json& curve = memberOf(key, "curve");
        if (curve.is_array() && curve.size() == 4)
            timeline.setCurve(frame, {curve[0], curve[1]}, {curve[2], curve[3]});
        else if (curve == "stepped")
            timeline.setStepped(frame);
    }

    // The order of `names` decides where each number lands in the frame, so it has to suit the
    // timeline type; places beyond them stay 0. With a scale of 0.5, a translate key with x 10 and
    // no y becomes 5, 0.
    void readValues(TimelineType type, int target, const Json& keys, std::initializer_list<KeyValue> names) {
        if (keys.empty()) return;
        const auto timeline = std::make_shared<ValueTimeline>(type, target, static_cast<int>(keys.size()));
        int frame = 0;
        for (const Json& key : keys) {
            ValueTimeline::Values values{};
            std::size_t next = 0;
            for (const KeyValue& value : names)
                values[next++] =
                    strict::numberOr(key, value.name, value.missing) * (value.isLength ? scale_ : 1);
            timeline->setFrame(frame, strict::numberOr(key, "time", 0), values);
            readCurve(*timeline, frame++, key);
        }
        add(timeline);
    }

    void readSlot(const std::string& name, const Json& kinds) {
        const int slot = found(data_.findSlotIndex(name), "Slot not found: ", name);
        for (const auto& [kind, keys] : kinds.items()) {
            if (kind == "color")
                readColours(slot, keys);
            else if (kind == "attachment")
                readAttachments(slot, keys);
            else
                throw ProgramError("Invalid frame type for a slot: " + kind + " (" + name + ")");
        }
    }

    void readColours(int slot, const Json& keys) {
        if (keys.empty()) return;
        const auto timeline =
            std::make_shared<ValueTimeline>(TimelineType::color, slot, static_cast<int>(keys.size()));
        int frame = 0;
        for (const Json& key : keys) {
            const Colour colour = colourOf(key, "color");
            timeline->setFrame(frame, strict::numberOr(key, "time", 0),
                               {colour.r, colour.g, colour.b, colour.a});
            readCurve(*timeline, frame++, key);
        }
        add(timeline);
    }

    void readAttachments(int slot, const Json& keys) {
        if (keys.empty()) return;
        const auto timeline = std::make_shared<AttachmentTimeline>(slot, static_cast<int>(keys.size()));
        int frame = 0;
        for (const Json& key : keys)
            timeline->setFrame(frame++, strict::numberOr(key, "time", 0), strict::textOr(key, "name", ""));
        add(timeline);
    }

    void readBone(const std::string& name, const Json& kinds) {
        const int bone = found(data_.findBoneIndex(name), "Bone not found: ", name);
        for (const auto& [kind, keys] : kinds.items()) {
            if (kind == "rotate")
                readValues(TimelineType::rotate, bone, keys, {{"angle"}});
            else if (kind == "translate")
                readValues(TimelineType::translate, bone, keys, {{"x", 0, true}, {"y", 0, true}});
            else if (kind == "scale")
                readValues(TimelineType::scale, bone, keys, {{"x", 1}, {"y", 1}});
            else if (kind == "shear")
                readValues(TimelineType::shear, bone, keys, {{"x"}, {"y"}});
            else
                throw ProgramError("Invalid timeline type for a bone: " + kind + " (" + name + ")");
        }
    }

    // Frames hold plain numbers, so the bend direction is stored as 1 or -1. readValues() reads
    // nothing but numbers and cannot do this.
    void readIk(int constraint, const Json& keys) {
        if (keys.empty()) return;
        const auto timeline = std::make_shared<ValueTimeline>(TimelineType::ikConstraint, constraint,
                                                              static_cast<int>(keys.size()));
        int frame = 0;
        for (const Json& key : keys) {
            timeline->setFrame(
                frame, strict::numberOr(key, "time", 0),
                {strict::numberOr(key, "mix", 1), strict::boolOr(key, "bendPositive", true) ? 1.0 : -1.0});
            readCurve(*timeline, frame++, key);
        }
        add(timeline);
    }

    // The modes of the setup decide what is a length. With a scale of 0.5 a fixed position of 100
    // becomes 50, while 0.25 in percent mode stays 0.25. Kinds other than these three are passed
    // over, unlike those of slots and bones, which throw.
    void readPath(const std::string& name, const Json& kinds) {
        const int path = found(data_.findPathConstraintIndex(name), "Path constraint not found: ", name);
        const PathConstraintData& setup = data_.pathConstraints[path];
        for (const auto& [kind, keys] : kinds.items()) {
            if (kind == "position")
                readValues(TimelineType::pathConstraintPosition, path, keys,
                           {{"position", 0, setup.positionMode == PositionMode::fixed}});
            else if (kind == "spacing")
                readValues(TimelineType::pathConstraintSpacing, path, keys,
                           {{"spacing", 0, setup.spacingMode != SpacingMode::percent}});
            else if (kind == "mix")
                readValues(TimelineType::pathConstraintMix, path, keys,
                           {{"rotateMix", 1}, {"translateMix", 1}});
        }
    }

    void readDeforms(const std::string& skinName, const Json& slots) {
        const Skin* skin = data_.findSkin(skinName);
        if (!skin) throw ProgramError("Skin not found: " + skinName);
        for (const auto& [slotName, attachments] : slots.items()) {
            const int slot = found(data_.findSlotIndex(slotName), "Slot not found: ", slotName);
            for (const auto& [name, keys] : attachments.items()) {
                // The attachment has to be in this very skin; the default skin is not tried. The
                // cast gives null for a missing attachment and for one without vertices, such as a
                // region, so one test covers both.
                const auto* shape = dynamic_cast<const VertexAttachment*>(skin->getAttachment(slot, name));
                if (!shape) throw ProgramError("Deform attachment not found: " + name);
                readDeform(slot, *shape, keys);
            }
        }
    }

    // The numbers are x and y in turn, and `offset` counts numbers, not points: with an offset of
    // 3, the numbers 4, 6 go to the y of point 1 and the x of point 2. There is one move for each
    // held place, so a vertex held by three bones takes three.
    void readDeform(int slot, const VertexAttachment& shape, const Json& keys) {
        if (keys.empty()) return;
        const auto timeline = std::make_shared<DeformTimeline>(slot, shape, static_cast<int>(keys.size()));
        int frame = 0;
        for (const Json& key : keys) {
            const std::vector<double> numbers = strict::numbersOf(key, "vertices");
            const int offset = strict::intOr(key, "offset", 0);
            // A key without vertices gets an empty list, not one move for each place, and its
            // offset is not checked.
            std::vector<Vec2> moves(numbers.empty() ? 0 : shape.places.size());
            for (std::size_t i = 0; i < numbers.size(); ++i) {
                const std::size_t place = (offset + i) / 2;
                if (offset < 0 || place >= moves.size())
                    throw ProgramError("A deforming is too long: " + shape.name);
                ((offset + i) % 2 ? moves[place].y : moves[place].x) = numbers[i] * scale_;
            }
            timeline->setFrame(frame, strict::numberOr(key, "time", 0), std::move(moves));
            readCurve(*timeline, frame++, key);
        }
        add(timeline);
    }

    void readDrawOrder(const Json& keys) {
        if (keys.empty()) return;
        const auto timeline = std::make_shared<DrawOrderTimeline>(static_cast<int>(keys.size()));
        int frame = 0;
        for (const Json& key : keys)
            timeline->setFrame(frame++, strict::numberOr(key, "time", 0),
                               drawOrderOf(memberOf(key, "offsets")));
        add(timeline);
    }

    // Some slots stand away from their setup place; the others fill what is free.
    std::vector<int> drawOrderOf(const Json& offsets) const {
        if (offsets.empty()) return {};
        const int count = static_cast<int>(data_.slots.size());
        // order[place] is the slot drawn at that place, -1 while it is free. With four slots and
        // slot 0 moved by 2, the first loop gives -1, -1, 0, -1, and the second fills in the
        // others in setup order: 1, 2, 0, 3.
        std::vector<int> order(count, -1);
        std::vector<bool> isPlaced(count);
        for (const Json& each : offsets) {
            const std::string name = strict::textOf(each, "slot");
            const int slot = found(data_.findSlotIndex(name), "Slot not found: ", name);
            const int place = slot + strict::intOr(each, "offset", 0);
            // Each entry must use up one free place and one unplaced slot. Then as many slots as
            // places are left over, and `next` below cannot run past the end.
            if (place < 0 || place >= count || order[place] >= 0 || isPlaced[slot])
                throw ProgramError("No place in the drawing order for " + name);
            order[place] = slot;
            isPlaced[slot] = true;
        }
        int next = 0;
        for (int& place : order) {
            if (place >= 0) continue;
            while (isPlaced[next]) ++next;
            place = next++;
        }
        return order;
    }

    // What a key leaves out comes from the event's data, so the event has to be declared there
    // even if the key gives all values.
    void readEvents(const Json& keys) {
        for (const Json& key : keys) {
            const std::string name = strict::textOf(key, "name");
            const EventData* event = data_.findEvent(name);
            if (!event) throw ProgramError("Event not found: " + name);
            animation_.events.push_back({name, strict::numberOr(key, "time", 0),
                                         strict::intOr(key, "int", event->intValue),
                                         strict::numberOr(key, "float", event->floatValue),
                                         strict::textOr(key, "string", event->stringValue)});
            // An event after the last key lengthens the animation: keys up to 1 and an event at
            // 1.5 give 1.5.
            animation_.duration = std::max(animation_.duration, animation_.events.back().time);
        }
        // The sort is stable, so events at the same time keep the order of the document.
        std::ranges::stable_sort(animation_.events, {}, &Event::time);
    }

    SkeletonData& data_;
    const double scale_;
    Animation animation_;
};

}  // namespace

// When one animation throws, those before it are already in the list. None of them enters the
// dictionary that findAnimationInDict() searches.
void readAnimations(const Json& animations, SkeletonData& data, double scale) {
    for (const auto& [name, json] : animations.items())
        data.animations.push_back(AnimationReading(data, scale).read(name, json));
}

}  // namespace ruxi
