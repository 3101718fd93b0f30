/*
 * Poses a skeleton from its animation tracks and draws the result on the display. In each frame
 * tick the elapsed time advances the animation state, the state is applied to the skeleton, world
 * transforms are recomputed, onUpdate may adjust the pose, and one of two displays shows it.
 * Animations started with options also have their events read as commands, which can play sounds,
 * start or stop tracks, or jump within the entry. Listeners run in the middle of this path and may
 * remove the role, so the steps after them check for removal first.
 */
#include "skeleton/view/spine_animation.h"

#include <algorithm>
#include <charconv>

#include "engine/base/random.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "engine/time/frames.h"
#include "lib/media/sound_list.h"
#include "lib/system/path_info.h"
#include "lib/system/split.h"
#include "skeleton/data/skeleton_cache.h"
#include "skeleton/variants/role_files.h"

namespace ruxi {

namespace {

// Whatever is not a mesh is cast to a region unchecked, so the caller must pass one of these two.
const std::string& texturePathOf(const Attachment& attachment) {
    if (const auto* mesh = dynamic_cast<const MeshAttachment*>(&attachment)) return mesh->path;
    return static_cast<const RegionAttachment&>(attachment).path;
}

// The assignment to the listener base replaces all six listeners at once, so a listener of one's
// own has to be set after this call.
void configure(TrackEntry& entry, const PlayOptions& options) {
    entry.timeScale = options.timeScale;
    entry.alpha = options.alpha;
    static_cast<TrackListeners&>(entry) = {options.onStart,   options.onInterrupt, options.onEnd,
                                           options.onDispose, options.onComplete,  options.onEvent};
}

// A factory given in the options wins over the mode. The lambdas copy the folder string because
// they outlive the constructor that passes it in. In the batched mode the factory made here is not
// called, since show() then updates only the batches.
PartFactory factoryOf(const SpineOptions& options, const std::string& images) {
    if (options.parts) return options.parts;
    if (options.skeletonMode == SkeletonMode::normal)
        return [images](Group& group, const Skeleton& skeleton, const Slot& slot) {
            return createPartImage(group, skeleton, slot, images);
        };
    return [images](Group& group, const Skeleton& skeleton, const Slot& slot) -> Ref<DisplayObject> {
        return createPartMesh(group, skeleton, slot,
                              Picture(images + texturePathOf(*slot.attachment) + ".png"));
    };
}

// Reads the number at the start of the text and ignores what follows, so "1,time=300" gives 1.
// Text that does not begin with a number gives nothing.
std::optional<double> numberIn(std::string_view text) {
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() ? std::optional(number) : std::nullopt;
}

// The rest of a text after a word that it begins with.
std::optional<std::string> after(const std::string& text, std::string_view word) {
    return text.starts_with(word) ? std::optional(text.substr(word.size())) : std::nullopt;
}

}  // namespace

// Members are initialised in the order of the class, not of this list. The factory takes its
// folder from basePath_, which therefore has to stay declared before display_; the skeleton comes
// before jsonFile_ and so works out the path itself.
SpineAnimation::SpineAnimation(const std::string& nameOrJsonPath, SpineOptions options)
    : skeleton(loadSkeletonData(jsonFileOf(nameOrJsonPath), options.spineScale)),
      jsonFile_(jsonFileOf(nameOrJsonPath)),
      basePath_(roleFolderOf(jsonFile_)),
      display_(options.group ? options.group : Ref<Group>(new Group), factoryOf(options, getSkinRootPath())),
      isStill_(options.isStill) {
    skeleton.flipY = true;  // the display has y down
    skeleton.setSkin(options.skin);
    if (options.skeletonMode != SkeletonMode::batchedMesh) return;
    if (jsonFile_ == nameOrJsonPath) basePath_ = pathinfo(jsonFile_).dirname;
    // Only the ending after the last dot is exchanged: "hero/export/a.json" gives
    // "hero/export/a.atlas".
    const std::string atlas = jsonFile_.substr(0, jsonFile_.rfind('.')) + ".atlas";
    // The batches draw into the group that display_ holds, so getSpineGroup() is right in every
    // mode.
    batches_ = std::make_unique<BatchedDisplay>(display_.group(), atlas);
}

// The pose is shown once at once, so a still role is visible too, though it gets no ticks.
void SpineAnimation::build() {
    insert(display_.group());
    updateAttachmentNow();
    if (!isStill_) startUpdate();
}

void SpineAnimation::onRemove() {
    stopUpdate();
    // Listeners may hold this very object.
    state.release();
    onUpdate = nullptr;
}

// The index is the distance from the first slot, so the argument must be an element of this
// skeleton's own slots, not a copy.
Ref<DisplayObject> SpineAnimation::object(const Slot& slot) const {
    return display_.object(static_cast<int>(&slot - skeleton.slots.data()));
}

void SpineAnimation::refreshAttachment(std::string_view slotName) {
    display_.refresh(skeleton.data().findSlotIndex(slotName));
}

void SpineAnimation::newCustomedSkin(std::string_view slotName, const std::string& newName, Vec2 shift,
                                     double rotation) {
    const int index = skeleton.data().findSlotIndex(slotName);
    if (index < 0) throw ProgramError("Can't find slot!!!");
    const Slot& slot = skeleton.slots[index];
    const Vec2 way = Transform::place(0, 0, -rotation, 1, 1).apply(shift);
    // Subtracting the image of the origin removes the bone's position and leaves only a direction
    // in its axes. If the inverse halves and then adds (5, 0), a way of (10, 0) becomes (10, 0) -
    // (5, 0) = (5, 0).
    const auto wayIn = [way](const Bone& bone) {
        const Transform toBone = bone.world.inverse();
        return toBone.apply(way) - toBone.apply(Vec2());
    };
    std::unique_ptr<Attachment> copy;
    if (const auto* region = dynamic_cast<const RegionAttachment*>(slot.attachment)) {
        auto moved = std::make_unique<RegionAttachment>(*region);
        const Vec2 place = Vec2{moved->x, moved->y} + wayIn(*slot.bone);
        moved->x = place.x;
        moved->y = place.y;
        copy = std::move(moved);
    } else if (const auto* mesh = dynamic_cast<const MeshAttachment*>(slot.attachment)) {
        auto moved = std::make_unique<MeshAttachment>(*mesh);
        // A copy of a copy keeps pointing at the first mesh. The one in between may be an earlier
        // copy for this slot, which is destroyed below.
        if (!moved->deformsWith) moved->deformsWith = mesh;
        // Each place counts in the axes of its own bone, so the way is converted for each one
        // separately. A negative index stands for the slot's bone.
        for (HeldPlace& held : moved->places)
            held.place = held.place + wayIn(held.bone < 0 ? *slot.bone : skeleton.bones[held.bone]);
        copy = std::move(moved);
    } else {
        throw ProgramError("the slot shows no picture: " + std::string(slotName));
    }
    copy->name = newName;
    // The slot must take the new copy before the map does: storing it destroys an earlier copy for
    // this slot, which the slot may still point to. The map keeps the copy alive, as the slot gets
    // only a plain pointer.
    skeleton.setAttachment(index, copy.get());
    customedSkin_[index] = std::move(copy);
    display_.refresh(index);
}

// Takes what lies between the roles' folder and the last "/export/": "npc/hero/export/a.json"
// below that folder gives "npc/hero".
std::string SpineAnimation::getRelativeJsonFilename() const {
    const std::string rest = after(jsonFile_, roleFolder("")).value_or("");
    const std::size_t end = rest.rfind("/export/");
    return end == std::string::npos ? "" : rest.substr(0, end);
}

void SpineAnimation::centreContents() {
    centeringDisplayGroup(*this);
}

// --- Time

void SpineAnimation::startUpdate() {
    if (everyTick_.isActive()) return;
    // Forgetting the last tick makes the first one after a start count as 0 ms, so the time spent
    // stopped is not played.
    lastTime_.reset();
    everyTick_ = enterFrame().subscribe([this](const FrameEvent& event) { step(event.time); }, this);
}

void SpineAnimation::stopUpdate() {
    everyTick_.reset();
}

void SpineAnimation::step(double time) {
    const Ref<SpineAnimation> self(this);  // a listener may remove it
    const double elapsed = time - lastTime_.value_or(time);
    // Stored before the pause is checked, so that resuming does not jump over the paused time.
    // Ticks at 1000 and 1016 advance the state by 0.016 s.
    lastTime_ = time;
    if (isPaused_) return;
    state.update(elapsed / 1000);
    state.apply(skeleton);
    if (isRemoved()) return;
    skeleton.updateWorldTransform();
    // A copy is called because the listener may remove the role, and onRemove() clears onUpdate
    // while it would still be running.
    if (const auto listener = onUpdate) listener();
    if (!isRemoved()) show();
}

void SpineAnimation::show() {
    batches_ ? batches_->update(skeleton) : display_.update(skeleton);
}

// Works while paused or stopped as well, and does not call onUpdate. It leaves lastTime_ alone, so
// a running role still counts its next tick in full.
void SpineAnimation::updateNow(double milliseconds) {
    const Ref<SpineAnimation> self(this);
    state.update(milliseconds / 1000);
    state.apply(skeleton);
    updateAttachmentNow();
}

void SpineAnimation::updateAttachmentNow() {
    if (isRemoved()) return;
    skeleton.updateWorldTransform();
    show();
}

// --- Animations

std::shared_ptr<const Animation> SpineAnimation::find(const std::string& name, bool reverse) const {
    std::shared_ptr<const Animation> animation = skeleton.data().findAnimation(name);
    if (!animation) throw ProgramError("Animation not found: " + name);
    return reverse ? reversed(*animation) : animation;
}

// Without options no event listener is set here, so commands in event names are not obeyed.
Ref<TrackEntry> SpineAnimation::play(int track, const std::string& name) {
    return name.empty() ? nullptr : state.setAnimation(track, find(name, false), false);
}

Ref<TrackEntry> SpineAnimation::play(int track, const std::string& name, const PlayOptions& options) {
    if (name.empty()) return nullptr;
    const Ref<TrackEntry> entry = state.setAnimation(track, find(name, options.reverse), options.loop);
    entry->delay = options.delay / 1000;
    configure(*entry, options);
    // Set after configure(), which would overwrite it with the plain listener. The options are
    // captured by value because the entry outlives this call.
    entry->onEvent = [this, options](TrackEntry& from, const Event& event) {
        const Event heard = event;  // obeying may rename it
        obey(from, event, options);
        if (options.onEvent) options.onEvent(from, heard);
    };
    return entry;
}

Ref<TrackEntry> SpineAnimation::latePlay(int track, const std::string& name, const PlayOptions& options) {
    if (name.empty()) return nullptr;
    const Ref<TrackEntry> entry =
        state.addAnimation(track, find(name, options.reverse), options.loop, options.delay / 1000);
    configure(*entry, options);
    return entry;
}

std::string SpineAnimation::getCurrentName(int track) const {
    const Ref<TrackEntry> entry = state.getCurrent(track);
    return entry ? entry->animation->name : "";
}

// Pairs are ordered: excepting (a, b) still sets b to a, and an excepted pair keeps the mix it
// had. An unknown name throws midway, and the pairs set before it stay.
void SpineAnimation::setMix(const std::vector<std::string>& from, const std::vector<std::string>& to,
                            const Exceptions& exceptions, double seconds) {
    for (const std::string& first : from)
        for (const std::string& second : to)
            if (std::ranges::find(exceptions, std::pair(first, second)) == exceptions.end())
                state.setMix(*find(first, false), *find(second, false), seconds);
}

void SpineAnimation::mixAll(const Exceptions& exceptions, double seconds) {
    std::vector<std::string> names;
    for (const auto& animation : skeleton.data().animations) names.push_back(animation->name);
    setMix(names, names, exceptions, seconds);
}

void SpineAnimation::resetFFD() {
    for (Slot& slot : skeleton.slots) slot.deform.clear();
}

void SpineAnimation::resetAnimation(double mixTime) {
    state.setEmptyAnimations(mixTime / 1000);
}

// Nothing is redrawn here; the setup pose appears with the next tick or updateAttachmentNow().
void SpineAnimation::resetToSetup() {
    skeleton.setToSetupPose();
    state.clearTracks();
}

// --- Events that act by themselves

void SpineAnimation::obey(TrackEntry& entry, const Event& event, const PlayOptions& options) {
    if (const auto sounds = after(event.name, "audio_")) {
        const std::vector<std::string> ids = splitText(*sounds, '|');
        const std::string id = ids.empty() ? "" : random().pick(ids);
        // A sound that is not found is passed over silently, so it does not stop the animation.
        if (SoundLoader.getInfo(id) && SoundLoader.findSound(id)) SoundLoader.play(id);
    } else if (const auto choices = after(event.name, "animate_")) {
        playOne(*choices, options);
    } else if (const auto track = after(event.name, "stop_")) {
        stopTrack(*track);
    } else if (const auto tag = after(event.name, "goto_")) {
        jump(entry, event, *tag);
    }
}

// "name,track" or "name,track,loop", several between "|".
void SpineAnimation::playOne(const std::string& choices, const PlayOptions& options) {
    const std::vector<std::string> all = splitText(choices, '|');
    if (all.empty()) return;
    const std::vector<std::string> words = splitText(random().pick(all), ',');
    if (words.empty()) return;
    const int track = words.size() > 1 ? static_cast<int>(numberIn(words[1]).value_or(0)) : 0;
    // Any third word makes it loop, whatever it says. Only onEvent is handed on, so speed and the
    // other listeners fall back to their defaults.
    play(track, words[0], {.loop = words.size() > 2, .onEvent = options.onEvent});
}

// "track" or "track,time=ms".
void SpineAnimation::stopTrack(const std::string& words) {
    const int track = static_cast<int>(numberIn(words).value_or(0));
    // The 6 below is the length of ",time=": in "1,time=300" it is found at 1, the number starts
    // at 7, and the track fades in 0.3 s.
    const std::size_t time = words.find(",time=");
    if (time == std::string::npos)
        state.clearTrack(track);
    else
        state.setEmptyAnimation(track, numberIn(std::string_view(words).substr(time + 6)).value_or(0) / 1000);
}

// "tag" or "tag,count". The event counts down in its own name, for this entry only.
void SpineAnimation::jump(TrackEntry& entry, const Event& event, const std::string& words) {
    const std::size_t comma = words.find(',');
    const std::string tag = words.substr(0, comma);
    const double count =
        comma == std::string::npos ? 1 : numberIn(std::string_view(words).substr(comma + 1)).value_or(1);
    const auto target = std::ranges::find(entry.events, tag, &Event::name);
    if (target == entry.events.end())
        throw ProgramError(entry.animation->name + " goto tag<" + tag + "> can't found!!!");
    const int rest = static_cast<int>(count) - 1;
    // In a reversed animation the tag's time is counted from the end: with a duration of 2 and a
    // tag at 0.5, it seeks 1.5.
    entry.seek(entry.animation->isReversed ? entry.animation->duration - target->time : target->time);
    // A count of 0 or less leaves the name as it is, so the event jumps each time it is reached.
    // Otherwise "goto_tag,2" becomes "goto_tag,1" and then "gotoComplete_tag", which no longer
    // begins with "goto_" and passes. The index comes from the event's address, so it must be the
    // one inside entry.events, not a copy.
    if (count <= 0) return;
    entry.events[&event - entry.events.data()].name =
        rest > 0 ? "goto_" + tag + "," + std::to_string(rest) : "gotoComplete_" + tag;
}

// --- Pictures

Ref<DisplayObject> createPartImage(Group& group, const Skeleton& skeleton, const Slot& slot,
                                   const std::string& folder) {
    if (const auto* mesh = dynamic_cast<const MeshAttachment*>(slot.attachment))
        return createPartMesh(group, skeleton, slot, Picture(folder + mesh->path + ".png"));
    const auto& region = static_cast<const RegionAttachment&>(*slot.attachment);
    // The file follows the region's name, not its path, so a region renamed by newCustomedSkin()
    // gets the picture of its new name.
    const std::string path = folder + region.name + ".png";
    const Ref<Image> image = recordedSize(path)
                                 ? createIn<Image>(group, path)
                                 : createIn<Image>(group, Picture(path), region.width, region.height);
    // getChildByName() finds the part by this name.
    image->name = region.name;
    return image;
}

}  // namespace ruxi
