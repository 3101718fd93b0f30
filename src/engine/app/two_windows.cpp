#include "engine/app/two_windows.h"

#include <utility>
#include <vector>

#include "engine/files/folders.h"
#include "engine/link/new_window.h"

namespace ruxi {

TwoWindows::TwoWindows(Window& window, bool isSecond) : window_(window) {
    isSecond ? signFolders() : adoptCopies(copiesBeside());
}

void TwoWindows::makeRoom() {
    if (window_.hasFixedSize() || (room_ && window_.place() == room_->since)) return;
    const Window::Place before = window_.place();
    const bool wasMaximised = window_.takeFirstHalf();
    if (!room_) room_ = {before, {}, wasMaximised};
    room_->since = window_.place();
}

void TwoWindows::shareDisplay() {
    const std::vector<int> others = runningCopies();
    if (others.empty()) return;
    window_.raise(others);  // a maximised one would cover this one
    makeRoom();
}

// The system may take its time: there is room to make once the window is in front.
void TwoWindows::bringToFront() {
    window_.raise(runningCopies());
    isRaised_ = true;
}

void TwoWindows::serve() {
    const std::vector<int> others = runningCopies();
    if (hearCallToFront() || (std::exchange(isNew_, false) && !others.empty())) bringToFront();
    if (window_.isInFront() && (answerCallToFront() || isRaised_)) {
        isRaised_ = false;
        if (!others.empty()) makeRoom();
    }
    if (others.empty() && !window_.isMinimised()) takeRoomBack();
}

void TwoWindows::takeRoomBack() {
    const std::optional<Room> room = std::exchange(room_, std::nullopt);
    if (!room || window_.place() != room->since) return;
    room->wasMaximised ? window_.maximise() : window_.moveTo(room->before);
}

}  // namespace ruxi
