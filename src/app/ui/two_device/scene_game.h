#pragma once

#include <memory>
#include <optional>

#include "app/connect/mode.h"
#include "app/tools/drawing_sound.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::two_device {

class GamePage;
class ResultPopup;
struct GameResult;

// The screen of a game for two, opened with RemoteDrawParams. When the game ends it shows the
// card and saves the drawings, and is not left before they are written.
class SceneGame : public MyScene {
  public:
    explicit SceneGame(connect::Mode mode);
    ~SceneGame() override;

    bool holdsUnsavedWork() const override;
    void onConnect(const std::function<void(bool)>& done, const std::string& deviceId) override;

  protected:
    void onCreate() override;
    void onShow(ScenePhase phase) override;
    void onHide(ScenePhase phase) override;

  private:
    enum class Saving { notBegun, underWay, whole, partly };

    void go();
    void save(const GameResult& result);
    void whenSaved(const std::function<void()>& done);
    void celebrate(bool evenUnsaved);
    void restart();
    void back();

    const connect::Mode mode_;
    DrawingSound sound_;
    std::unique_ptr<GamePage> page_;  // while the screen is shown
    Ref<ResultPopup> popup_;
    std::shared_ptr<Saving> saving_;  // shared with the writer, which may outlive the visit
    bool isLeaving_ = false;
};

}  // namespace ruxi::two_device
