#pragma once

#include "lib/scenes/context.h"
#include "lib/ui/ui.h"

// The buttons that screens have most: they play the tap of their owner when they
// are pressed, and shrink to 0.95.
namespace ruxi::widget {

//     newEasyButton(view(), *this, {.image = "assets/images/buttons/next.png", .onRelease = [this] { next();
//     }});
Ref<ui::Button> newEasyButton(Group& parent, Context& owner, ui::ButtonOptions options);

// Releasing it only shows the second picture, which has to be tapped too, within
// 4.5 seconds.
Ref<ui::SwitchButton> newNeedToConfirmButton(Group& parent, Context& owner, const std::string& image,
                                             const std::string& confirmImage, Callback<> onConfirm);

// Shows the second picture once the first was let go. It goes back when it is told to.
Ref<ui::SwitchButton> newSwitchButton(Group& parent, Context& owner, const std::string& image,
                                      const std::string& secondImage, Callback<> onRelease,
                                      Callback<> onSecondRelease);

}  // namespace ruxi::widget
