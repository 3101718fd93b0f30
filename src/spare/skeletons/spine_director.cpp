/*
 * Runs a stage: a skeleton whose parts can be other roles, its avatars, directed by events in its
 * own animations. While the parts are made, a picture slot with a "spine" setting gets a PartNode
 * that holds the avatar. Both play() methods route events to direct(), which takes a command from
 * the event's name or text and passes it to run(), finish() or changeWeather(). Avatars are looked
 * up among the stage's children each time, while weather effects are kept in a map by name.
 */
#include "spare/skeletons/spine_director.h"

#include <algorithm>

#include "engine/files/property_list.h"
#include "lib/graphics/display.h"
#include "lib/system/logger.h"
#include "lib/system/split.h"
#include "skeleton/data/skeleton_cache.h"

namespace ruxi::spare {

namespace {

constexpr double smoothResetTime = 1000, highestTrack = 1000;

// --- Parts

// Nothing for a role that can't be read.
Ref<SpineAnimation> createAvator(Group& holder, const std::string& role) {
    // A role that fails to load costs only its own avatar: the error is logged, and the holder
    // stays without a view.
    try {
        return createIn<SpineAnimation>(holder, role,
                                        SpineOptions{.skeletonMode = SkeletonMode::seperatedMesh});
    } catch (const ProgramError& error) {
        Log.error("no avatar " + role + ": " + error.what());
        return nullptr;
    }
}

void addAvator(PartNode& holder, const std::string& role) {
    if (!holder.name.starts_with("pl_"))
        throw ProgramError("Placeholder: " + holder.name + " not prefixed with 'pl_'");
    const Ref<SpineAnimation> avator = createAvator(holder, role);
    if (!avator) return;
    avator->mixAll();
    // Measured in the holder, however large that is on the screen.
    const Bounds bounds = avator->skeleton.getBounds().value_or(Bounds{});
    const Vec2 factor =
        getObjectScaleValue({bounds.width(), bounds.height()}, holder.settings.size, ZoomMode::clampToWidth);
    avator->scale(factor.x, factor.y);
    holder.view = avator;
}

// The order of the tests decides: a mesh stays a picture even with a "spine" setting, and for
// other slots that setting wins over "camera" and "fixed".
Ref<DisplayObject> createPart(Group& group, const Skeleton& skeleton, const Slot& slot,
                              const std::string& images, const std::optional<CutoutData>& cutouts) {
    if (slot.attachment->type == AttachmentType::mesh) return createPartImage(group, skeleton, slot, images);
    const PartSettings part = partSettingsOf(skeleton, slot, images);
    const std::string role = part.customData.value("spine");
    if (!role.empty() || slot.attachment->name == "camera") {
        const Ref<PartNode> node = createIn<PartNode>(group, skeleton, slot, images);
        role.empty() ? node->addFrame() : addAvator(*node, role);
        return node;
    }
    if (isFixed(slot)) return createPartImage(group, skeleton, slot, images);
    return cutouts ? createCustomAttachmentObject(group, part, *cutouts)
                   : createAttachmentObject(group, part);
}

SpineOptions stageOptions(const std::string& nameOrJsonPath, const DirectorOptions& options) {
    SpineOptions spine = options.spine;
    // Takes the place of a factory set by the caller. The folder and the cutouts are captured by
    // copy, as the factory is used after this function has returned.
    spine.parts = [images = imageFolderOf(nameOrJsonPath), cutouts = options.cutoffData](
                      Group& group, const Skeleton& skeleton, const Slot& slot) {
        const Ref<DisplayObject> part = createPart(group, skeleton, slot, images, cutouts);
        // findFocus() finds the camera by this name.
        part->name = slot.attachment->name;
        return part;
    };
    return spine;
}

// --- Commands

// "avatar,action,key=value,…"
struct Command {
    std::string avator, action;
    std::map<std::string, std::string> options;

    bool isTrue(const std::string& key) const { return options.contains(key) && options.at(key) == "true"; }
    double number(const std::string& key, double otherwise) const {
        return options.contains(key) ? parseNumber(options.at(key)).value_or(otherwise) : otherwise;
    }
};

// "hero,walk,loop=true;dog,run" gives two commands, the first with one option. A piece with fewer
// than two words is dropped, and a repeated key keeps its last value.
std::vector<Command> readCommands(const std::string& text) {
    std::vector<Command> commands;
    for (const std::string& piece : splitText(text, ';')) {
        const std::vector<std::string> words = splitText(piece, ',');
        if (words.size() < 2) continue;
        Command& command = commands.emplace_back(Command{words[0], words[1]});
        for (std::size_t i = 2; i < words.size(); ++i)
            if (const std::vector<std::string> pair = splitText(words[i], '='); pair.size() >= 2)
                command.options[pair[0]] = pair[1];
    }
    return commands;
}

Ref<SpineAnimation> avatorFor(const SpineDirector& director, const Command& command) {
    const Ref<SpineAnimation> avator = director.avator(command.avator);
    if (!avator) Log.error("the stage has no avatar " + command.avator);
    return avator;
}

}  // namespace

SpineDirector::SpineDirector(const std::string& nameOrJsonPath, DirectorOptions options)
    : SpineAnimation(nameOrJsonPath, stageOptions(nameOrJsonPath, options)),
      weatherView_(options.weatherView ? options.weatherView : options.cameraView),
      camera_(new Camera(options.cameraView)) {}

// The base class goes first, so that the parts exist when findFocus() searches them.
void SpineDirector::build() {
    SpineAnimation::build();
    camera_->getView()->insert(this);
    camera_->addLayer(Camera::groundLayer, this);
    camera_->setFocus(findFocus());
    camera_->track();
}

Ref<DisplayObject> SpineDirector::findFocus() {
    for (const Ref<DisplayObject>& part : getSpineGroup()->children())
        if (part->name == "camera") return part;
    // A stage without a camera part gets a hidden rectangle to focus on.
    const Ref<Rect> focus = createIn<Rect>(*this, 0, 0, 100, 100);
    focus->isVisible = false;
    return focus;
}

void SpineDirector::onRemove() {
    SpineAnimation::onRemove();
    // The map is emptied before the effects are removed, so weather() no longer finds them.
    for (const auto& [name, effect] : std::exchange(weather_, {})) effect->removeSelf();
    camera_->removeSelf();
}

std::vector<Ref<PartNode>> SpineDirector::avatorComponents() const {
    std::vector<Ref<PartNode>> holders;
    // A camera node holds a Rect, and a holder whose role failed has no view; neither is listed.
    // Callers rely on this and use the cast view without a test.
    for (const Ref<DisplayObject>& part : getSpineGroup()->children())
        if (const Ref<PartNode> node = part.as<PartNode>(); node && node->view.as<SpineAnimation>())
            holders.push_back(node);
    return holders;
}

Ref<SpineAnimation> SpineDirector::avator(const std::string& key) const {
    for (const Ref<PartNode>& holder : avatorComponents())
        if (holder->settings.customData.name == key) return holder->view.as<SpineAnimation>();
    return nullptr;
}

Ref<Weather> SpineDirector::weather(const std::string& name) const {
    return weather_.contains(name) ? weather_.at(name) : nullptr;
}

void SpineDirector::clearSkeletonDataCache() const {
    // The qualifier is needed, as the method hides the free function of the same name.
    ruxi::clearSkeletonDataCache(getJsonFile());
    for (const Ref<PartNode>& holder : avatorComponents())
        ruxi::clearSkeletonDataCache(holder->view.as<SpineAnimation>()->getJsonFile());
}

void SpineDirector::setPaused(bool isPaused) {
    // One choice serves the stage and its avatars, so that they stop and go together.
    const auto set = isPaused ? &SpineAnimation::pause : &SpineAnimation::resume;
    std::invoke(set, *this);
    for (const auto& [name, effect] : weather_) isPaused ? effect->pause() : effect->resume();
    for (const Ref<PartNode>& holder : avatorComponents())
        std::invoke(set, *holder->view.as<SpineAnimation>());
}

Ref<TrackEntry> SpineDirector::play(int track, const std::string& name) {
    const Ref<TrackEntry> entry = SpineAnimation::play(track, name);
    if (entry) entry->onEvent = [this](TrackEntry&, const Event& event) { direct(event); };
    return entry;
}

Ref<TrackEntry> SpineDirector::play(int track, const std::string& name, PlayOptions options) {
    // The caller's handler is saved in the lambda before the assignment replaces it, and runs
    // after the stage has acted on the event.
    options.onEvent = [this, next = options.onEvent](TrackEntry& entry, const Event& event) {
        direct(event);
        if (next) next(entry, event);
    };
    return SpineAnimation::play(track, name, options);
}

void SpineDirector::direct(const Event& event) {
    const std::string& name = event.name;
    // Only the first underscore splits: "dr_big_hero,walk" runs "big_hero,walk". The two
    // "director_" events carry their commands in the string value instead.
    const std::string rest = name.substr(name.find('_') + 1);
    if (name == "director_run") run(event.stringValue);
    if (name == "director_finish") finish(event.stringValue);
    if (name.starts_with("weather_")) changeWeather(rest);
    if (name.starts_with("dr_")) run(rest);
    if (name.starts_with("df_")) finish(rest);
}

void SpineDirector::run(const std::string& commands) {
    int track = 0;  // holds for the commands that follow, too
    for (const Command& command : readCommands(commands)) {
        // Read before the avatar is looked up, so the track of a command whose avatar is missing
        // still carries on. In "hero,walk,track=2;dog,run" both use track 2. Numbers outside 0 to
        // 1000 are clamped.
        track = static_cast<int>(std::clamp(command.number("track", track), 0.0, highestTrack));
        const Ref<SpineAnimation> actor = avatorFor(*this, command);
        if (!actor) continue;
        // A delay of 0.5 is passed on as 500; one that is no number counts as 0.
        const PlayOptions options{.loop = command.isTrue("loop"),
                                  .reverse = command.isTrue("reverse"),
                                  .delay = command.number("delay", 0) * 1000,
                                  .timeScale = command.number("timeScale", 1)};
        actor->play(track, command.action, options)->alpha = command.number("alpha", 1);
    }
}

void SpineDirector::finish(const std::string& commands) {
    for (const Command& command : readCommands(commands)) {
        const Ref<SpineAnimation> actor = avatorFor(*this, command);
        if (!actor) continue;
        // An action other than these three does nothing.
        if (command.action == "stop") actor->state.clearTracks();
        if (command.action == "reset") actor->resetToSetup();
        if (command.action == "reset_smooth") actor->resetAnimation(command.number("time", smoothResetTime));
    }
}

void SpineDirector::changeWeather(const std::string& command) {
    const std::vector<std::string> words = splitText(command, ',');
    const std::string name = words.empty() ? "" : words[0];
    const bool pauses = words.size() > 1;
    if (name != "snow" && name != "rain") return Log.error("there is no weather " + name);
    // An effect stays in the map while paused, so a second "weather_snow" resumes it and adds no
    // other. A second word pauses, whatever it says, as in "weather_snow,off"; for weather that
    // was not started it does nothing.
    if (const Ref<Weather> running = weather(name)) return pauses ? running->pause() : running->resume();
    if (pauses) return;
    if (name == "snow")
        weather_[name] = createIn<Snow>(*weatherView_);
    else
        weather_[name] = createIn<Rain>(*weatherView_);
}

}  // namespace ruxi::spare
