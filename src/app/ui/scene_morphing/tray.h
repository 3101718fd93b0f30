#pragma once

#include <string>
#include <vector>

#include "app/ui/scene_morphing/attachment_picker.h"
#include "lib/layout/layout_node.h"

namespace ruxi::morphing {

// The tray along the bottom of the screen: a tab for each part type, named after the type, and
// the picker of the selected one. The first tab that is added is selected.
class Tray : public Group {
  public:
    explicit Tray(std::string roleName) : roleName_(std::move(roleName)) {}

    AttachmentPicker& addTab(const std::string& type, AttachmentPickerOptions options);
    void selectByIndex(int index);  // from 0
    double top() const;

  protected:
    void build() override;

  private:
    struct Tab {
        Ref<Group> normalFace, selectedFace;
        Ref<AttachmentPicker> picker;
    };
    Ref<Group> addFace(Group& tab, const std::string& image, const std::string& type) const;

    std::string roleName_;
    Ref<LayoutNode> layout_;
    std::vector<Tab> tabs_;
};

}  // namespace ruxi::morphing
