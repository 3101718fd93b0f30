#pragma once

struct SDL_Window;

namespace ruxi {

// Settles what a window must have to be drawn into: call it before making one.
void prepareGraphics();
// From now on all is drawn through this window. False when the machine has no
// OpenGL ES 3.0. To be called before anything was drawn.
bool openGraphics(SDL_Window* window);
// Makes sure that drawing works. Where there is no window it happens off the
// screen, opened by the first call: who looks at no picture never pays for it.
void needGraphics();
// Whether the processor does the drawing, for want of a graphics card.
bool isDrawnInSoftware();
// Before the window goes. What textures held is gone too.
void closeGraphics();
// Counts the times it was opened; 0 while it is closed. What was made in another
// time is gone.
int graphicsOpening();

}  // namespace ruxi
