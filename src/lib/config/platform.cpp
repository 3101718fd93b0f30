/*
 * Turns the raw facts about a device into flags, from its platform name, screen and saved
 * preferences. Platform::of() sets the plain flags first, since the choice between tablet and
 * phone is made from them.
 */
#include "lib/config/platform.h"

#include <cmath>

#include "engine/files/preferences.h"

namespace ruxi {

namespace {

bool isLargeInInches(const Device& device) {
    // Without a known density the size can't be told, and the device counts as small. 800 by 1280
    // pixels at 160 dots per inch are 5 by 8 inches, which is large.
    return device.dotsPerInch > 0 && device.pixelWidth / device.dotsPerInch > 3.25 &&
           device.pixelHeight / device.dotsPerInch > 5.4;
}

bool isTablet(const Device& device, const Platform& platform, double ratio) {
    if (platform.isSimulator) return !platform.isWidescreen;
    if (platform.isOhos)
        return (device.pixelHeight > 1500 && std::abs(ratio - 4.0 / 3) < 0.01) || isLargeInInches(device);
    if (platform.isAndroid) return isLargeInInches(device);
    return platform.isDesktop || device.architecture.find("iPad") != std::string::npos;
}

}  // namespace

Platform Platform::of(const Device& device) {
    const std::string& name = device.platformName;
    // Height over width, cast first so that whole numbers don't lose the fraction: 1080 by 1920
    // gives about 1.78, which is widescreen.
    const double ratio = static_cast<double>(device.pixelHeight) / device.pixelWidth;
    Platform platform;
    platform.isAndroid = name == "android";
    platform.isIos = name == "ios";
    platform.isWin32 = name == "win32";
    platform.isMacOS = name == "macos";
    platform.isTvos = name == "tvos";
    platform.isOhos = name == "Ohos";
    platform.isMobile = platform.isAndroid || platform.isIos || platform.isOhos;
    platform.isDesktop = platform.isMacOS || platform.isWin32 || name == "linux";
    platform.isSimulator = device.isSimulator;
    platform.isWidescreen = ratio > 1.6;
    // The ruxi:: is needed, as the plain name would find the member.
    platform.isTablet = ruxi::isTablet(device, platform, ratio);
    platform.isPhone = !platform.isTablet;
    platform.isNeedToRestoreOnResume = platform.isAndroid || platform.isOhos;
    platform.isHarmonyOS = isPreferenceOn("isHarmonyOS");
    platform.isNotArchived = isPreferenceOn("isNotArchived");
    platform.isMonitorMode = isPreferenceOn("isMonitorMode");
    platform.isAndroidCard = isPreferenceOn("isAndroidCard");
    return platform;
}

}  // namespace ruxi
