/*
 * Builds the sprites of an export: still pictures, regions, hidden marks and two kinds of
 * animation. GodotSpriteBase applies what they share to the display object, and each class adds
 * its own way of showing a picture. Sheet animations leave the timing to the engine, while frame
 * lists count ticks themselves and swap the fill. createSprite picks the class from the record.
 */
#include "levels/exports/godot_sprite.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "engine/time/frames.h"

namespace ruxi::levels {

namespace {

// Exports and level documents number one kind of object differently.
constexpr int exportedTag = 4, sameTagInLevels = 6;

Ref<Sheet> sheetOf(const SpriteRecord& record, std::vector<Frame> frames) {
    return new Sheet(loadTexture(record.path), std::move(frames), record.atlas.width, record.atlas.height);
}

// The record must have an animation. The result points into it, so it is good only as long as the
// record lives.
const Sequence* findSequence(const SpriteRecord& record, std::string_view name) {
    const std::vector<Sequence>& all = record.animation->sequences;
    const auto found = std::ranges::find(all, name, &Sequence::name);
    return found == all.end() ? nullptr : &*found;
}

// Of 4 frames, index 9 gives 3 and -2 gives 0.
int clampedFrame(const Sequence& sequence, int index) {
    return std::clamp<int>(index, 0, sequence.frames.size() - 1);
}

// Frames of one picture, played by the engine.
class GodotSheetSprite : public Sprite, public GodotSpriteBase, public GodotAnimatedSprite {
  public:
    explicit GodotSheetSprite(const SpriteRecord& record)
        : Sprite(sheetOf(record, record.animation->sheetFrames), record.animation->sequences),
          GodotSpriteBase(*this, record) {}

    void play() override { Sprite::play(); }
    void pause() override { Sprite::pause(); }
    bool isPlaying() const override { return Sprite::isPlaying(); }
    void setSequence(std::string_view name) override {
        if (findSequence(godotData, name)) Sprite::setSequence(name);
    }
    void setFrame(int index) override { Sprite::setFrame(clampedFrame(sequence(), index)); }

  private:
    void build() override {
        const AnimationRecord& animation = *godotData.animation;
        setSequence(animation.current);
        timeScale = animation.speedScale;
        // The recorded frame counts only for a sprite that stands still.
        animation.isPlaying ? play() : setFrame(animation.frame);
    }
};

// Pictures of their own, each shown for at least its share of the sequence's time.
class GodotFrameListSprite : public GodotSprite, public GodotAnimatedSprite {
  public:
    using GodotSprite::GodotSprite;

    void play() override {
        // A second subscription would make the frames run twice as fast.
        if (isRemoved() || isPlaying()) return;
        everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { advance(); },
                                            static_cast<DisplayObject*>(this));
    }
    void pause() override { everyTick_.reset(); }
    bool isPlaying() const override { return everyTick_.isActive(); }
    void setSequence(std::string_view name) override {
        if (const Sequence* found = findSequence(godotData, name)) sequence_ = found;
    }
    void setFrame(int index) override {
        frame_ = clampedFrame(*sequence_, index);
        // A sequence lists positions in the pictures: with frames {2, 0}, index 0 shows picture 2.
        // Pictures may differ in size, so the size is set along with the fill.
        const int number = sequence_->frames[frame_];
        fill.picture = pictures_[number];
        setSize(godotData.animation->pictures[number].width, godotData.animation->pictures[number].height);
    }

  private:
    void build() override {
        const AnimationRecord& animation = *godotData.animation;
        for (const FramePicture& picture : animation.pictures) pictures_.emplace_back(picture.path);
        // This goes before setFrame, which reads the sequence.
        setSequence(animation.current);
        setFrame(animation.frame);
        if (animation.isPlaying) play();
    }

    void advance() {
        constexpr double rounding = 1e-6;
        elapsed_ += tickTime;
        // A sequence of 1 second with 4 frames holds each for 0.25. The rounding is for sums of
        // ticks that fall just short: ten times 0.1 adds up to slightly less than 1, and would
        // cost one more tick.
        if (elapsed_ + rounding < sequence_->time / sequence_->frames.size()) return;
        elapsed_ = 0;
        setFrame(frame_);
        if (++frame_ < std::ssize(sequence_->frames)) return;
        frame_ = 0;
        // A count of 0 plays on without end; 2 pauses at the end of the second round. The last
        // picture then stays, while frame_ is back at 0 for the next play.
        if (sequence_->loopCount == 0 || ++loops_ < sequence_->loopCount) return;
        loops_ = 0;
        pause();
    }

    std::vector<Picture> pictures_;  // held, so that each is loaded once
    const Sequence* sequence_ = nullptr;
    int frame_ = 0;  // shown when the next is due
    int loops_ = 0;
    double elapsed_ = 0;
    Subscription everyTick_;
};

}  // namespace

// The Rect must be built already, so the sprite classes list it as their first base. The record
// has been moved from here on, and godotData is read instead.
GodotSpriteBase::GodotSpriteBase(Rect& self, SpriteRecord record)
    : godotData(std::move(record)), self_(self) {
    introduce(self, godotData.name, godotData.customInfo);
    lhTag = godotData.tag == exportedTag ? sameTagInLevels : godotData.tag;
    physicProperties = godotData.physicProperties;
    self.anchorX = godotData.anchorX;
    self.anchorY = godotData.anchorY;
    self.isVisible = !godotData.isLevelTag;
    self.tint = godotData.colour;
    applyPlacement(self, godotData.placement);
    // applyPlacement assigns the scales outright, so mirroring has to follow it.
    self.scale(godotData.flipH ? -1 : 1, godotData.flipV ? -1 : 1);
}

void GodotSpriteBase::createPhysicObjectForSprite(const PhysicProperties& properties) {
    createPhysicObject(self_, properties);
}

GodotSprite::GodotSprite(const SpriteRecord& record)
    : Rect(0, 0, record.width, record.height), GodotSpriteBase(*this, record) {
    // A mark shows nothing, and an animated sprite gets its fill when it is built.
    if (record.isLevelTag || record.animation) return;
    if (const std::optional<Vec2> corner = record.region)
        fill = sheetOf(record, {{corner->x, corner->y, record.width, record.height}})->picture(0);
    else
        fill = Picture(record.path);
}

Ref<Rect> createSprite(Group& parent, const SpriteRecord& record) {
    if (!record.animation) return createIn<GodotSprite>(parent, record);
    if (record.animation->isSheet) return createIn<GodotSheetSprite>(parent, record);
    return createIn<GodotFrameListSprite>(parent, record);
}

}  // namespace ruxi::levels
