#pragma once

#include "devtools/generators/export.h"
#include "engine/display/group.h"
#include "skeleton/variants/combination.h"

namespace ruxi::devtools {

// The number names the folder below the export folder.
enum class ExportMode {
    recordImages = 1,  // a picture of each part recording that has changed
    thumbnails = 2,    // each whole character at a quarter of its size
    sizes = 3,         // "wh.json": the largest and smallest width and height of all mixtures
};

inline constexpr int mixturesPerTick = 2;  // for sizes

// Keys, separated by commas. For sizes, parts whose name holds one of them are not mixed.
inline constexpr std::string_view neverMixed = "eye,nose,mouth,";

struct ExportSettings {
    ExportMode mode = ExportMode::recordImages;
    std::string excludeKeys;  // further ones
};

// One run of one mode over a role. It does a little in each tick and shows what it works on. Removing it ends
// the run.
class RoleExport : public Group {
  public:
    // The role is one of the resource folder: check a name from outside first.
    static Ref<RoleExport> start(Group& parent, const std::string& role, const ExportSettings& settings);

    Signal<const ExportReport&> finished;  // once, also after a failure or with nothing to do
    bool isFinished() const { return isFinished_; }

  protected:
    RoleExport(std::string role, ExportSettings settings);

    virtual void begin() {}
    // Returns whether the work is done.
    virtual bool step() = 0;

    std::string skeletonFile(const WholeCharacter& character) const;
    // Shrinks a character into the next free place of a grid.
    void showSmall(const Ref<Group>& character);
    void note(const std::string& file, bool isWritten);

    const std::string roleFolder_, folder_;  // whence and whither, both without "/"
    const ExportSettings settings_;
    std::optional<Combination> role_;  // from begin() on
    ExportReport report_;

  private:
    void build() override;
    void onRemove() override { everyTick_.reset(); }
    bool work();

    int shown_ = 0;
    bool isFinished_ = false;
    Subscription everyTick_;
};

}  // namespace ruxi::devtools
