#pragma once

#include <optional>

#include "devtools/test_base.h"
#include "spare/graphics/snapshot_keeper.h"
#include "spare/movie/movie_rect.h"

namespace ruxi::devtools {

// The sample movie, and a snapshot that loses its picture in a suspend and gets it back.
class MovieTrial : public TestBase {
  public:
    MovieTrial() : TestBase("movie") {}

  protected:
    void init(const std::any& params) override;
    void onRemove() override;

  private:
    void openMovie(bool loop);
    void addSnapshot();
    void suspend();

    Ref<spare::MovieRect> movie_;
    Ref<Text> caption_;
    bool isStopped_ = false;
    std::optional<spare::SnapshotKeeper> keeper_;
    Ref<spare::KeptSnapshot> snapshot_;
};

}  // namespace ruxi::devtools
