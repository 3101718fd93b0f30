#pragma once

#include "app/ui/scene_webview/drawing_transfers.h"

namespace ruxi::webview {

// The older form of a shared drawing: its "thumb.png", its "data.json", and all else in a
// "custom.zip". No screen of a child uses it.
class OlderTransfers : public DrawingTransfers {
  public:
    OlderTransfers() = default;

    // `extraFiles` are paths in the documents folder.
    void upload(const SavedDrawing& drawing, std::vector<std::string> extraFiles, Callback<> onDone,
                Callback<> onError);
    void requestJson(const std::string& thumbUrl, const services::OnlineItem& item, Callback<> onDone,
                     Callback<> onError);

  private:
    void unpack(const std::string& zipPath, Download download);
};

}  // namespace ruxi::webview
