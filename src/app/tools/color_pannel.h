#pragma once

#include <string>
#include <vector>

#include "engine/display/group.h"
#include "engine/display/image.h"
#include "lib/scenes/context.h"
#include "lib/system/callback.h"
#include "lib/system/object_trans.h"

namespace ruxi {

// A column of colour cards at the edge of the screen, for a set of stickers that
// comes in several colours.
class ColorPannel : public Group {
  public:
    ColorPannel(Context& context, std::string set, std::vector<std::string> colors)
        : context_(context), set_(std::move(set)), colors_(std::move(colors)) {}

    Signal<const std::string&> onSelect;  // another colour was chosen
    // Ticks that card, if there is one.
    void setColor(const std::string& color);
    // As if a finger had chosen a card at random.
    void randomInitColor();

    void show(double delay = 0);
    void hide();

  protected:
    void build() override;

  private:
    Context& context_;
    std::string set_;
    std::vector<std::string> colors_;
    std::string color_;
    std::vector<Ref<Image>> ticks_;  // by colour
    Ref<Group> column_;
    std::optional<ObjectTrans> slide_;
};

}  // namespace ruxi
