#pragma once

#include "app/ui/scene_webview/drawing_transfers.h"

namespace ruxi::webview {

// All that the online gallery asks of the server.
class NetworkManager : public DrawingTransfers {
  public:
    NetworkManager() : DrawingTransfers(services::AnswerRule::lax) {}

    void upload(const SavedDrawing& drawing, Callback<> onDone, Callback<> onError);

    // Downloads a shared drawing into a new document, whose entry has the item's id.
    void requestJson(const std::string& thumbUrl, const services::OnlineItem& item, Callback<> onDone,
                     Callback<> onError);

    // Brings what a replay needs into the temporary folder, and names its "data.json". It fails
    // without a popup.
    void requestReplay(const std::string& thumbUrl, const services::OnlineItem& item,
                       Callback<const std::string&> onDone, Callback<> onError);
};

}  // namespace ruxi::webview
