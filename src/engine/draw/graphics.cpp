/*
 * Holds the program's one GL context, either for a given window or, at the first need, for a
 * hidden one of its own. Openings are numbered, so that objects made in a closed context can be
 * told from those of the present one. A context that isn't OpenGL ES 3.0 or later is closed again
 * and refused.
 */
#include "engine/draw/graphics.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <string>
#include <string_view>

#include "engine/base/error.h"

namespace ruxi {

namespace {

SDL_GLContext context = nullptr;
int openings = 0;

bool openContext(SDL_Window* window) {
    context = SDL_GL_CreateContext(window);
    if (!context) return false;
    ++openings;
    // epoxy asks the current context, and SDL has just made the new one current.
    if (epoxy_gl_version() < 30 || epoxy_is_desktop_gl()) {
        closeGraphics();
        return false;
    }
    // Rows lie close together; by default GL takes each as padded to 4 bytes.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    return true;
}

void openOffscreen() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) {
        // SDL picks its video driver during initialisation, so the hints come first.
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
            throw ProgramError(std::string("cannot draw without a display: ") + SDL_GetError());
    }
    prepareGraphics();
    SDL_Window* window = SDL_CreateWindow("", 0, 0, 16, 16, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    if (!window || !openContext(window))
        throw ProgramError(std::string("no OpenGL ES 3.0 without a display: ") + SDL_GetError());
}

}  // namespace

// SDL uses these when it creates a window and its context, so they must be set before either.
void prepareGraphics() {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
}

bool openGraphics(SDL_Window* window) {
    if (context) throw ProgramError("the window comes too late: something was drawn before");
    return openContext(window);
}

void needGraphics() {
    if (!context) openOffscreen();
}

bool isDrawnInSoftware() {
    needGraphics();
    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return renderer.starts_with("llvmpipe") || renderer.starts_with("softpipe");
}

void closeGraphics() {
    if (context) SDL_GL_DeleteContext(context);
    context = nullptr;
    SDL_TLSCleanup();  // what SDL keeps for a thread that it did not start
}

int graphicsOpening() {
    // Counting starts at 1, so 0 can't be taken for an open context.
    return context ? openings : 0;
}

}  // namespace ruxi
