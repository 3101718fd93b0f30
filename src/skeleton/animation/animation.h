#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/geometry.h"

namespace ruxi {

struct Attachment;
class Skeleton;

enum class TimelineType {
    rotate,
    translate,
    scale,
    shear,
    attachment,
    color,
    deform,
    event,
    drawOrder,
    ikConstraint,
    transformConstraint,
    pathConstraintPosition,
    pathConstraintSpacing,
    pathConstraintMix,
};

// How strongly a timeline changes the pose.
struct Blend {
    double weight = 1;
    bool fromSetup = true;   // otherwise from the present pose
    bool mixingOut = false;  // what can't be blended returns to the setup pose at once
    double* turn = nullptr;  // where rotations remember which way round they go
};

// The keys of one property of one bone, slot or constraint.
class Timeline {
  public:
    Timeline(TimelineType type, int target, int frameCount) : type(type), target(target), times(frameCount) {}
    virtual ~Timeline() = default;

    TimelineType type;
    int target;                 // position of the bone, slot or constraint
    std::vector<double> times;  // of the keys, in seconds

    // Says which property it drives.
    int getPropertyId() const { return static_cast<int>(type) * 16777216 + target; }
    int getFrameCount() const { return static_cast<int>(times.size()); }

    // Whether what it drives is there now.
    virtual bool isActive(const Skeleton&) const { return true; }
    virtual void apply(Skeleton& skeleton, double time, const Blend& blend) const = 0;

  protected:
    int frameAt(double time) const;  // the last key that is not later; -1 before the first
};

// Keys with a curve from each to the next: linear unless it is set.
class CurveTimeline : public Timeline {
  public:
    CurveTimeline(TimelineType type, int target, int frameCount)
        : Timeline(type, target, frameCount), curves_(frameCount) {}

    void setStepped(int frame) { curves_[frame].isStepped = true; }
    // The control points of a cubic curve from (0, 0) to (1, 1).
    void setCurve(int frame, Vec2 first, Vec2 second);
    double getCurvePercent(int frame, double share) const;

  protected:
    // The progress along the curve from a key to the next.
    double progress(int frame, double time) const;

  private:
    struct Curve {
        bool isStepped = false;
        std::vector<Vec2> points;
    };
    std::vector<Curve> curves_;
};

// Numbers: all that bones and constraints have, and colours.
class ValueTimeline : public CurveTimeline {
  public:
    using Values = std::array<double, 4>;
    ValueTimeline(TimelineType type, int target, int frameCount)
        : CurveTimeline(type, target, frameCount), frames_(frameCount) {}

    // As many as the kind has, in the order of the files.
    void setFrame(int frame, double time, const Values& values);
    const Values& getFrameValue(int frame) const { return frames_[frame]; }
    void apply(Skeleton& skeleton, double time, const Blend& blend) const override;

  private:
    Values valuesAt(int frame, double time) const;

    std::vector<Values> frames_;
};

// Which attachment a slot shows; an empty name is none.
class AttachmentTimeline : public Timeline {
  public:
    AttachmentTimeline(int slot, int frameCount)
        : Timeline(TimelineType::attachment, slot, frameCount), attachmentNames_(frameCount) {}

    void setFrame(int frame, double time, std::string attachmentName);
    const std::string& getFrameValue(int frame) const { return attachmentNames_[frame]; }
    void apply(Skeleton& skeleton, double time, const Blend& blend) const override;

  private:
    std::vector<std::string> attachmentNames_;
};

// Moves the points of a mesh or path.
class DeformTimeline : public CurveTimeline {
  public:
    DeformTimeline(int slot, const Attachment& attachment, int frameCount)
        : CurveTimeline(TimelineType::deform, slot, frameCount),
          attachment_(&attachment),
          frames_(frameCount) {}

    // By how much each place is moved; an empty list for not at all.
    void setFrame(int frame, double time, std::vector<Vec2> moves);
    const std::vector<Vec2>& getFrameValue(int frame) const { return frames_[frame]; }
    const Attachment& attachment() const { return *attachment_; }
    bool isActive(const Skeleton& skeleton) const override;
    void apply(Skeleton& skeleton, double time, const Blend& blend) const override;

  private:
    const Attachment* attachment_;
    std::vector<std::vector<Vec2>> frames_;
};

class DrawOrderTimeline : public Timeline {
  public:
    explicit DrawOrderTimeline(int frameCount)
        : Timeline(TimelineType::drawOrder, 0, frameCount), drawOrders_(frameCount) {}

    // Positions of slots, back to front; an empty list for the setup order.
    void setFrame(int frame, double time, std::vector<int> drawOrder);
    const std::vector<int>& getFrameValue(int frame) const { return drawOrders_[frame]; }
    void apply(Skeleton& skeleton, double time, const Blend& blend) const override;

  private:
    std::vector<std::vector<int>> drawOrders_;
};

// An event that an animation fires at a time.
struct Event {
    std::string name;
    double time = 0;
    int intValue = 0;
    double floatValue = 0;
    std::string stringValue;
};

struct Animation {
    std::string name;
    double duration = 0;
    std::vector<std::shared_ptr<const Timeline>> timelines;
    std::vector<Event> events;  // by time
    bool isReversed = false;    // plays from its end to its start

    // Where its timelines stand after it has played that long.
    double timeAt(double played, bool loop) const;
    // Positions of the events that fire after it has played for `last` and until it has played for `played`.
    // Each round has a list of its own. A `last` of -1 is before the start.
    std::vector<std::vector<int>> eventsBetween(double last, double played, bool loop) const;
    // Poses a skeleton without an animation state, and appends what has fired since `last`.
    void apply(Skeleton& skeleton, double last, double played, bool loop, std::vector<Event>* fired = nullptr,
               const Blend& blend = {}) const;
    std::vector<std::shared_ptr<const Timeline>> getTimelines(TimelineType type) const;
};

// The same animation backwards. It is another one for the table of mixes.
std::shared_ptr<const Animation> reversed(const Animation& animation);

}  // namespace ruxi
