#pragma once

#include <functional>
#include <memory>
#include <variant>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/draw/stamps.h"
#include "engine/draw/texture.h"

namespace ruxi {

class CanvasList;
class CanvasPlan;
class DisplayObject;
class GlTexture;

// An off-screen picture that remembers what was drawn into it, so that any of it
// can be taken back. Transparent at first, its origin at its centre, one pixel a
// unit whatever the window. Every object that shows it changes with it:
//
//     const Ref<CanvasTexture> canvas = new CanvasTexture(800, 600);
//     createIn<Image>(page, canvas, 800, 600);
//     canvas->draw(stamps);
//     canvas->invalidate();    // it shows
//     canvas->removeLast();
//     canvas->redraw();        // it is taken back
//
// A canvas on which nobody takes anything back keeps the picture alone, see endUndo().
class CanvasTexture : public Texture {
  public:
    CanvasTexture(double width, double height, double pixelsPerUnit = 1);
    ~CanvasTexture() override;

    using Entry = std::variant<Ref<DisplayObject>, std::shared_ptr<const StampBatch>>;

    double width() const { return width_; }
    double height() const { return height_; }

    // Queues an object, which leaves its group and keeps its x and y, which now
    // count from the canvas centre, or a batch of stamps. The canvas owns the
    // object from now on, and removes it when it leaves the list.
    void draw(const Ref<DisplayObject>& object);
    void draw(StampBatch stamps);
    // Paints what is queued over the present picture and keeps it in the list.
    void invalidate();
    // Clears the picture and paints the whole list: the same list gives the
    // same picture.
    void redraw();
    // From now on nothing is taken back: all that was painted, or will be, is part of the picture, and the
    // list stays empty. redraw() and repaint() change nothing.
    void endUndo();
    bool hasUndo() const;
    // Paints the list over the present picture.
    void repaint();

    // What was drawn, oldest first, without what is still queued.
    int count() const;
    const Entry& entry(int index) const;
    // Takes entries out of the list, as far as there are any; the picture changes
    // with the next redraw(). What is queued is painted first.
    void removeLast(int count = 1);
    void remove(int first, int count);
    // Takes out the entries that pass the test. It begins at `first`, since the list may be long.
    void removeIf(const std::function<bool(const Entry&)>& test, int first = 0);
    void removeAll();

    // Nothing is painted on it, so its picture takes no memory yet.
    bool isBlank() const;
    int pixelWidth() override;
    int pixelHeight() override;
    unsigned glName() override;
    void prepareSmall(int copies) override;
    // For reading it. Whatever else painted there would spoil undo.
    GlTexture& picture();
    // Allocates the picture if painting is going to need it. Returns whether it did. That can take a
    // whole tick, so a long job does it in its own.
    bool allocateAhead();
    // How many earlier pictures undo can begin with.
    int checkpointCount() const;

  private:
    // Takes out the entries from `first` on whose numbers pass the test.
    void erase(int first, const std::function<bool(int)>& goes);
    void touchPart(const Bounds& pixels);

    double width_, height_;
    std::unique_ptr<CanvasList> list_;
    std::unique_ptr<CanvasPlan> plan_;
    std::vector<std::uint64_t> copyVersions_;  // which version each smaller copy shows
};

}  // namespace ruxi
