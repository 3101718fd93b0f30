#pragma once

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>

#include "app/drawings/drawing_picture.h"
#include "engine/display/group.h"
#include "engine/draw/texture.h"

namespace ruxi::gallery {

// Loads the thumbnails of drawings on a worker thread, so that no page stalls while it turns; one
// that is missing, damaged or older than the drawing is made anew first, one drawing at a time.
class Thumbnails {
  public:
    // Makes room for a picture of this size, and tells how large that is.
    using MakeRoom = std::function<Vec2(Vec2 size)>;
    // Puts the picture into a group, as large as the room allows, as soon as it is
    // there. Where there is none, a snail says so.
    void hang(const SavedDrawing& drawing, const Ref<Group>& group, MakeRoom makeRoom);

    // Forgets all other pictures, and stops making them.
    void keepOnly(const std::set<std::string>& dataDirs);

  private:
    struct Frame {
        SavedDrawing drawing;
        Ref<Group> group;
        MakeRoom makeRoom;
    };

    void load(const Frame& frame);
    void paintNext();
    void onPainted(const DrawingPicture& picture);

    std::deque<Frame> waiting_;  // for a new picture
    std::optional<DrawingPainter> painter_;
    std::string painted_;                           // the folder of the drawing that it works on
    std::map<std::string, Ref<Texture>> pictures_;  // by the drawing's folder; nothing where there is none
};

}  // namespace ruxi::gallery
