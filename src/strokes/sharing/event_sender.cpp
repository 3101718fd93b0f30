#include "strokes/sharing/event_sender.h"

#include "engine/time/frames.h"

namespace ruxi {

void EventSender::start() {
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) {
        if (queue_.empty()) return;
        const std::function<void()> call = std::move(queue_.front());
        queue_.pop_front();
        call();
    });
}

void EventSender::clearSelf() {
    everyTick_.reset();
    queue_.clear();
}

}  // namespace ruxi
