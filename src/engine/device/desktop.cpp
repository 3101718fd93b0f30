/*
 * Passes addresses, the clipboard and text input on to SDL when there is a real window. Under the
 * "offscreen" driver, or before video is set up, addresses are logged, the clipboard is a plain
 * string and text input does nothing.
 */
#include "engine/device/desktop.h"

#include <SDL2/SDL.h>

#include <algorithm>

#include "engine/base/error.h"
#include "engine/device/viewport.h"

namespace ruxi {

namespace {

std::string ownClipboard;

bool hasWindow() {
    // The order matters: before video is set up SDL names no driver, and a string_view cannot be
    // made from null.
    return SDL_WasInit(SDL_INIT_VIDEO) && std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen";
}

}  // namespace

bool openAddress(const std::string& url) {
    const bool isKnown =
        url.starts_with("http://") || url.starts_with("https://") || url.starts_with("mailto:");
    // Refuses spaces, line breaks and other control bytes. As unsigned, the bytes of UTF-8 letters
    // lie above 127 and pass.
    if (!isKnown || std::ranges::any_of(url, [](unsigned char byte) { return byte <= ' '; })) return false;
    if (hasWindow()) return SDL_OpenURL(url.c_str()) == 0;
    logLine("open " + url);
    return true;
}

std::string clipboardText() {
    if (!hasWindow()) return ownClipboard;
    char* const copy = SDL_GetClipboardText();
    const std::string text = copy ? copy : "";
    SDL_free(copy);
    return text;
}

void setClipboardText(const std::string& text) {
    if (hasWindow())
        SDL_SetClipboardText(text.c_str());
    else
        ownClipboard = text;
}

void startTextInput(const Bounds& caret) {
    SDL_Window* const window = hasWindow() ? SDL_GetKeyboardFocus() : nullptr;
    if (window) {
        int width = 0, height = 0;
        SDL_GetWindowSize(window, &width, &height);
        // SDL expects window coordinates, so the caret is converted with the present window size.
        const Bounds box = viewport().toWindow(width, height).apply(caret);
        const SDL_Rect area{static_cast<int>(box.xMin), static_cast<int>(box.yMin),
                            static_cast<int>(box.width()), static_cast<int>(box.height())};
        SDL_SetTextInputRect(&area);
    }
    // The caret's place is renewed with each call, but input is started only once.
    if (hasWindow() && !SDL_IsTextInputActive()) SDL_StartTextInput();
}

void stopTextInput() {
    if (hasWindow()) SDL_StopTextInput();
}

}  // namespace ruxi
