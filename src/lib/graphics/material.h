#pragma once

#include <string>

#include "engine/display/shape.h"

namespace ruxi {

// How a repeating texture is scaled over an area.
enum class TextureScale {
    zoomEven,  // evenly, until one copy just covers it
    clamp,     // the same, but never smaller than it is
    none,
};

struct MaterialOptions {
    TextureScale scaleType = TextureScale::zoomEven;
    Vec2 offset;  // as shares of the texture
};

// A rectangle filled with a repeating resource texture. Everything here throws for a path
// without a recorded size.
class Material : public Rect {
  public:
    Material(const std::string& texturePath, double width, double height, MaterialOptions options = {});

    // How much larger than its recorded size the texture is shown.
    double zoomValue() const { return zoomValue_; }

    // A fill that shows the texture at its recorded size on an area of this size.
    static Fill createRepeatedMaterial(const std::string& texturePath, double width, double height);
    // A plain rectangle with the same size and fill, in no group.
    Ref<Rect> createSpriteByMat() const;

  private:
    double zoomValue_ = 1;
};

// A picture multiplied by a material: it keeps its shape and its lines, and takes on the pattern.
class CompositeMaterial : public Rect {
  public:
    CompositeMaterial(const std::string& texturePath, const std::string& imagePath, double width,
                      double height, MaterialOptions options = {});

    // The same as a fill, for a shape that shows the picture at this size.
    static Fill createRepeatedMaterial(const std::string& texturePath, const std::string& imagePath,
                                       double width, double height, MaterialOptions options = {});
};

}  // namespace ruxi
