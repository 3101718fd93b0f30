#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/display/group.h"
#include "lib/system/callback.h"
#include "lib/system/transition_manager.h"
#include "lib/ui/component/endless_moving.h"

namespace ruxi::mini_game {

struct ReelOptions {
    std::vector<std::string> variants;
    std::function<void(Group& cell, const std::string& variant)> cellRender;  // about the cell's centre
    Vec2 cellSize;
};

// An endless strip of variants behind a window that is three cells high and has its middle on
// the origin of the reel's parent. While it stands it listens to no frames.
class Reel : public Group {
  public:
    static constexpr int visibleCells = 3;

    using Options = ReelOptions;
    Reel(Options options, TransitionManager& transMgr) : options_(std::move(options)), transMgr_(transMgr) {}

    void spin(double spinUpTime);
    // Snaps to the cell that is nearest to the middle.
    void stop(Callback<> onSettled);
    // The variant in the middle of the window.
    const std::string& current() const { return middleCell().name; }

  protected:
    void build() override;
    void onRemove() override { scroller_ = nullptr; }

  private:
    void addStrip(double top, int cellCount);
    const DisplayObject& middleCell() const;
    double offsetOf(const DisplayObject& cell) const;

    Options options_;
    TransitionManager& transMgr_;
    Ref<component::EndlessMoving> scroller_;
};

}  // namespace ruxi::mini_game
