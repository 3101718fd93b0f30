#pragma once

#include <optional>

#include "app/drawings/saved_drawings.h"
#include "app/ui/background_music.h"
#include "app/ui/scene_gallery/thumbnails.h"
#include "lib/media/gallery_sound_manager.h"
#include "lib/scenes/my_scene.h"
#include "lib/ui/ui.h"
#include "lib/ui/views/pager_slide_view.h"

namespace ruxi::gallery {

// The child's drawings in frames, the newest first. A frame opens its drawing to go on
// with it, the button at its corner plays it again. Two switches turn these buttons into
// bins and into cameras.
class SceneGallery : public MyScene {
  protected:
    void onCreate() override;
    void onHide(ScenePhase phase) override;
    void onDestroy() override;

  private:
    enum class Mode { normal, deleting, photographing };

    void addGrid();
    void addBackButton();
    void addModeSwitches();
    Ref<ui::SwitchButton> addModeSwitch(const std::string& image, Mode mode);
    void setMode(Mode mode);
    void welcome();

    void renderCell(Group& cell, const PagerSlideViewCell& place);
    // What the present mode does with a drawing. Nothing when there is no such thing to do.
    Ref<ui::Button> addModeButton(Group& cell, int index);
    Ref<ui::Button> addCornerButton(Group& cell, const std::string& image, Callback<> onRelease);
    void onPage();
    void addPageTurners();
    void turnPage(int step);

    void open(const SavedDrawing& drawing);
    void replay(const SavedDrawing& drawing);
    void photograph(const SavedDrawing& drawing);
    void throwAway(int index);
    void closeGap();
    void rememberPage() const;

    GallerySoundManager sound_;
    std::optional<BackgroundMusic> music_;
    std::optional<SavedDrawings> drawings_;
    Thumbnails thumbnails_;
    Mode mode_ = Mode::normal;
    Ref<PagerSlideView> scrollView_;
    Ref<Text> pageNumber_;
    Ref<ui::SwitchButton> showCapture_, showDelete_;
    Ref<Group> refPreview_;  // the last replay; it lies over the screen
};

}  // namespace ruxi::gallery
