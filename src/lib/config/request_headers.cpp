/*
 * Collects, afresh at each call, the headers that tell a server about this installation: fixed
 * values, the API key from the settings, the build identity, the size of the viewport and the
 * user's country and language.
 */
#include "engine/app/facts.h"
#include "engine/device/viewport.h"
#include "lib/config/app.h"
#include "lib/config/store.h"

namespace ruxi {

// Throws ProgramError when getTargetStore() finds a store that the program does not know.
RequestHeaders requestHeaders() {
    // One id fills two headers below, so they cannot differ.
    const std::string& installId = app().config.network.installId;
    return {
        {"x-ruxi-app", "ruxi_pintamo"},
        {"x-ruxi-key", app().settings.apiKey},
        {"x-ruxi-ver", buildIdentity.version},
        {"x-ruxi-model", deviceModel()},
        {"x-ruxi-platform", "linux"},
        {"x-ruxi-devzkdkjfkd", installId},
        {"x-ruxi-invzkdkjfkd", installId},
        {"x-ruxi-screen_width", std::to_string(viewport().pixelWidth)},
        {"x-ruxi-screen_height", std::to_string(viewport().pixelHeight)},
        {"x-ruxi-json_ver", "1"},
        {"x-ruxi-data_ver", "1"},
        {"x-ruxi-pkg", buildIdentity.app_id},
        {"x-ruxi-appstore", getTargetStore()},
        {"x-ruxi-cdd", buildIdentity.channel_id},
        {"x-ruxi-add", buildIdentity.appstore_app_id},
        {"x-ruxi-country", countryCode()},
        {"x-ruxi-lang", languageCode()},
        {"x-ruxi-build_date", buildIdentity.build_date},
    };
}

}  // namespace ruxi
