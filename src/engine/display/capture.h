#pragma once

#include <optional>
#include <string>

#include "engine/base/geometry.h"
#include "engine/display/image.h"
#include "engine/draw/picture_codec.h"

namespace ruxi {

class CanvasTexture;
struct DrawList;

// Pictures of objects, of the screen and of canvases. They are complete when the call returns. An object is
// taken whole, with what lies off the screen or is clipped by its ancestors; its own alpha and visibility and
// those of its ancestors do not count. The picture has the size of its content bounds, one pixel a unit times
// `scale`, and fails when a side is longer than `largestCanvas`.
std::optional<Pixels> captureObject(DisplayObject& object, double scale = 1);
bool saveObject(DisplayObject& object, const std::string& name, Folder folder = Folder::documents,
                double scale = 1);
bool saveObjectToPhotos(DisplayObject& object);
// The same as an image on the stage, at the place and size of what was captured.
Ref<Image> createImageOf(DisplayObject& object);

// A part of the screen as a person sees it now, without the engine's dialogs.
std::optional<Pixels> captureScreen(const Bounds& contentArea);
Ref<Image> createImageOfScreen(const Bounds& contentArea);
bool saveScreenToPhotos(const Bounds& contentArea);

// A canvas's own pixels, wherever it is shown.
std::optional<Pixels> capturePixels(CanvasTexture& canvas);
bool saveCanvas(CanvasTexture& canvas, const std::string& name, Folder folder = Folder::documents);

// A painted list as it would show in a window of this size.
Pixels renderPixels(const DrawList& list, int width, int height);

// What lies behind everything in captures of the screen.
Colour& captureBackground();
// The photo library is the folder Pictures in this folder; without one, that of
// the desktop's user.
void setPhotosHome(const std::string& home);

}  // namespace ruxi
