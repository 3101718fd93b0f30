#pragma once

#include "strokes/drawing/sticker.h"

namespace ruxi {

// What the canvas manager asks of the page that it lies on. A page without tools
// leaves all as it is here.
class DrawingPage {
  public:
    // The tools make room while a stroke is drawn, and come back after so many ms.
    virtual void hide() {}
    virtual void show(double /*delay*/) {}
    // Shield the tray below the drawing, and free it again: while a child draws, its hand touches the tray by
    // accident.
    virtual void activateColorPannelMask() {}
    virtual void deactivateColorPannelMask() {}
    // A stroke is done: time to save the drawing.
    virtual void quickSave() {}
    // Shows the next button. Returns whether it did.
    virtual bool showNextStep() { return false; }

    // The size slider, from 0 to 1.
    virtual double sliderValue() const { return 0.5; }
    virtual void setSliderValue(double) {}

    // The sound of a finger that draws, by the squared distance since the last event.
    virtual void paint(double /*way*/) {}
    virtual void stopPaint() {}

    virtual Ref<Sticker> newSticker(Group& parent, const std::string& name, const std::string& filename) {
        return createIn<Sticker>(parent, name, filename);
    }

  protected:
    ~DrawingPage() = default;
};

}  // namespace ruxi
