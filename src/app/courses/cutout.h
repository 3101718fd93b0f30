#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/display/canvas_texture.h"
#include "engine/display/group.h"

namespace ruxi {

// A part that a child has cut out of patterned paper, and painted.
struct Cutout {
    bool isAcurrateCut = false;  // along the part's own outline
    std::string textureFile;     // the paper, by its name among the textures
    double offsetX = 0, offsetY = 0;
    std::vector<Vec2> vertices;  // of a free cut: triangles about the screen's centre
    Vec2 wh;
    std::string paintPath;  // the painting: a bare name in the document's folder, or empty
};

struct CutoutData {
    std::string dataDir;                              // the folder of their document, with its "/"
    std::map<std::string, Cutout, std::less<>> dict;  // by the whole name of the slot
};

// Paper in the shape of a picture, with that picture's ink lines. Both must have a recorded size.
Fill exactCutFill(const std::string& paperPath, const std::string& imagePath, Vec2 offset = {});

// The cut-out of a slot as one picture: the paper, and the painting where it lies on the paper.
// `imagePath` is the part's own picture. Nothing when the slot has no cut-out, or an invalid
// one; a painting that is missing or lies in another folder is left out.
Ref<CanvasTexture> createCutoff(const CutoutData& cutouts, std::string_view slotName,
                                const std::string& imagePath);

// Adds "hat-2.png" for "hat.png" on top of a group, if there is such a picture.
void addOverlay(Group& group, const std::string& imagePath);

}  // namespace ruxi
