/*
 * Rebuilds a part that was cut out of paper as a single texture. createCutoff() looks up the slot,
 * checks paper and shape, then stacks the layers in a group: first the paper, cut exactly or
 * freely, then the painting. The group is drawn into a texture of the cut-out's own size. The
 * helpers that add layers read recorded sizes without testing them, so the checks must stay ahead
 * of them.
 */
#include "app/courses/cutout.h"

#include <algorithm>

#include "app/courses/morphing_config.h"
#include "engine/display/image.h"
#include "engine/display/mesh.h"
#include "lib/graphics/material.h"
#include "lib/system/logger.h"
#include "lib/system/path_info.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

bool hasValidShape(const Cutout& cutout, const std::string& imagePath) {
    // Both comparisons are false for NaN, so such a side is refused too.
    const auto isSide = [](double length) { return length >= 1 && length <= largestCanvas; };
    if (!isSide(cutout.wh.x) || !isSide(cutout.wh.y)) return false;
    // An exact cut takes its outline from the picture and needs its size; its vertices do not
    // matter. A free cut needs whole triangles: 6 vertices make two, 7 are refused.
    if (cutout.isAcurrateCut) return recordedSize(imagePath).has_value();
    return !cutout.vertices.empty() && cutout.vertices.size() % 3 == 0;
}

void addExactCut(Group& group, const Cutout& cutout, const std::string& paper, const std::string& imagePath) {
    const PictureSize size = *recordedSize(imagePath);
    // From pixels to a fraction of the texture: an offset of 512 on a width of 1024 becomes 0.5.
    const Vec2 offset{cutout.offsetX / morphing::textureWidth, cutout.offsetY / morphing::textureHeight};
    createIn<Rect>(group, 0, 0, size.width, size.height)->fill = exactCutFill(paper, imagePath, offset);
    addOverlay(group, imagePath);
}

// The paper lay over the whole screen when it was cut.
void addFreeCut(Group& group, const Cutout& cutout, const std::string& paper) {
    const Screen area = screen();
    std::vector<MeshVertex> vertices;
    // Moves the origin from the screen's centre to its corner and scales to the screen's size.
    // With CX 500 and RW 1000, an x of 250 lands at 0.75 of the paper.
    for (const auto [x, y] : cutout.vertices)
        vertices.push_back({x, y, (x + area.CX) / area.RW, (y + area.CY) / area.RH});
    const Ref<Mesh> mesh = createIn<Mesh>(group, std::move(vertices));
    const PictureSize size = *recordedSize(paper);
    // Above 1 only when the mesh is larger than the paper's picture. A mesh 2048 wide on paper
    // 1024 wide gives at least 2, so the material is made for half the screen's size or less.
    const double zoom = std::max({mesh->width() / size.width, mesh->height() / size.height, 1.0});
    mesh->fill = Material::createRepeatedMaterial(paper, area.RW / zoom, area.RH / zoom);
}

void addPainting(Group& group, const Cutout& cutout, const std::string& dataDir) {
    // The name is joined to the document's folder, so one that leads elsewhere must not get
    // through.
    if (!isBareName(cutout.paintPath)) return;
    const Ref<Image> painting = createImageFromFile(dataDir + cutout.paintPath, Folder::documents,
                                                    PictureSize{cutout.wh.x, cutout.wh.y});
    if (!painting) return;
    // Draws only where there are pixels already, which trims the painting to the shape of the
    // paper.
    painting->fill.blendMode = BlendMode::srcAtop;
    group.insertNeutral(painting);
}

}  // namespace

Fill exactCutFill(const std::string& paperPath, const std::string& imagePath, Vec2 offset) {
    // The part's picture sets the size, not the paper, which repeats across it.
    const PictureSize size = *recordedSize(imagePath);
    Fill fill = CompositeMaterial::createRepeatedMaterial(paperPath, imagePath, size.width, size.height,
                                                          {TextureScale::clamp, offset});
    fill.effect = "composite.texture_ignore";
    return fill;
}

Ref<CanvasTexture> createCutoff(const CutoutData& cutouts, std::string_view slotName,
                                const std::string& imagePath) {
    const auto found = cutouts.dict.find(slotName);
    // Having no cut-out is normal and not logged, unlike an invalid one below.
    if (found == cutouts.dict.end()) return nullptr;
    const Cutout& cutout = found->second;
    const std::optional<std::string> paper = morphing::findTexture(cutout.textureFile);
    if (!paper || !hasValidShape(cutout, imagePath)) {
        Log.error("the cut-out of " + found->first + " is invalid");
        return nullptr;
    }
    const Ref<Group> layers = new Group;
    if (cutout.isAcurrateCut)
        addExactCut(*layers, cutout, *paper, imagePath);
    else
        addFreeCut(*layers, cutout, *paper);
    addPainting(*layers, cutout, cutouts.dataDir);
    const Ref<CanvasTexture> texture = new CanvasTexture(cutout.wh.x, cutout.wh.y);
    texture->draw(layers);
    texture->invalidate();
    return texture;
}

void addOverlay(Group& group, const std::string& imagePath) {
    // Without ".png" in the path rfind() gives npos, and the whole path is kept: "hat" also leads
    // to "hat-2.png".
    const std::string path = imagePath.substr(0, imagePath.rfind(".png")) + "-2.png";
    if (recordedSize(path)) createIn<Image>(group, path);
}

}  // namespace ruxi
