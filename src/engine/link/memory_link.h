#pragma once

#include <memory>
#include <set>

#include "engine/link/event_queue.h"

namespace ruxi {

// A link without sockets, for tests and measurements that play the far end themselves:
//
//     auto near = std::make_unique<MemoryLink>("near");
//     MemoryLink far("far", *near), tv("tv", *near, DeviceType::tv);
//
// What is sent can be taken at once. An end that is destroyed is lost to the others.
class MemoryLink : public DeviceLink {
  public:
    explicit MemoryLink(std::string id);
    MemoryLink(std::string id, const MemoryLink& neighbour, DeviceType type = DeviceType::pad);
    MemoryLink(const MemoryLink&) = delete;
    ~MemoryLink() override;

    Reach reach() const { return reach_; }

    const std::string& id() const override { return self_.id; }
    void setReach(Reach reach) override { reach_ = reach; }
    void search(bool isOn) override { isSearching_ = isOn; }
    std::vector<NearbyDevice> devices() const override;
    void connect(const std::string& deviceId) override;
    bool isConnected(const std::string& deviceId) const override { return links_.contains(deviceId); }
    void send(const std::string& deviceId, LinkMessage message) override;
    void disconnect(const std::string& deviceId) override;
    std::vector<std::string> serve() override;
    std::vector<LinkEvent> takeEvents() override { return events_.take(); }

  private:
    using Ends = std::map<std::string, MemoryLink*>;

    NearbyDevice self_;
    std::shared_ptr<Ends> ends_;
    std::set<std::string> links_;
    std::vector<std::string> asking_;
    LinkEventQueue events_;
    Reach reach_ = Reach::machine;
    bool isSearching_ = false;
};

}  // namespace ruxi
