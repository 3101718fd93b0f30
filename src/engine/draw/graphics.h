#pragma once

struct SDL_Window;

namespace ruxi {

// Sets the GL attributes that a window needs: call it before making one.
void prepareGraphics();
// From now on all is drawn through this window. False when the machine has no
// OpenGL ES 3.0. To be called before anything was drawn.
bool openGraphics(SDL_Window* window);
// Makes sure that there is a GL context. Without a window the first call opens an off-screen one,
// so a run that draws nothing needs none.
void needGraphics();
// Whether the processor does the drawing, for want of a graphics card.
bool isDrawnInSoftware();
// Closes the context, before the window is destroyed. All textures lose their contents.
void closeGraphics();
// The generation of the context; 0 while it is closed. GL objects of another generation are
// invalid.
int graphicsOpening();

}  // namespace ruxi
