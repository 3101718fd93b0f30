#pragma once

#include "app/ui/background_music.h"
#include "devtools/recorder/recorder_params.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_info.h"
#include "lib/ui/ui.h"
#include "lib/ui/views/pager_slide_view.h"

namespace ruxi::recorder {

// The characters of a role, two to a page, with their recorded courses. From here those are recorded,
// replayed, cleaned, and exchanged with the course server.
class SceneSelect : public MyScene {
  protected:
    void onCreate() override;
    void onHide(ScenePhase phase) override;
    void onDestroy() override { scrollView_ = nullptr; }

  private:
    void addPager();
    void addCell(Group& cell, const PagerSlideViewCell& place);
    void addCourse(Group& cell, Group& face, const SavedItem& item);
    void addButtons();
    void leave(ui::Button& button, const SceneDescription& next, double peakScale);
    // Asks, and on yes runs `action` behind the loading overlay, unless the screen was left meanwhile.
    void confirm(const std::string& question, Callback<> action);

    void upload(ui::Button& button);
    void copyCurrentCourse();
    void cleanCurrentCourse();
    const std::string& typeName() const { return items_.front().typeName; }

    std::vector<RecorderParams> items_;
    std::optional<BackgroundMusic> music_;
    Ref<PagerSlideView> scrollView_;
};

}  // namespace ruxi::recorder
