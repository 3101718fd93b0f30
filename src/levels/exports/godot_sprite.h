#pragma once

#include "levels/exports/godot_node.h"

namespace ruxi::levels {

// What all sprites of a scene export share, whichever display object shows them.
class GodotSpriteBase : public GodotObject {
  public:
    const SpriteRecord godotData;

    void createPhysicObjectForSprite(const PhysicProperties& properties) override;

  protected:
    // Sets `self` up as the record says.
    GodotSpriteBase(Rect& self, SpriteRecord record);

  private:
    Rect& self_;
};

// A picture, a region of one, or a hidden mark.
class GodotSprite : public Rect, public GodotSpriteBase {
  public:
    explicit GodotSprite(const SpriteRecord& record);
    const char* kind() const override { return "image"; }
};

// How either kind of animated sprite is played. Frames count from 0 within their
// sequence and are held at its ends; an unknown sequence changes nothing.
class GodotAnimatedSprite {
  public:
    virtual void play() = 0;
    virtual void pause() = 0;
    virtual bool isPlaying() const = 0;
    virtual void setSequence(std::string_view name) = 0;
    virtual void setFrame(int index) = 0;

  protected:
    ~GodotAnimatedSprite() = default;
};

// The display object that suits the record, on top of a group.
Ref<Rect> createSprite(Group& parent, const SpriteRecord& record);

}  // namespace ruxi::levels
