#pragma once

#include <deque>
#include <map>

#include "engine/link/device_link.h"

namespace ruxi {

// The events of a link that nobody has taken yet, in order for each device.
class LinkEventQueue {
  public:
    void push(LinkEvent event);
    void drop(const std::string& deviceId);
    // The first few of each device.
    std::vector<LinkEvent> take();

    // Whether nothing more may be read from this device for now: it, or all devices together, fill the queue.
    // Events of links that have ended still take their room.
    bool isFull(const std::string& deviceId) const;

  private:
    struct Waiting {
        std::deque<LinkEvent> events;
        std::size_t weight = 0;
    };
    std::map<std::string, Waiting> waiting_;
    std::size_t weight_ = 0;  // of all
};

}  // namespace ruxi
