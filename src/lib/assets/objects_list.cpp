/*
 * Lists candidate layouts and then pictures, and drops those whose thumbnail has no recorded size.
 */
#include "lib/assets/objects_list.h"

#include "engine/display/image.h"

namespace ruxi {

std::vector<ObjectTemplate> objectsList() {
    const std::string thumbs = "assets/psd/objects_thumb/";
    std::vector<ObjectTemplate> list;
    for (int i = 1; i <= 13; ++i)
        if (const std::string number = std::to_string(i); i != 2)
            list.push_back({"assets/psd/objects/" + number + "/layout.json", thumbs + number + "-body.png"});
    for (int i = 0; i <= 15; ++i) {
        const std::string body = i == 0 ? "body.png" : "body@" + std::to_string(i) + ".png";
        list.push_back({"assets/spine/shape/photo/images/" + body, thumbs + body});
    }
    std::erase_if(list, [](const ObjectTemplate& object) { return !recordedSize(object.thumbFile); });
    return list;
}

}  // namespace ruxi
