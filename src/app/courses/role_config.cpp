/*
 * Looks up how a role's part types are divided between two children; for "animal" one gets the
 * view, the other eyes and mouth.
 */
#include "app/courses/role_config.h"

namespace ruxi {

const std::map<std::string, std::array<PartSet, 2>>& roleConfig() {
    // Built on the first call and kept until the program ends, so references stay valid.
    static const std::map<std::string, std::array<PartSet, 2>> halves = {
        {"stickman3", {PartSet{"head"}, PartSet{"body", "hand", "leg"}}},
        {"animal", {PartSet{"view"}, PartSet{"eye", "mouth"}}},
        {"human", {PartSet{"body"}, PartSet{"head", "eye", "nose", "mouth"}}},
        {"monster3", {PartSet{"eye", "mouth"}, PartSet{"body"}}},
        {"face3", {PartSet{"face", "eye", "mouth"}, PartSet{"hand", "leg"}}},
        {"zawu", {PartSet{"eye", "mouth"}, PartSet{"body"}}},
    };
    return halves;
}

}  // namespace ruxi
