#pragma once

#include <string>

namespace ruxi {

// What is known of the device at start.
struct Device {
    std::string platformName = "linux";  // "android", "ios", "win32", "macos", "tvos", "Ohos" …
    std::string architecture;
    bool isSimulator = false;
    int pixelWidth = 768, pixelHeight = 1024;  // of the screen, the shorter side as width
    double dotsPerInch = 96;
};

// The answers to what screens ask about the device. Worked out once at start;
// a window that changes its size changes none of them.
struct Platform {
    bool isAndroid = false;
    bool isIos = false;
    bool isWin32 = false;
    bool isMacOS = false;
    bool isTvos = false;
    bool isOhos = false;  // the system alone; `isHarmonyOS` tells whether there are two-device features
    bool isMobile = false;
    bool isDesktop = true;
    bool isSimulator = false;
    bool isWidescreen = false;
    bool isTablet = true;                  // larger tool layouts
    bool isPhone = false;                  // smaller ones
    bool isNeedToRestoreOnResume = false;  // canvases are lost while the program is suspended

    // Preferences that the program was started with.
    bool isHarmonyOS = false;  // two-device features are there
    bool isNotArchived = false;
    bool isMonitorMode = false;  // waits to serve as the big screen
    bool isAndroidCard = false;

    static Platform of(const Device& device);
};

}  // namespace ruxi
