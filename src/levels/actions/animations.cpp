// Actions that animate the nodes of a scene export, or move them to another layer.

#include "engine/display/image.h"
#include "engine/files/folders.h"
#include "engine/time/easing_names.h"
#include "levels/actions/action_table.h"
#include "levels/actions/node_animation.h"
#include "levels/actions/runs_once.h"
#include "levels/exports/godot_bezier_track.h"
#include "levels/runtime/helper.h"

namespace ruxi::levels {

namespace {

// Both animate_node and animate_mgr reach an animation by this key, so a target has one animation
// at a time in a context.
std::string animationKey(const Action& action) {
    return action.target->idText() + " animation";
}

// The frames come in the order of the list, with the target put in front unless it already leads
// or ignoreTarget is set. For target a, a list of b and c gives a, b, c. A name that finds nothing
// throws.
std::vector<Ref<DisplayObject>> framesOf(const Action& action) {
    std::vector<Ref<DisplayObject>> frames;
    for (const std::string& name : namesIn(action.text("list"))) {
        frames.push_back(action.find(name));
        if (!frames.back())
            throw ProgramError("root=" + levelNameOf(action.target) + ", animation_node target=" +
                               uniqueNameOf(action.target) + " missing frame=" + name);
    }
    if (!action.flag("ignoreTarget") && (frames.empty() || frames[0] != action.target))
        frames.insert(frames.begin(), action.target);
    return frames;
}

void animateNode(LevelContext& context, Action& action) {
    // While an animation is registered, another animate_node on the same target changes nothing,
    // whatever its list or dt; animate_mgr with state clear has to take the first one out.
    if (context.enterFrames.find(animationKey(action))) return;
    const std::string curve = action.text("lerp");
    const std::optional<Easing> lerp = easingNamed(curve);
    // An empty name is allowed and leaves lerp empty; an unknown one stops here.
    if (!curve.empty() && !lerp) throw ProgramError("there is no tween curve " + curve);
    std::vector<Ref<DisplayObject>> frames = framesOf(action);
    // Only ignoreTarget with an empty list gets here without frames.
    if (frames.empty()) return;
    const Ref<NodeAnimation> animation =
        new NodeAnimation(std::move(frames), {action.number("dt"), lerp, action.flag("cycle")});
    context.enterFrames.add(animation, animationKey(action));
    if (context.paused) animation->setPaused(true);
}

void manageAnimation(LevelContext& context, Action& action) {
    if (action.text("state") == "clear") context.enterFrames.remove(animationKey(action));
}

// The count goes on from segment to segment, so that the pictures run along the track.
void animateTrack(LevelContext& context, Action& action) {
    const Ref<GodotBezierTrack> track = action.target.as<GodotBezierTrack>();
    const Ref<Group> segments = track ? track->track : nullptr;
    if (!segments || segments->count() == 0) return;
    // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole path counts as the
    // name. For a/b.png the start is 2.
    const auto nameStart = [](const std::string& path) { return path.rfind('/') + 1; };
    std::vector<std::string> names = namesIn(action.text("list"));
    const std::string shown = segments->child(0).as<TrackMesh>()->material().filename;
    // Checked now, or the timer would raise the error at every step.
    for (const std::string& name : names)
        if (!isSafeName(name) || !recordedSize(shown.substr(0, nameStart(shown)) + name))
            throw ProgramError("there is no picture " + name);
    if (const std::string name = shown.substr(nameStart(shown)); names.empty() || names[0] != name)
        names.insert(names.begin(), name);

    // count lives in the closure, which is why the lambda is mutable. With 3 names and 4 segments
    // the first step hands out names 0, 1, 2, 0 and the next 1, 2, 0, 1.
    const auto step = [=, count = std::size_t{0}](const TimerEvent& event) mutable {
        if (segments->isRemoved()) return event.source->cancel();
        for (const Ref<DisplayObject>& child : segments->children()) {
            const Ref<TrackMesh> segment = child.as<TrackMesh>();
            Material material = segment->material();
            // Only the part behind the last slash changes, so a segment keeps its own folder.
            material.filename.replace(nameStart(material.filename), std::string::npos,
                                      names[count++ % names.size()]);
            segment->changeMaterial(material);
        }
    };
    // The schema admits a dt of zero or below, which becomes 1 here.
    context.timerMgr.setInterval(std::max(action.number("dt"), 1.0), step);
}

void addToLayer(LevelContext& context, Action& action) {
    const Ref<Camera> camera = context.host->camera;
    const Ref<Group> layer = camera ? camera->getLayer(action.text("name")) : nullptr;
    const Ref<Group> group = action.target->parent();
    // The whole parent group moves, not the target alone. A target that sits directly in the layer
    // stays, since the layer can't go into itself.
    if (layer && group && group != layer) layer->insert(group);
}

}  // namespace

ActionTypes animationActions() {
    using enum Listed;
    constexpr double most = 100000;
    const Property dt = numberProperty("dt", 100, -most, most), list = textProperty("list", {}, 0, most);
    return {
        {"animate_node",
         outside,
         {dt, list, textProperty("lerp", "", 0, most), flagProperty("cycle", true),
          flagProperty("ignoreTarget", false)},
         runsOnce(animateNode)},
        {"animate_mgr", outside, {textProperty("state", {}, 0, most)}, runsOnce(manageAnimation)},
        {"animate_track", outside, {dt, list}, runsOnce(animateTrack)},
        {"add_to_layer", outside, {textProperty("name")}, runs(addToLayer)},
    };
}

}  // namespace ruxi::levels
