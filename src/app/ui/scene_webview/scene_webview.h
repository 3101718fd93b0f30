#pragma once

#include <array>
#include <optional>
#include <set>

#include "app/ui/background_music.h"
#include "app/ui/scene_gallery/thumbnails.h"
#include "app/ui/scene_webview/network_manager.h"
#include "app/ui/scene_webview/zoom_card.h"
#include "lib/scenes/my_scene.h"
#include "lib/ui/ui.h"

namespace ruxi::webview {

// The online gallery: what other children have drawn, to watch and to take home, and the
// child's own drawings, to send in. Four tabs lie over one paged grid.
class SceneWebview : public MyScene {
  protected:
    void onCreate() override;
    void onHide(ScenePhase phase) override;
    void onDestroy() override;

  private:
    enum Tab { newest, downloaded, best, mine };

    void addTabs();
    void selectTab(Tab tab);
    void clearGrid();
    void showGrid(int count, std::function<void(Group&, int index)> render);
    void back();

    void showListing(const services::Listing& listing);
    void addSharedCell(Group& place, const services::OnlineItem& item);
    void showThumbnail(Cell& cell, const services::OnlineItem& item, const Ref<Texture>& picture);
    void replay(Group& button, const services::OnlineItem& item);
    void download(Cell& cell, const services::OnlineItem& item);

    void showSaved(Tab tab);
    void addSavedCell(Group& place, const SavedDrawing& drawing, Tab tab);
    void upload(Cell& cell, const SavedDrawing& drawing);

    void openCard(Cell& cell, ZoomCardOptions options);

    std::optional<BackgroundMusic> music_;
    std::optional<NetworkManager> networkMgr_;
    gallery::Thumbnails thumbnails_;
    std::array<Ref<ui::SwitchButton>, 4> tabs_;
    Ref<Group> grid_;
    Ref<DisplayObject> card_, refPreview_;
    std::string thumbUrl_;
    // Of the list shown: ids that are downloaded, or folders that are uploaded.
    std::set<std::string> ticked_;
    bool isFetchingReplay_ = false;
};

}  // namespace ruxi::webview
