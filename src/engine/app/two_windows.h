#pragma once

#include <optional>

#include "engine/app/window.h"

namespace ruxi {

// Two children at one computer, each with a window of the program. This is the first window's part in it:
//
// 1. Somebody presses "New window". The first window makes room: it takes one half of the display. Then the
//    program is started once more (link/new_window.h). That copy has folders of its own, and opens its window
//    in the other half.
// 2. Somebody maximises one window over the other, or minimises both, and presses the program's icon. This
//    starts a third copy. It finds the first one's folders taken, calls that to the front (files/folders.h)
//    and waits. The first brings both windows to the front, answers, so that the third ends without a word,
//    and makes room again. An invitation to the first one does the same.
// 3. The second window closes. The first takes its old place again, unless somebody has moved it since.
// 4. The first window closes, and the program is started again. It finds the second one by its folders, and
//    brings both to the front side by side.
//
// A window without a second one only follows the call to the front.
class TwoWindows {
  public:
    TwoWindows(Window& window, bool isSecond);

    // Has the new size when it returns, unless the system refuses. A window whose size somebody asked for
    // keeps it.
    void makeRoom();
    // If there is a second window: brings that to the front too, and makes room.
    void shareDisplay();
    // Both windows, side by side.
    void bringToFront();
    // Once in each turn of the main loop.
    void serve();

  private:
    struct Room {
        Window::Place before, since;
        bool wasMaximised;
    };

    void takeRoomBack();

    Window& window_;
    std::optional<Room> room_;
    bool isNew_ = true, isRaised_ = false;
};

}  // namespace ruxi
