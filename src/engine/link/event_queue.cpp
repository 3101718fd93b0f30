#include "engine/link/event_queue.h"

namespace ruxi {

namespace {

constexpr std::size_t deviceWeight = 1000;  // a device costs that much, however little it says
constexpr std::size_t mostWeight = 2 * DeviceLink::longestQueue;  // of all devices together

}  // namespace

void LinkEventQueue::push(LinkEvent event) {
    const auto [place, isNew] = waiting_.try_emplace(event.deviceId);
    const std::size_t weight = event.message.weight();
    place->second.weight += weight;
    weight_ += weight + (isNew ? deviceWeight : 0);
    place->second.events.push_back(std::move(event));
}

void LinkEventQueue::drop(const std::string& deviceId) {
    const auto found = waiting_.find(deviceId);
    if (found == waiting_.end()) return;
    weight_ -= found->second.weight + deviceWeight;
    waiting_.erase(found);
}

std::vector<LinkEvent> LinkEventQueue::take() {
    constexpr int mostAtOnce = 32;
    std::vector<LinkEvent> taken;
    for (auto& [id, waiting] : waiting_) {
        for (int i = 0; i < mostAtOnce && !waiting.events.empty(); ++i) {
            const std::size_t weight = waiting.events.front().message.weight();
            waiting.weight -= weight;
            weight_ -= weight;
            taken.push_back(std::move(waiting.events.front()));
            waiting.events.pop_front();
        }
    }
    weight_ -=
        deviceWeight * std::erase_if(waiting_, [](const auto& entry) { return entry.second.events.empty(); });
    return taken;
}

bool LinkEventQueue::isFull(const std::string& deviceId) const {
    const auto found = waiting_.find(deviceId);
    return weight_ >= mostWeight ||
           (found != waiting_.end() && found->second.weight >= DeviceLink::longestQueue);
}

}  // namespace ruxi
