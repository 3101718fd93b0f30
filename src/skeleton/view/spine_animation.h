#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/display/group.h"
#include "skeleton/animation/animation_state.h"
#include "skeleton/pose/skeleton.h"
#include "skeleton/view/batched_display.h"
#include "skeleton/view/skeleton_display.h"

namespace ruxi {

struct SpineOptions {
    double spineScale = 1;  // multiplies all lengths of the skeleton, not its pictures
    SkeletonMode skeletonMode = SkeletonMode::normal;
    std::string skin;
    PartFactory parts;     // the role's pictures unless another is given
    bool isStill = false;  // poses only when it is asked to
    Ref<Group> group;      // holds the parts, in place of a new group; it is put into the role
};

struct PlayOptions {
    bool loop = false;
    bool reverse = false;  // from the end to the start, without mixing
    double delay = 0;      // ms before it begins
    double timeScale = 1;
    double alpha = 1;  // how strongly it changes the pose
    TrackListeners::Listener onStart, onInterrupt, onEnd, onDispose;
    TrackListeners::Listener onComplete;  // after each round
    std::function<void(TrackEntry&, const Event&)> onEvent;
};

// A role on the display: a character with bones that can play animations.
//
// Made from the name of a role, or from the path of a skeleton file, whose role
// folder is the one above the file's own. Pictures come from the role folder's
// "images/".
//
// Events of an animation that was played with options act by themselves:
// "audio_a|b" plays one of the sounds, "animate_wave,1|nod,1,loop" one of the
// animations on a track, "stop_1,time=300" clears a track or lets it fade,
// "goto_tag,2" jumps back to the event "tag" twice and then passes.
class SpineAnimation : public Group {
  public:
    explicit SpineAnimation(const std::string& nameOrJsonPath, SpineOptions options = {});

    // The pose, its animations, and what shows it.
    Skeleton skeleton;
    AnimationState state;
    std::function<void()> onUpdate;  // between posing and showing, in each tick

    // Times in ms. An unknown animation throws; an empty name does nothing.
    Ref<TrackEntry> play(int track, const std::string& name);
    Ref<TrackEntry> play(int track, const std::string& name, const PlayOptions& options);
    // After what is queued on the track.
    Ref<TrackEntry> latePlay(int track, const std::string& name, const PlayOptions& options = {});
    bool isPlaying() const { return !state.tracks().empty(); }
    std::string getCurrentName(int track) const;  // empty when nothing plays there

    // How long animations fade into one another, in seconds. Without lists: all of them.
    using Exceptions = std::vector<std::pair<std::string, std::string>>;  // from, to
    void setMix(const std::vector<std::string>& from, const std::vector<std::string>& to,
                const Exceptions& exceptions = {}, double seconds = 0.2);
    void mixAll(const Exceptions& exceptions = {}, double seconds = 0.2);

    void resetAnimation(double mixTime);  // every track fades to the setup pose
    void resetToSetup();                  // at once, and nothing plays
    void resetFFD();                      // meshes lose their deformation

    // While paused, time passes without effect.
    void pause() { isPaused_ = true; }
    void resume() { isPaused_ = false; }
    // Stopped, it costs nothing and changes only through the two below.
    void startUpdate();
    void stopUpdate();
    void updateNow(double milliseconds);  // plays on by that much and shows it
    void updateAttachmentNow();           // shows the pose as it is

    // Moves what is shown so that its middle lies on the origin. Until then the origin is
    // the skeleton's own, which may lie far from a few parts shown alone.
    void centreContents();

    const Ref<Group>& getSpineGroup() const { return display_.group(); }
    // What shows a slot, or nothing; always nothing in the batched mode.
    Ref<DisplayObject> object(const Slot& slot) const;
    // Parts are named after their attachments.
    Ref<DisplayObject> getChildByName(std::string_view name) const { return getSpineGroup()->child(name); }
    // The next update makes the slot's object anew.
    void refreshAttachment(std::string_view slotName);
    // Gives a slot a copy of its region or mesh under a new name, moved by `shift`. That counts in the frame
    // of the parts, turned back by `rotation`. Other roles of the same file keep theirs.
    // Throws when the slot shows neither.
    void newCustomedSkin(std::string_view slotName, const std::string& newName, Vec2 shift,
                         double rotation = 0);

    const std::string& getJsonFile() const { return jsonFile_; }
    const std::string& basePath() const { return basePath_; }  // the role folder, with its "/"
    std::string getSkinRootPath() const { return basePath_ + "images/"; }
    std::string getJsonRootPath() const { return basePath_ + "export/"; }
    // The role's name; empty for a file outside the roles' folders.
    std::string getRelativeJsonFilename() const;

  protected:
    void build() override;
    void onRemove() override;

  private:
    void step(double time);
    void show();
    std::shared_ptr<const Animation> find(const std::string& name, bool reverse) const;
    void obey(TrackEntry& entry, const Event& event, const PlayOptions& options);
    void playOne(const std::string& choices, const PlayOptions& options);
    void stopTrack(const std::string& words);
    static void jump(TrackEntry& entry, const Event& event, const std::string& words);

    std::string jsonFile_, basePath_;
    SkeletonDisplay display_;
    std::unique_ptr<BatchedDisplay> batches_;  // in the batched mode it fills that one's group instead
    std::map<int, std::unique_ptr<Attachment>> customedSkin_;  // by slot
    bool isStill_;
    bool isPaused_ = false;
    std::optional<double> lastTime_;  // of the last tick that it saw
    Subscription everyTick_;
};

// The picture of a region or mesh from a folder, at its recorded size or else as
// large as the attachment.
Ref<DisplayObject> createPartImage(Group& group, const Skeleton& skeleton, const Slot& slot,
                                   const std::string& folder);

}  // namespace ruxi
