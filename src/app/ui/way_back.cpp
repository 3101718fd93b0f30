/*
 * Picks the screen that a child returns to from the name or kind of the previous scene, and goes
 * there with the page number and the backward transition.
 */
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
    // The words may stand anywhere in the name. The gallery is tested first, so it wins if a name
    // holds words of both groups; a name with none of them leads home.
    const SceneEntry<PageParams>& target = isOneOf({"gallery"})                          ? scene_info::gallery
                                           : isOneOf({"items", "morphing", "mini_game"}) ? scene_info::items
                                                                                         : scene_info::home;
    gotoScene(target({pageNo}), transition::back());
}

void gotoGameBackScene(int pageNo) {
    // The same order holds here: gallery, then selection, then home.
    const SceneDescription target = isPrevGallery()  ? scene_info::gallery({pageNo})
                                    : isPrevSelect() ? scene_info::select({pageNo})
                                                     : scene_info::home({pageNo});
    // A screen that this build lacks must not leave the child behind the overlay.
    if (!gotoScene(target, transition::back())) gotoScene(scene_info::home(), transition::back());
}

}  // namespace ruxi
