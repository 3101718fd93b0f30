#include "app/ui/way_back.h"

#include <algorithm>

#include "lib/scenes/scene_helper.h"

namespace ruxi {

void gotoPrevScene(int pageNo) {
    const std::string& previous = scenes().previousName();
    const auto isOneOf = [&previous](std::initializer_list<const char*> words) {
        return std::ranges::any_of(
            words, [&previous](const char* word) { return previous.find(word) != std::string::npos; });
    };
    const SceneEntry<PageParams>& target = isOneOf({"gallery"})                          ? scene_info::gallery
                                           : isOneOf({"items", "morphing", "mini_game"}) ? scene_info::items
                                                                                         : scene_info::home;
    gotoScene(target({pageNo}), transition::back());
}

}  // namespace ruxi
