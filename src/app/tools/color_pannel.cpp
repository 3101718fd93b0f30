#include "app/tools/color_pannel.h"

#include <algorithm>

#include "engine/base/random.h"
#include "lib/system/screen.h"
#include "lib/ui/ui.h"

namespace ruxi {

namespace {

constexpr const char* folder = "assets/images/scene/draw/layout/";
constexpr double pitch = 108, border = 15;

}  // namespace

void ColorPannel::build() {
    const double height = pitch * static_cast<double>(colors_.size()) + 2 * border;
    column_ = createIn<Group>(*this);
    const Ref<Image> ground = createIn<Image>(*column_, std::string(folder) + "pannel.png");
    ground->setHeight(height);
    for (std::size_t i = 0; i < colors_.size(); ++i) {
        const std::string& color = colors_[i];
        const Ref<ui::Button> card = createIn<ui::Button>(
            *column_, {.image = folder + ("pasters/" + set_ + "/color-" + color + ".png"),
                       .onPress =
                           [this, color] {
                               if (color == color_) return;
                               context_.sndMgr.tap();
                               setColor(color);
                               onSelect.emit(color);
                           },
                       .touchRange = Vec2{pitch, pitch}});
        card->y = -height / 2 + border + pitch * (static_cast<double>(i) + 0.5);
        const char* tick = color == "white" ? "icon-gou2.png" : "icon-gou1.png";
        ticks_.push_back(createIn<Image>(card->face(), std::string(folder) + tick));
    }
    x = screen().R - ground->width() / 2;
    y = screen().B - height / 2;
    column_->x = ground->width();
    slide_.emplace(column_, context_.transMgr);
    setColor(colors_.front());
}

void ColorPannel::setColor(const std::string& color) {
    if (std::ranges::count(colors_, color) == 0) return;
    color_ = color;
    for (std::size_t i = 0; i < colors_.size(); ++i) ticks_[i]->isVisible = colors_[i] == color;
}

void ColorPannel::randomInitColor() {
    setColor(random().pick(colors_));
    onSelect.emit(color_);
}

void ColorPannel::show(double delay) {
    slide_->in({.delay = delay, .x = 0});
}

void ColorPannel::hide() {
    slide_->out({.x = column_->width()});
}

}  // namespace ruxi
