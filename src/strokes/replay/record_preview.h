#pragma once

#include "strokes/replay/replay_popup.h"

namespace ruxi {

// Replays recorded steps: first the outline, then the colours.
class RecordPreview : public ReplayPopup {
  public:
    RecordPreview(ReplayPopupOptions options, std::string path, Folder folder = Folder::documents,
                  bool outlineOnly = false)
        : ReplayPopup(options), path_(std::move(path)), folder_(folder), outlineOnly_(outlineOnly) {}

  protected:
    std::vector<Ref<StrokePlayer>> createPlayers(Group& group) override;

  private:
    std::string path_;
    Folder folder_;
    bool outlineOnly_;
};

}  // namespace ruxi
