/*
 * Backs the node that stands for one part: its settings are read once, on construction, while view
 * and outline stay empty until addFrame() or a part factory fills them.
 */
#include "spare/skeletons/part_node.h"

#include "engine/files/property_list.h"
#include "skeleton/variants/role_files.h"

namespace ruxi::spare {

PartNode::PartNode(const Skeleton& skeleton, const Slot& slot, const std::string& imageFolder)
    : settings(partSettingsOf(skeleton, slot, imageFolder)) {
    name = slot.attachment->name;
}

double PartNode::allowance() const {
    // An allowance that is no number counts as 0.
    return parseNumber(settings.valueByKey("allowance")).value_or(0);
}

void PartNode::addFrame() {
    view = createIn<Rect>(*this, 0, 0, settings.size.x, settings.size.y);
    view->isVisible = false;
}

bool isFixed(const Slot& slot) {
    return CustomData(slot.data->name).value("fixed") == "1";
}

std::string imageFolderOf(const std::string& nameOrJsonPath) {
    return roleFolderOf(jsonFileOf(nameOrJsonPath)) + "images/";
}

}  // namespace ruxi::spare
