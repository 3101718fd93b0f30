#pragma once

#include <string>
#include <string_view>

#include "app/courses/cutout.h"
#include "lib/graphics/mesh_group.h"
#include "skeleton/view/custom_data.h"
#include "skeleton/view/skeleton_display.h"

// Other looks for the parts of a character than their plain pictures: with a shadow, on a
// material, cut out and painted. The settings in a slot's name choose among them:
//
//     shadow=0    no shadow             material=NAME or 0    the texture under the picture
//     env=1       scenery: no shadow    composite=NAME or 0   an effect that joins the picture
//                 and no material       paper=PATH            with this one, below "assets/images/"
namespace ruxi {

// What decides how one part looks.
struct PartSettings {
    std::string imagePath;
    Vec2 size;
    CustomData customData;  // of its slot
    CustomData rootConfig;  // of its role

    // The slot's setting, else the role's, else the default of all parts; empty when there is
    // none. Any material but the default one gets "large/" in front.
    std::string valueByKey(std::string_view key) const;
};

// The settings of a slot that shows a region or a mesh. When the drawing's export is given, they are read
// from there, not from the slot's name.
PartSettings partSettingsOf(const Skeleton& skeleton, const Slot& slot, const std::string& imageFolder,
                            const std::optional<Json>& psd = {});

// A group around the shape that shows a part; what else it holds lies below that.
class BaseSpineNode : public Group {
  public:
    // For its fill, tint and stroke.
    Shape& view() const { return *view_; }
    void setView(Ref<Shape> view);

  private:
    Ref<Shape> view_;
};

// The picture over its shadow and its overlay.
Ref<BaseSpineNode> createAttachmentObject(Group& group, const PartSettings& part);
// The cut-out, else the picture on its material, over a shadow. A part without a shadow never
// shows its cut-out.
Ref<BaseSpineNode> createCustomAttachmentObject(Group& group, const PartSettings& part,
                                                const CutoutData& cutouts);
// Fills a mesh with one picture of the part's shadow and its cut-out, or else its picture.
void bakeUserMeshGroup(MeshGroup& mesh, const PartSettings& part, const CutoutData& cutouts);
// The picture joined with the part's paper; the plain one without a known paper. Nothing for a part
// without an effect.
std::optional<Fill> compositePaint(const PartSettings& part);

// The same for all parts of a role, by its name or its skeleton's path. Mesh parts stay meshes:
// plain in the first, baked in the second.
PartFactory attachmentObjects(const std::string& nameOrJsonPath);
PartFactory customAttachmentObjects(const std::string& nameOrJsonPath, CutoutData cutouts = {});
PartFactory userMeshGroupAttachments(const std::string& nameOrJsonPath, CutoutData cutouts = {});
PartFactory compositePaints(const std::string& nameOrJsonPath);

}  // namespace ruxi
