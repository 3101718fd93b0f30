#pragma once

#include "strokes/replay/replay_popup.h"

namespace ruxi {

// Replays a saved drawing as the child drew it. At its end onBigStepComplete
// comes first, then onAllComplete.
class MultitouchRecordPreview : public ReplayPopup {
  public:
    // By the path of its "data.json".
    MultitouchRecordPreview(ReplayPopupOptions options, std::string path, Folder folder = Folder::documents)
        : ReplayPopup(options), numCanvas_(options.numCanvas), path_(std::move(path)), folder_(folder) {
        onAllComplete.add([this] { onBigStepComplete.emit(); });
    }

  protected:
    std::vector<Ref<StrokePlayer>> createPlayers(Group& group) override;

  private:
    int numCanvas_;
    std::string path_;
    Folder folder_;
};

}  // namespace ruxi
