#pragma once

#include <vector>

struct SDL_Window;

namespace ruxi {

// Asks the window manager for the front as a desktop's panel does, since many refuse it to a program that
// asks for itself. The window may be minimised, covered or on another desktop. Nothing waits for the answer.
// The windows of the companions, which are processes, come along behind it. False where there is nobody to
// ask so: under Wayland, or without a window manager.
bool askForFront(SDL_Window* window, const std::vector<int>& companions);

// Asks it to give the window a size of its own again, and returns true, if the window is maximised. SDL takes
// one that has been minimised since for an ordinary window.
bool endMaximised(SDL_Window* window);

// For a window that is no longer shown: the X server doesn't tell it when a mouse button is lifted, and SDL
// swallows the next press of one that it takes for held.
void liftButtons(SDL_Window* window);

}  // namespace ruxi
