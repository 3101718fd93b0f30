#pragma once

#include <optional>

#include "app/ui/background_music.h"
#include "lib/assets/course_info.h"
#include "lib/scenes/my_scene.h"
#include "lib/ui/views/pager_slide_view.h"

namespace ruxi::items {

// The catalogue: one family of characters on each page, and the two ways to draw without
// a course, on an empty sheet or on a template. It opens on the page it was left from.
class SceneItems : public MyScene {
  protected:
    void onCreate() override;
    void onHide(ScenePhase phase) override;
    void onDestroy() override { scrollView_ = nullptr; }

  private:
    void addCards();
    void addCard(Group& cell, const CourseInfo& course);
    void addTestControls(Group& cell, const CourseInfo& course);
    void addButtons();

    void openCoursePopup(const std::string& roleName, const Bounds& card);
    void openTemplates();
    int pageNo() const { return scrollView_->getCurrentPageNo(); }
    void storePage() const;

    std::optional<BackgroundMusic> music_;
    Ref<PagerSlideView> scrollView_;
};

}  // namespace ruxi::items
