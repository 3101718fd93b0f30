#include "engine/link/memory_link.h"

#include <utility>

namespace ruxi {

MemoryLink::MemoryLink(std::string id) : self_{std::move(id)}, ends_(std::make_shared<Ends>()) {
    ends_->emplace(self_.id, this);
}

MemoryLink::MemoryLink(std::string id, const MemoryLink& neighbour, DeviceType type)
    : self_{std::move(id), type}, ends_(neighbour.ends_) {
    ends_->emplace(self_.id, this);
}

MemoryLink::~MemoryLink() {
    for (const std::string& other : std::set(links_)) MemoryLink::disconnect(other);
    ends_->erase(self_.id);
}

std::vector<NearbyDevice> MemoryLink::devices() const {
    std::vector<NearbyDevice> found;
    for (const auto& [id, end] : *ends_)
        if (isSearching_ && end != this) found.push_back(end->self_);
    return found;
}

void MemoryLink::connect(const std::string& deviceId) {
    if (isConnected(deviceId)) return;
    const auto other = ends_->find(deviceId);
    if (other == ends_->end() || other->second == this)
        return events_.push({LinkEvent::Kind::failed, deviceId});
    links_.insert(deviceId);
    events_.push({LinkEvent::Kind::connected, deviceId});
    other->second->links_.insert(id());
    other->second->events_.push({LinkEvent::Kind::connected, id()});
}

void MemoryLink::send(const std::string& deviceId, LinkMessage message) {
    connect(deviceId);
    if (!isConnected(deviceId)) return;
    MemoryLink& other = *ends_->at(deviceId);
    if (message.isSceneRequest()) other.asking_.push_back(id());
    other.events_.push({LinkEvent::Kind::message, id(), std::move(message)});
}

void MemoryLink::disconnect(const std::string& deviceId) {
    events_.drop(deviceId);
    if (!links_.erase(deviceId)) return;
    MemoryLink& other = *ends_->at(deviceId);
    other.links_.erase(id());
    other.events_.push({LinkEvent::Kind::lost, id()});
}

std::vector<std::string> MemoryLink::serve() {
    return std::exchange(asking_, {});
}

}  // namespace ruxi
