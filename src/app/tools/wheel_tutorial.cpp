#include "app/tools/wheel_tutorial.h"

#include "engine/display/capture.h"
#include "engine/files/folders.h"

namespace ruxi {

void WheelTutorial::build() {
    name = options_.name;
    for (const int index : {1, 0}) {
        canvasList_[index] = createIn<RecordCanvas>(*this, {.width = options_.width + options_.expandValue,
                                                            .height = options_.height + options_.expandValue,
                                                            .brush = options_.brush});
        canvasList_[index]->drawBegan.add([this] { drawBegan.emit(); });
        canvasList_[index]->drawReleased.add([this] { drawReleased.emit(); });
    }
}

void WheelTutorial::setDrawable(bool isDrawable) {
    for (int i = 0; i < 2; ++i) canvasList_[i]->setDrawable(isDrawable && i == current_);
}

Json WheelTutorial::toData() const {
    const Bounds box = boundsThrough(transform()).value_or(Bounds{});
    return {{"isTutorial", true},
            {"name", name},
            {"expandValue", options_.expandValue},
            {"transform",
             {{"position", {x, y}},
              {"scale", {xScale, yScale}},
              {"rotation", rotation},
              {"width", box.width()},
              {"height", box.height()}}}};
}

std::optional<std::string> WheelTutorial::saveToFile(const std::string& folder) {
    if (name.empty() || !isSafeName(name) || name.find('/') != std::string::npos) return std::nullopt;
    const std::string path = folder + "/" + name + ".png";
    return saveObject(*this, path) ? std::optional(path) : std::nullopt;
}

}  // namespace ruxi
