#include "app/tools/tool_page.h"

#include "app/tools/outline_group.h"

namespace ruxi {

double ToolPage::sliderValue() const {
    return slider ? slider->value() : DrawingPage::sliderValue();
}

void ToolPage::setSliderValue(double value) {
    if (slider) slider->setSliderValue(value);
}

Ref<Sticker> ToolPage::newSticker(Group& parent, const std::string& name, const std::string& filename) {
    return createIn<OutlineGroup>(parent, name, filename);
}

}  // namespace ruxi
