#include "engine/link/event_queue.h"

namespace ruxi {

void LinkEventQueue::push(LinkEvent event) {
    Waiting& waiting = waiting_[event.deviceId];
    waiting.weight += event.message.weight();
    waiting.events.push_back(std::move(event));
}

std::vector<LinkEvent> LinkEventQueue::take() {
    constexpr int mostAtOnce = 32;
    std::vector<LinkEvent> taken;
    for (auto& [id, waiting] : waiting_) {
        for (int i = 0; i < mostAtOnce && !waiting.events.empty(); ++i) {
            waiting.weight -= waiting.events.front().message.weight();
            taken.push_back(std::move(waiting.events.front()));
            waiting.events.pop_front();
        }
    }
    std::erase_if(waiting_, [](const auto& entry) { return entry.second.events.empty(); });
    return taken;
}

bool LinkEventQueue::isFull(const std::string& deviceId) const {
    std::size_t all = 0;
    for (const auto& [id, waiting] : waiting_) {
        if (id == deviceId && waiting.weight >= DeviceLink::longestQueue) return true;
        all += waiting.weight;
    }
    return all >= DeviceLink::mostLinks * DeviceLink::longestQueue;
}

}  // namespace ruxi
