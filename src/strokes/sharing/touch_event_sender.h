#pragma once

#include <functional>
#include <set>
#include <string>

#include "engine/base/signal.h"
#include "strokes/records/remote_touch.h"

namespace ruxi {

// A message that tells another device of one phase of a finger; with a brush it
// tells of the layer too.
std::string encodeTouch(const RemoteTouch& touch);

// Sends the fingers of this screen to other devices while they draw, every third
// tick all that happened since; sooner when that would be more than recordsOf() takes
// at once. What happens while there is no other device is not kept.
class TouchEventSender {
  public:
    using Send = std::function<void(const std::string& deviceId, const std::string& batch)>;
    explicit TouchEventSender(Send send) : send_(std::move(send)) {}
    TouchEventSender(const TouchEventSender&) = delete;

    void start();
    void addEvent(const RemoteTouch& touch);
    void setTargetDeviceId(const std::string& id);
    void removeTargetDeviceId(const std::string& id) { targets_.erase(id); }
    // Sends what waits, now: before a signal or a snapshot, which must not overtake it.
    void flush();
    // Ends it. What waits is not sent.
    void clearSelf();

  private:
    Send send_;
    std::set<std::string> targets_;
    std::string queue_;  // messages with ";" between them
    int records_ = 0;    // in the queue
    int count_ = 0;
    Subscription everyTick_;
};

}  // namespace ruxi
