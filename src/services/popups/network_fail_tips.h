#pragma once

#include <string>

#include "engine/display/object.h"
#include "lib/system/callback.h"

namespace ruxi::services {

// Says in one line, the first 39 bytes of the text, why a request failed. Nothing below it can
// be touched until it is closed. While one is shown, that one is returned and nothing changes.
Ref<DisplayObject> showNetworkFailTips(const std::string& text, Callback<> onClose = {});

// The same popup for an installation without a server.
Ref<DisplayObject> showNoServerTips();

}  // namespace ruxi::services
