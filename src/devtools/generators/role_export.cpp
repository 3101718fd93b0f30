/*
 * Exports pictures or measurements of one role, with a subclass of RoleExport for each mode. start
 * picks the subclass and build subscribes it to the frame event. The first tick loads the role,
 * makes the output folder and calls begin; that tick and the following ones call step until it
 * returns true. A ProgramError from any of these ends the run and puts its message among the
 * failures. Results gather in report_, which finished hands over when the run ends.
 */
#include "devtools/generators/role_export.h"

#include <algorithm>
#include <limits>

#include "app/courses/spine_record.h"
#include "engine/display/capture.h"
#include "engine/files/digest.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "engine/time/frames.h"
#include "lib/math/combinatorics.h"
#include "lib/start/debug_overlay.h"
#include "lib/storage/data_manager.h"
#include "lib/system/logger.h"
#include "lib/system/screen.h"
#include "lib/system/split.h"
#include "strokes/drawing/record_data_mesh.h"
#include "strokes/replay/record_player.h"

namespace ruxi::devtools {

namespace {

// Line breaks and tabs are no change.
std::string digestOf(std::string text) {
    // The parameter is an unsigned char because iscntrl is undefined for negative values, which
    // bytes of non-ASCII text may have. Spaces stay, so a change in them still counts.
    std::erase_if(text, [](unsigned char c) { return std::iscntrl(c); });
    return md5(text);
}

// All parts of all characters are replayed at the same time. Each is saved when its last stroke is drawn.
class RecordImages : public RoleExport {
  public:
    RecordImages(const std::string& role, const ExportSettings& settings) : RoleExport(role, settings) {}

  private:
    static constexpr int pointsPerTick = 25;

    // changed_ must be filled before the characters are built, because createPart takes its work
    // from it while they are. With nothing changed no character is built, and the first step ends
    // the run with an empty report.
    void begin() override {
        cache_.emplace(folder_ + "/.files.cache");
        findChanges();
        if (changed_.empty()) return;
        const auto parts = [this](Group& group, const Skeleton& skeleton, const Slot& slot) {
            return createPart(group, skeleton, slot);
        };
        for (const WholeCharacter& character : getAllCharacters(role_->data()))
            showSmall(createIn<SpineAnimation>(*this, skeletonFile(character),
                                               SpineOptions{.parts = parts, .isStill = true}));
    }

    // Only waits: the replays go on by themselves and count replaying_ down as they complete. If
    // nothing was written and nothing failed, the cache is not saved. That is also the outcome
    // when the only changed recordings belong to no part of the characters.
    bool step() override {
        if (replaying_ > 0) return false;
        if (report_.written.empty() && report_.failed.empty()) return true;
        Log.info("Draw completed!");
        if (!cache_->save()) note(cache_->filename, false);
        return true;
    }

    std::string recordFile(const std::string& name) const { return roleFolder_ + "/record_data/" + name; }
    // Cuts at the last dot, so "arm.left.json" becomes "arm.left.png".
    std::string pictureOf(const std::string& record) const {
        return folder_ + "/" + record.substr(0, record.rfind('.')) + ".png";
    }

    void findChanges() {
        const std::vector<std::string> files =
            listFolder(recordFile(""), Folder::resource, ".json").value_or(std::vector<std::string>());
        for (const std::string& file : files) {
            const std::string digest = digestOf(readFile(recordFile(file), Folder::resource).value_or(""));
            // A missing picture forces a replay even if the digest is the same, so deleting a
            // picture is enough to have it made again.
            if (cache_->hasChanged(file, digest) || !fileExists(pictureOf(file)))
                changed_[file] = digest;
            else
                cache_->keep(file, digest);
        }
        logOnScreen("changed: " + std::to_string(changed_.size()) + " of " + std::to_string(files.size()));
    }

    Ref<DisplayObject> createPart(Group& group, const Skeleton& skeleton, const Slot& slot) {
        // Parts that are no region, or whose bone is not drawn from records, get their ordinary
        // image. They only complete the view and are not exported.
        if (slot.attachment->type != AttachmentType::region ||
            !role_->getBoneConfig("").checkRecordDraw(slot.bone->data->name))
            return createPartImage(group, skeleton, slot, roleFolder_ + "/images/");
        // Stays empty if the recording is unchanged or an earlier part has already taken it, so of
        // the recorded parts only those being replayed are seen.
        const Ref<Group> part = createIn<Group>(group);
        // Taken off the list: a part that two characters share is replayed once.
        if (const auto change = changed_.extract(slot.attachment->name + ".json"))
            replay(*part, change.key(), change.mapped());
        return part;
    }

    void replay(Group& part, const std::string& file, const std::string& digest) {
        const std::optional<Json> json = Data.loadJson(recordFile(file), Folder::resource);
        // Returns before replaying_ is raised, so an unreadable recording is noted as failed and
        // does not hold up the end of the run.
        if (!json) return note(pictureOf(file), false);
        const PartRecording recording = readPartRecording(*json);
        const Vec2 size = partPictureSize(recording);
        const Ref<RecordPlayer> player = createIn<RecordPlayer>(
            part,
            ReplayOptions{.width = size.x, .height = size.y, .drawSpeed = pointsPerTick, .manualStep = true},
            partRecords(recording));
        player->translate(-recording.offset.x, -recording.offset.y);
        // With manualStep the player waits after each step, so this asks for the next one. Without
        // it replaying_ would stay above 0 and the run would not end. The handler holds a plain
        // pointer, since a Ref would make the player hold itself.
        player->onStepComplete.add([player = player.get()] { player->playNextStep(); });
        // file and digest are copied, because the map entry they refer to is gone when the replay
        // completes. The digest is kept only after a successful save, so that a failed picture is
        // tried again by the next run.
        player->onAllComplete.add([this, file, digest, player = player.get()] {
            --replaying_;
            const bool isSaved = saveCanvas(*player->canvas().texture(), pictureOf(file));
            note(pictureOf(file), isSaved);
            if (isSaved) cache_->keep(file, digest);
        });
        // Raised before play(), so that the count is right even if the replay completes within
        // that call.
        ++replaying_;
        player->play();
    }

    std::optional<Cache> cache_;
    std::map<std::string, std::string> changed_;  // digests by file name, until their replay begins
    // Replays that have begun and are not yet complete.
    int replaying_ = 0;
};

// One character a tick.
class Thumbnails : public RoleExport {
  public:
    Thumbnails(const std::string& role, const ExportSettings& settings) : RoleExport(role, settings) {}

  private:
    static constexpr double thumbnailScale = 0.25;

    // Returns false after the last character too, so the end comes one tick later: two characters
    // take three ticks.
    bool step() override {
        const std::vector<WholeCharacter> characters = getAllCharacters(role_->data());
        if (next_ == characters.size()) return true;
        const WholeCharacter& character = characters[next_++];
        const Ref<SpineRecord> view = createIn<SpineRecord>(*this, skeletonFile(character));
        for (const RolePart& part : view->parts()) requireRecordImage(part);
        const std::string file = folder_ + "/skeleton" + character.suffix + ".png";
        note(file, saveObject(*view, file, Folder::documents, thumbnailScale));
        // Comes after the save, so that the picture is taken before the view gets its small scale
        // and its place in the grid.
        showSmall(view);
        return false;
    }

    // Without it the thumbnail would have a gap, or the pattern of a missing picture.
    void requireRecordImage(const RolePart& part) const {
        // A part that is drawn in another way needs no record image and passes.
        const Ref<RecordDataMesh> drawn = part.view.as<RecordDataMesh>();
        if (!drawn) return;
        const std::string file = roleFolder_ + "/record_images/" + part.object->name + ".png";
        // This ends the whole run, not just this character: the characters after it get no
        // thumbnail.
        if (drawn->count() == 0 || !fileExists(file, Folder::resource))
            throw ProgramError("no record image of " + part.object->name);
    }

    std::size_t next_ = 0;
};

// Only the latest mixture stays on the screen: there may be thousands.
class Sizes : public RoleExport {
  public:
    Sizes(const std::string& role, const ExportSettings& settings) : RoleExport(role, settings) {}

  private:
    static constexpr double endless = std::numeric_limits<double>::infinity();

    void begin() override {
        // neverMixed ends with a comma so that further keys can follow directly: "hat" gives
        // "eye,nose,mouth,hat".
        const std::vector<std::string> pinned =
            splitText(std::string(neverMixed) + settings_.excludeKeys, ',');
        std::vector<std::vector<std::string>> lists = role_->data().bones;
        for (std::vector<std::string>& variants : lists) {
            // Reads variants[0], so it may run only after the check for an empty list below. A key
            // matches anywhere in the name: "eye" also finds "eyebrow".
            const auto isInName = [&](const std::string& key) { return variants[0].find(key) != key.npos; };
            // Reduced to its first variant, a list no longer multiplies the mixtures. Lists of 3,
            // 2 and 4 variants give 24 mixtures, but only 8 when the first is pinned.
            if (!variants.empty() && std::ranges::any_of(pinned, isInName)) variants.resize(1);
        }
        mixtures_ = cartesianProduct(lists);
        // With nothing to measure, smallest_ would stay infinite and go into the file like that.
        if (mixtures_.empty()) throw ProgramError("the role has no mixtures");
        logOnScreen("MODE 3: " + std::to_string(mixtures_.size()));
    }

    bool step() override {
        // The second condition covers an odd rest: five mixtures are measured as 2, 2 and 1, and
        // the third tick also writes the file.
        for (int i = 0; i < mixturesPerTick && next_ < mixtures_.size(); ++i) measure(mixtures_[next_++]);
        if (next_ < mixtures_.size()) return false;
        // Width and height are compared separately, so a pair need not belong to one mixture: 100
        // by 300 and 200 by 150 give 200, 300, 100, 150.
        const Json sizes = {largest_.x, largest_.y, smallest_.x, smallest_.y};
        Log.debug(encodeJson(sizes) + " of " + std::to_string(mixtures_.size()));
        note(folder_ + "/wh.json", Data.save(folder_ + "/wh.json", sizes));
        return true;
    }

    void measure(const CombinationKey& mixture) {
        const Ref<SpineRecord> view = createCombinedRole(*role_, mixture);
        const Vec2 size{view->contentWidth(), view->contentHeight()};
        largest_ = {std::max(largest_.x, size.x), std::max(largest_.y, size.y)};
        smallest_ = {std::min(smallest_.x, size.x), std::min(smallest_.y, size.y)};
        removeChildren();
        insert(view);
        view->translate(screen().CX, screen().CY);
    }

    std::vector<CombinationKey> mixtures_;
    std::size_t next_ = 0;
    // smallest_ starts at infinity so that the first mixture replaces it.
    Vec2 largest_, smallest_{endless, endless};
};

}  // namespace

Ref<RoleExport> RoleExport::start(Group& parent, const std::string& role, const ExportSettings& settings) {
    if (settings.mode == ExportMode::recordImages) return createIn<RecordImages>(parent, role, settings);
    if (settings.mode == ExportMode::thumbnails) return createIn<Thumbnails>(parent, role, settings);
    return createIn<Sizes>(parent, role, settings);
}

// The thumbnails of a role "cat" go to "2/cat" below the export folder.
RoleExport::RoleExport(std::string role, ExportSettings settings)
    : roleFolder_(roleFolder(role)),
      folder_(exportFolder + std::to_string(static_cast<int>(settings.mode)) + "/" + role),
      settings_(std::move(settings)) {}

void RoleExport::build() {
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) {
        if (!work()) return;
        // Keeps this object alive through the emit, as a listener may remove it. The flag is set
        // and the tick ended before that, so listeners already see a finished run.
        const Ref<RoleExport> self = this;
        isFinished_ = true;
        everyTick_.reset();
        finished.emit(report_);
    });
}

bool RoleExport::work() {
    try {
        // An empty role_ marks the first tick. It is filled before begin(), which reads it, and
        // the folder is made before anything is written there.
        if (!role_) {
            role_.emplace(roleFolder_);
            if (!makeFolder(folder_)) throw ProgramError("cannot make the folder " + folder_);
            begin();
        }
        return step();
    } catch (const ProgramError& error) {
        // Takes down what is still at work on the screen. Files noted before the error stay in the
        // report, and errors of other types are not caught here.
        removeChildren();
        report_.failed.push_back(error.what());
        return true;
    }
}

std::string RoleExport::skeletonFile(const WholeCharacter& character) const {
    return roleFolder_ + "/export/skeleton" + character.suffix + ".json";
}

void RoleExport::showSmall(const Ref<Group>& character) {
    constexpr int columns = 3;
    constexpr double scale = 0.3;
    constexpr Vec2 spacing{460, 400};
    character->scale(scale, scale);
    // The fifth character, with shown_ at 4, is in column 1 of row 1: x is CX, y is CY - 80.
    character->translate(screen().CX + (shown_ % columns - 1) * spacing.x,
                         screen().CY + (shown_ / columns - 1.2) * spacing.y);
    ++shown_;
}

void RoleExport::note(const std::string& file, bool isWritten) {
    (isWritten ? report_.written : report_.failed).push_back(file);
}

}  // namespace ruxi::devtools
