#pragma once

#include <optional>

#include "devtools/trials/button_trial.h"
#include "spare/graphics/snapshot_keeper.h"
#include "spare/movie/movie_rect.h"

namespace ruxi::devtools {

// The sample movie, and a snapshot that loses its picture in a suspend and gets it back.
class MovieTrial : public ButtonTrial {
  protected:
    void fill() override;
    void onHide(ScenePhase phase) override;

  private:
    void openMovie(bool loop);
    void addSnapshot();
    void suspend();

    Ref<spare::MovieRect> movie_;
    bool isStopped_ = false;
    std::optional<spare::SnapshotKeeper> keeper_;
    Ref<spare::KeptSnapshot> snapshot_;
};

}  // namespace ruxi::devtools
