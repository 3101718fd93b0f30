#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "lib/layout/layout_node.h"
#include "lib/scenes/context.h"
#include "lib/system/callback.h"
#include "lib/ui/component/button.h"

namespace ruxi {

// A layout with working buttons. With `autoTap` each registered one plays its owner's tap sound when it
// is pressed.
class PsdUiManager {
  public:
    PsdUiManager(Context& owner, Group& parent, const std::string& layoutName, bool autoTap = true)
        : owner_(owner), layout_(createIn<LayoutNode>(parent, layoutName)), autoTap_(autoTap) {}

    LayoutNode& layout() const { return *layout_; }
    Ref<DisplayObject> getChild(std::string_view path) const { return layout_->getChild(path); }

    // The signals of a button, for a listener of one's own and without the tap sound. Like the
    // next, it throws when there is no such button.
    component::Button& button(std::string_view path) const;
    Ref<DisplayObject> registerButton(std::string_view path, Callback<> onRelease,
                                      std::optional<double> overScale = {});

  private:
    Context& owner_;
    Ref<LayoutNode> layout_;
    bool autoTap_;
};

}  // namespace ruxi
