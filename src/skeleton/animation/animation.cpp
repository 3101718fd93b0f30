/*
 * Turns keys into changes of a skeleton's pose. Animation::apply() picks the time, then each
 * active timeline finds the last key that is not later, interpolates to the next where it can and
 * writes into the skeleton. With fromSetup a timeline first puts its property back to the setup
 * pose; without it, it builds on what earlier ones left, so their order matters. Numbers and
 * deformations are mixed by weight, while attachments and draw orders switch whole. Events come
 * from the span of played time, apart from the timelines.
 */
#include "skeleton/animation/animation.h"

#include <algorithm>
#include <numeric>

#include "skeleton/pose/bones.h"

namespace ruxi {

namespace {

// One number of the pose that a timeline drives.
struct Driven {
    double* value = nullptr;
    double setup = 0;
};
using DrivenList = std::array<Driven, 4>;  // those at the end may be unused

DrivenList drivenMix(ConstraintMix& mix, const ConstraintMix& setup) {
    return {{{&mix.rotate, setup.rotate},
             {&mix.translate, setup.translate},
             {&mix.scale, setup.scale},
             {&mix.shear, setup.shear}}};
}

// Pairs pointers into the live skeleton with their setup values, in the order of a key's numbers.
// What matches no earlier test is taken for a path constraint.
DrivenList drivenBy(Skeleton& skeleton, TimelineType type, int target) {
    if (type <= TimelineType::shear) {
        BonePose& pose = skeleton.bones[target].pose;
        const BonePose& setup = skeleton.bones[target].data->setup;
        if (type == TimelineType::rotate) return {{{&pose.rotation, setup.rotation}}};
        if (type == TimelineType::translate) return {{{&pose.x, setup.x}, {&pose.y, setup.y}}};
        if (type == TimelineType::scale)
            return {{{&pose.scaleX, setup.scaleX}, {&pose.scaleY, setup.scaleY}}};
        return {{{&pose.shearX, setup.shearX}, {&pose.shearY, setup.shearY}}};
    }
    if (type == TimelineType::color) {
        Colour& colour = skeleton.slots[target].colour;
        const Colour& setup = skeleton.slots[target].data->colour;
        return {{{&colour.r, setup.r}, {&colour.g, setup.g}, {&colour.b, setup.b}, {&colour.a, setup.a}}};
    }
    if (type == TimelineType::ikConstraint) {
        IkConstraint& ik = skeleton.ikConstraints[target];
        return {{{&ik.mix, ik.data->mix}}};
    }
    if (type == TimelineType::transformConstraint) {
        TransformConstraint& transform = skeleton.transformConstraints[target];
        return drivenMix(transform.mix, transform.data->mix);
    }
    PathConstraint& path = skeleton.pathConstraints[target];
    if (type == TimelineType::pathConstraintPosition) return {{{&path.position, path.data->position}}};
    if (type == TimelineType::pathConstraintSpacing) return {{{&path.spacing, path.data->spacing}}};
    DrivenList mix = drivenMix(path.mix, path.data->mix);
    // Only rotate and translate count for a path; the empty pointers end the loop in apply().
    mix[2] = mix[3] = {};
    return mix;
}

// Of the equal turns, the one nearest to the last: so a mix never changes its way.
double steadyTurn(double degrees, double* last) {
    if (!last) return shortTurn(degrees);
    // NaN means no turn is remembered yet. With 170 remembered and -175 now, shortTurn(-345) is 15
    // and the result 185, so the turn goes on past 180 instead of changing sides.
    const double turn = std::isnan(*last) ? shortTurn(degrees) : *last + shortTurn(degrees - *last);
    return *last = turn;
}

}  // namespace

// --- Keys

int Timeline::frameAt(double time) const {
    // Needs ascending times. For keys at 0, 1 and 2 a time of 1 gives key 1; of several keys at
    // one time the last is taken.
    return static_cast<int>(std::ranges::upper_bound(times, time) - times.begin()) - 1;
}

void CurveTimeline::setCurve(int frame, Vec2 first, Vec2 second) {
    std::vector<Vec2>& points = curves_[frame].points;
    points = {{0, 0}};
    // Samples at tenths. The start point's term is left out because it is zero. Controls (0.25, 0)
    // and (0.75, 1) give (0.5, 0.5) at t = 0.5.
    for (int i = 1; i < 10; ++i) {
        const double t = i / 10.0, rest = 1 - t;
        points.push_back(first * (3 * rest * rest * t) + second * (3 * rest * t * t) +
                         Vec2{1, 1} * (t * t * t));
    }
    points.push_back({1, 1});
}

double CurveTimeline::getCurvePercent(int frame, double share) const {
    const Curve& curve = curves_[frame];
    share = std::clamp(share, 0.0, 1.0);
    if (curve.isStepped) return 0;
    if (curve.points.empty()) return share;
    // The search needs x to rise, as it does while both control points have x from 0 to 1.
    // Clamping keeps a point on either side, so a share of 1 uses the last piece.
    const auto after = std::clamp(std::ranges::upper_bound(curve.points, share, {}, &Vec2::x),
                                  curve.points.begin() + 1, curve.points.end() - 1);
    const Vec2 from = *(after - 1), way = *after - from;
    return way.x > 0 ? from.y + way.y * (share - from.x) / way.x : after->y;
}

double CurveTimeline::progress(int frame, double time) const {
    // The last key has no next one, and the 0 keeps callers from reading past the end.
    if (frame + 1 >= getFrameCount()) return 0;
    return getCurvePercent(frame, (time - times[frame]) / (times[frame + 1] - times[frame]));
}

// --- Numbers

void ValueTimeline::setFrame(int frame, double time, const Values& values) {
    times[frame] = time;
    frames_[frame] = values;
}

ValueTimeline::Values ValueTimeline::valuesAt(int frame, double time) const {
    Values values = frames_[frame];
    const double share = progress(frame, time);
    if (share == 0) return values;
    const Values& next = frames_[frame + 1];
    // Turns the short way between keys: from 350 to 10 is +20, so halfway is 360 and not 180.
    if (type == TimelineType::rotate) return {values[0] + shortTurn(next[0] - values[0]) * share};
    for (std::size_t i = 0; i < values.size(); ++i) values[i] += (next[i] - values[i]) * share;
    return values;
}

void ValueTimeline::apply(Skeleton& skeleton, double time, const Blend& blend) const {
    const int frame = frameAt(time);
    if (frame < 0 && !blend.fromSetup) return;
    const Values values = frame < 0 ? Values() : valuesAt(frame, time);
    const DrivenList driven = drivenBy(skeleton, type, target);
    for (std::size_t i = 0; i < driven.size() && driven[i].value; ++i) {
        const double setup = driven[i].setup;
        double& value = *driven[i].value;
        if (blend.fromSetup) value = setup;
        if (frame < 0) continue;
        const bool isAdded = type <= TimelineType::shear && type != TimelineType::scale;
        // Rotate, translate and shear keys are offsets from the setup pose, scale is a factor of
        // it, and the rest replace it. With setup 10, a rotation key of 30 and weight 0.5 from
        // setup, 40 is wanted and 25 results.
        const double wanted = isAdded                       ? setup + values[i]
                              : type == TimelineType::scale ? setup * values[i]
                                                            : values[i];
        if (blend.weight == 1)
            value = wanted;
        else if (type == TimelineType::rotate)
            value += steadyTurn(wanted - value, blend.turn) * blend.weight;
        else
            value += (wanted - value) * blend.weight;
    }
    if (type != TimelineType::ikConstraint) return;
    IkConstraint& ik = skeleton.ikConstraints[target];
    // A bend direction has no halfway. An entry mixing out gives it back only if it is the first
    // to drive it; otherwise what others set stays.
    if (frame < 0 || (blend.mixingOut && blend.fromSetup))
        ik.bendPositive = ik.data->bendPositive;
    else if (!blend.mixingOut)
        ik.bendPositive = frames_[frame][1] > 0;
}

// --- What can't be mixed

void AttachmentTimeline::setFrame(int frame, double time, std::string attachmentName) {
    times[frame] = time;
    attachmentNames_[frame] = std::move(attachmentName);
}

void AttachmentTimeline::apply(Skeleton& skeleton, double time, const Blend& blend) const {
    const int frame = frameAt(time);
    // Weight plays no part here. Before the first key and while mixing out the setup attachment
    // returns, but only if nothing drove the slot before.
    const bool isSetup = frame < 0 || blend.mixingOut;
    if (isSetup && !blend.fromSetup) return;
    const std::string& name = isSetup ? skeleton.slots[target].data->attachmentName : attachmentNames_[frame];
    skeleton.setAttachment(target, skeleton.getAttachment(target, name));
}

void DrawOrderTimeline::setFrame(int frame, double time, std::vector<int> drawOrder) {
    times[frame] = time;
    drawOrders_[frame] = std::move(drawOrder);
}

void DrawOrderTimeline::apply(Skeleton& skeleton, double time, const Blend& blend) const {
    const int frame = frameAt(time);
    const bool isSetup = frame < 0 || blend.mixingOut;
    if (isSetup && !blend.fromSetup) return;
    if (isSetup || drawOrders_[frame].empty())
        std::iota(skeleton.drawOrder.begin(), skeleton.drawOrder.end(), 0);
    else
        skeleton.drawOrder = drawOrders_[frame];
}

// --- Deforming

void DeformTimeline::setFrame(int frame, double time, std::vector<Vec2> moves) {
    times[frame] = time;
    frames_[frame] = std::move(moves);
}

bool DeformTimeline::isActive(const Skeleton& skeleton) const {
    // Moves fit only their own attachment or a mesh that deforms with it. An empty slot fails both
    // tests.
    const Attachment* shown = skeleton.slots[target].attachment;
    if (shown == attachment_) return true;
    const auto* mesh = dynamic_cast<const MeshAttachment*>(shown);
    return mesh && mesh->deformsWith == attachment_;
}

void DeformTimeline::apply(Skeleton& skeleton, double time, const Blend& blend) const {
    const int frame = frameAt(time);
    if (frame < 0 && !blend.fromSetup) return;
    std::vector<Vec2>& deform = skeleton.slots[target].deform;
    if (blend.fromSetup) deform.clear();
    if (frame < 0) return;
    const double share = progress(frame, time);
    const std::vector<Vec2>& from = frames_[frame];
    const std::vector<Vec2>& to = share > 0 ? frames_[frame + 1] : from;
    // After a clear, resize() fills in zero moves, so the blend starts from the undeformed shape.
    // The cast is unchecked: the attachment must be a VertexAttachment.
    deform.resize(static_cast<const VertexAttachment*>(attachment_)->places.size());
    for (std::size_t i = 0; i < deform.size(); ++i) {
        const Vec2 start = from.empty() ? Vec2() : from[i], end = to.empty() ? Vec2() : to[i];
        const Vec2 wanted = start + (end - start) * share;
        deform[i] = deform[i] + (wanted - deform[i]) * blend.weight;
    }
}

// --- Animations

double Animation::timeAt(double played, bool loop) const {
    // With a duration of 2, a loop played for 4.5 stands at 0.5, or at 1.5 when reversed. A
    // duration of 0 must not reach fmod(), which would give NaN.
    const double forward = loop && duration > 0 ? std::fmod(played, duration) : std::min(played, duration);
    return isReversed ? duration - forward : forward;
}

std::vector<std::vector<int>> Animation::eventsBetween(double last, double played, bool loop) const {
    const auto within = [this](double from, double to) {
        std::vector<int> positions;
        for (int i = 0; i < std::ssize(events); ++i) {
            // Backwards, the last event is due first, so the list stays in order of firing.
            const int event = isReversed ? static_cast<int>(events.size()) - 1 - i : i;
            const double due = isReversed ? duration - events[event].time : events[event].time;
            // Open at the start and closed at the end, so consecutive calls fire an event on the
            // border once.
            if (from < due && due <= to) positions.push_back(event);
        }
        return positions;
    };
    if (!loop || duration == 0) return {within(last, std::min(played, duration))};
    const double start = std::floor(played / duration) * duration;
    const double lastStart = std::max(std::floor(last / duration), 0.0) * duration;
    if (start <= lastStart) return {within(last - lastStart, played - start)};
    // With a duration of 2, going from 3.5 to 4.5 gives the spans 1.5 to 2 and -1 to 0.5; the -1
    // lets an event at 0 fire in the new round.
    return {within(last - lastStart, duration), within(-1, played - start)};
}

void Animation::apply(Skeleton& skeleton, double last, double played, bool loop, std::vector<Event>* fired,
                      const Blend& blend) const {
    if (fired)
        for (const std::vector<int>& round : eventsBetween(last, played, loop))
            for (const int event : round) fired->push_back(events[event]);
    for (const auto& timeline : timelines)
        if (timeline->isActive(skeleton)) timeline->apply(skeleton, timeAt(played, loop), blend);
}

std::vector<std::shared_ptr<const Timeline>> Animation::getTimelines(TimelineType type) const {
    auto found = timelines;
    std::erase_if(found, [type](const auto& timeline) { return timeline->type != type; });
    return found;
}

std::shared_ptr<const Animation> reversed(const Animation& animation) {
    Animation copy = animation;
    copy.name += "_reverse";
    // Only the flag flips: the timelines are shared with the original, and timeAt() and
    // eventsBetween() do the turning. Reversing twice plays forward again.
    copy.isReversed = !animation.isReversed;
    return std::make_shared<const Animation>(std::move(copy));
}

}  // namespace ruxi
