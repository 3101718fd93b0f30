#include "engine/app/message_box.h"

#include <SDL2/SDL.h>

#include <cstdlib>

namespace ruxi {

void showMessageBox(const std::string& message) {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return;
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Ruxi Pintamo cannot start", message.c_str(), nullptr);
}

}  // namespace ruxi
