/*
 * Shows a finished puppet on a contact sheet, once at rest and then at even steps through each of
 * its animations. PuppetStage loads the exported skeleton and its pictures once; each call of pose
 * then sets the one shared skeleton anew and draws it with cairo. All poses use the frame of the
 * figure at rest, so at one scale they can be compared from cell to cell.
 */
#include "sheet_puppet.h"

#include <cmath>
#include <map>
#include <memory>
#include <vector>

#include "../contact.h"
#include "skeleton/animation/animation.h"
#include "skeleton/data/skeleton_json.h"
#include "skeleton/pose/skeleton.h"

namespace fs = std::filesystem;

namespace content {

namespace {

constexpr int kPoses = 12;
constexpr double kLargePuppet = 0.7, kSmallPuppet = 0.27;
// In units of the skeleton, not pixels. What reaches further is cut off.
constexpr double kRoom = 130;  // round the figure at rest, for what it reaches out with

class PuppetStage {
  public:
    explicit PuppetStage(const fs::path& made)
        : data(ruxi::SkeletonJson().readSkeletonData(
              ruxi::Json::parse(readFile(made / "export/skeleton.json")))),
          skeleton(data) {
        // Only the first skin is loaded, and at(0) throws if there is none.
        for (const auto& slot : data->skins.at(0).slots)
            for (const auto& [name, attachment] : slot)
                pictures.emplace(name, readPicture(made / "images" / (name + ".png")));
        // The bounds depend on the world transforms, so these come first.
        skeleton.updateWorldTransform();
        frame = skeleton.getBounds().value();
    }

    const std::vector<std::shared_ptr<const ruxi::Animation>>& animations() const { return data->animations; }

    Picture pose(const ruxi::Animation* animation, double time, double scale) {
        // Timelines change only what they animate; without the reset, the rest would keep the pose
        // drawn before.
        skeleton.setToSetupPose();
        if (animation)
            for (const auto& timeline : animation->timelines) timeline->apply(skeleton, time, {});
        skeleton.updateWorldTransform();
        Picture picture(int((frame.width() + 2 * kRoom) * scale), int((frame.height() + 2 * kRoom) * scale));
        const Pen pen(picture);
        cairo_scale(pen, scale, scale);
        // The skeleton's y points up, cairo's down. With yMax = 900, a point at y = 900 is drawn
        // at 130 + 900 - 900 = 130, just below the room at the top.
        cairo_translate(pen, kRoom - frame.xMin, kRoom + frame.yMax);
        for (const int index : skeleton.drawOrder) draw(pen, skeleton.slots[index]);
        return picture;
    }

  private:
    void draw(cairo_t* pen, const ruxi::Slot& slot) {
        const auto* region = dynamic_cast<const ruxi::RegionAttachment*>(slot.attachment);
        // Skips empty slots too, as the cast of a null pointer is null.
        if (!region) return;
        const ruxi::Transform place = slot.bone->world * region->transform();
        // Both sides change from y up to y down, which turns the sign of b, c and y0 but not of d,
        // so the picture is not mirrored.
        const cairo_matrix_t matrix{place.a, -place.b, -place.c, place.d, place.x0, -place.y0};
        const Picture& picture = pictures.at(region->name);
        cairo_save(pen);
        cairo_transform(pen, &matrix);
        // The region's transform refers to its middle, so the picture is centred on the origin.
        cairo_set_source_surface(pen, picture.cairo(), -picture.width() / 2.0, -picture.height() / 2.0);
        cairo_paint(pen);
        cairo_restore(pen);
    }

    // Declared before the skeleton, which is constructed from it.
    std::shared_ptr<const ruxi::SkeletonData> data;
    ruxi::Skeleton skeleton;
    std::map<std::string, Picture> pictures;
    ruxi::Bounds frame;
};

}  // namespace

void writePuppetSheet(const std::string& title, const fs::path& made, const fs::path& file) {
    PuppetStage stage(made);
    std::vector<Cell> cells;
    cells.push_back(wholeCell("at rest", stage.pose(nullptr, 0, kLargePuppet)));
    for (const auto& animation : stage.animations()) {
        for (int i = 0; i < kPoses; ++i) {
            // The end itself is not shown: a duration of 2.4 gives 0, 0.2 and so on up to 2.2.
            const double time = animation->duration * i / kPoses;
            char name[100];
            std::snprintf(name, sizeof name, "%s %.2f s", animation->name.c_str(), time);
            cells.push_back(wholeCell(name, stage.pose(animation.get(), time, kSmallPuppet)));
        }
    }
    writeSheet(std::move(cells), title, file);
}

}  // namespace content
