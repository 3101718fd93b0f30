#pragma once

#include <functional>

#include "engine/files/folders.h"
#include "levels/exports/godot_node.h"
#include "levels/level_piece.h"

namespace ruxi::levels {

struct GodotLoaderOptions {
    Folder baseDir = Folder::resource;
    // Makes the sprites in the loader's place. Where it returns nothing, the loader makes its own.
    std::function<Ref<DisplayObject>(const SpriteRecord&)> onCreateSprite;
};

// Builds the display tree of a scene export. It lists sprites, tracks, and two
// kinds of group, told by their onLoad order: "level_insert" stays empty for a
// loader of its own, and "sprite_insert" is moved as one object.
class GodotLoader : public LevelPiece {
  public:
    // A missing or broken file is a ProgramError, and nothing is built.
    explicit GodotLoader(const std::string& path, GodotLoaderOptions options = {});
    explicit GodotLoader(const GroupRecord& root, GodotLoaderOptions options = {});

    // Gears last, since they couple other joints.
    void createJoints() override;
    void removeSelf() override;

  private:
    Ref<GodotNode> createNode(Group& parent, const GroupRecord& record);
    void createChild(Group& parent, const Record& record);
    void createPathFollow(Group& parent, const PathRecord& record);
    Ref<DisplayObject> createListedSprite(Group& parent, const SpriteRecord& record);

    GodotLoaderOptions options_;
    std::vector<JointRecord> jointRecords_;
};

}  // namespace ruxi::levels
