#pragma once

#include <map>
#include <set>
#include <string>

#include "app/drawings/saved_drawings.h"
#include "engine/display/group.h"
#include "engine/draw/texture.h"

namespace ruxi::gallery {

// The small pictures of drawings, for those who hang them up. They are read beside the
// main thread, so that no page stops while it turns; one that is missing, damaged or
// older than the drawing is made anew first.
class Thumbnails {
  public:
    // Puts the picture into a group, as large as the room allows, as soon as it is
    // there. Where there is none, a snail says so.
    void hang(const SavedDrawing& drawing, const Ref<Group>& group, Vec2 room);

    // Forgets all other pictures.
    void keepOnly(const std::set<std::string>& dataDirs);

  private:
    std::map<std::string, Ref<Texture>> pictures_;  // by the drawing's folder; nothing where there is none
};

}  // namespace ruxi::gallery
