#pragma once

#include <string>

#include "engine/display/group.h"
#include "strokes/records/drawing_info.h"

namespace ruxi {

// A sticker on a drawing. Pages make their own kinds, with outlines and sliders;
// this one shows the picture.
class Sticker : public Group {
  public:
    // Throws when the program has no such picture.
    Sticker(std::string name, std::string filename) : filename(std::move(filename)) {
        this->name = std::move(name);
    }

    std::string filename;
    std::string typeName = "all";  // stickers are counted by it
    bool isParticle = false, isAlarm = false;

    // Its touch listener, called only while the sticker is draggable.
    TouchListener onTouch;
    void setDraggable(bool isDraggable);

    // Marks it as selected, if its kind has a stroke; 0 takes the mark away.
    virtual void setStrokeWidth(double /*width*/) {}
    // An animated one plays while a finger holds it.
    virtual void setPlaying(bool /*isPlaying*/) {}

    virtual AttachmentRecord toRecord() const;

  protected:
    void build() override;
};

}  // namespace ruxi
