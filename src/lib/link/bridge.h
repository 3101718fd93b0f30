#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <set>

#include "engine/base/signal.h"
#include "engine/link/device_link.h"
#include "lib/system/callback.h"

namespace ruxi {

struct RemoteDevice {
    std::string name, id;  // what it calls itself, and what it is called here
    bool operator==(const RemoteDevice&) const = default;
};

// What one device sends, for one listener.
struct DeviceListener {
    Callback<const std::string&> onTouches;                     // records with ";" between them
    Callback<const std::string&, const std::string&> onSignal;  // a text, or a tag with its bytes
    Callback<> onLost;  // it left, the link broke, or it could not be reached
};

// The program's only road to other devices. Listeners name the device that they hear, so
// nobody hears a stranger; all that a stranger can do is ask for a screen. Events are
// delivered first in a tick. While no link is open, requests do nothing.
class Bridge {
  public:
    // A device asks to open a screen: its id, the request's JSON, the drawing. Unchecked.
    Signal<const std::string&, const std::string&, const std::string&> sceneRequested;
    // Such a request waits while the window is minimised.
    Signal<const std::string&> requestWaits;
    Signal<const std::string&> deviceLost;  // after its own listeners have heard of it

    void open(std::unique_ptr<DeviceLink> link);
    void close();
    DeviceLink* link() const { return link_.get(); }
    std::string getLocalDeviceId() const { return link_ ? link_->id() : ""; }
    // Those nearby, while the link searches. In the simulator it is always one, which does not exist.
    std::vector<RemoteDevice> getRemoteDevices() const;

    [[nodiscard]] Subscription listenTo(const std::string& deviceId, DeviceListener listener);
    // Keeps what the device sends, and its loss: from a yes until the next screen listens.
    void hold(const std::string& deviceId) { kept_[deviceId].isHeld = true; }
    // What was kept is delivered in the next tick.
    void release(const std::string& deviceId);
    bool isHolding() const;
    // Lets the device's other events wait for the next tick. For a listener that has done enough in this one.
    void postpone(const std::string& deviceId);

    // To be called for whoever was played with. In this run it counts as no stranger any more, and neither
    // does who comes from the same address. Devices on this machine never do.
    void befriend(const std::string& deviceId);
    bool isStranger(std::string_view address) const { return !friends_.contains(address); }

    // These send to a device, and connect to it first where that is needed. All arrives in the order in which
    // it was sent.
    void sendTouchEventToRemote(const std::string& deviceId, std::string batch);
    void sendCommonEventToRemote(const std::string& deviceId, std::string signal);
    void sendRemoteBytesDataSync(const std::string& deviceId, std::string tag, std::string bytes);
    void sendRemoteBytesDataAsync(const std::string& deviceId, std::string tag, std::string bytes);
    void remoteGotoScene(const std::string& deviceId, std::string request, std::string bytes);

    // Ends the link. The other device gets all that was sent, and then hears of a loss; listeners here hear
    // nothing. If the link has ended already and the device has called again, the new link stays.
    void disconnectRemoteDevice(const std::string& deviceId);
    // The same, unless the device is listened to, held, or the remembered TV.
    void disconnectIfUnused(const std::string& deviceId);

    // Chooses the id of a window that is not open yet. To reach that device, start it with startAbility().
    std::string promiseWindow() { return promised_ = newDeviceId(); }
    bool isPromised(const std::string& deviceId) const { return deviceId == promised_; }
    bool startAbility(const std::string& deviceId, const std::string& continuation);

  private:
    struct Kept {
        bool isHeld = false, isPostponed = false;
        std::deque<LinkEvent> events;
        std::size_t weight = 0;

        LinkEvent take();
        // Drops the events up to a loss, and the loss. Returns whether there was one.
        bool dropEndedLink();
    };

    void send(const std::string& deviceId, LinkMessage message);
    void tick();
    void keep(LinkEvent event);
    void deliverKept(const std::string& deviceId);
    void deliver(const LinkEvent& event);
    bool tell(const std::string& deviceId, const std::function<void(const DeviceListener&)>& call);

    std::unique_ptr<DeviceLink> link_;
    Subscription polling_;
    std::map<std::string, ListenerList<DeviceListener>> listeners_;
    std::map<std::string, Kept> kept_;
    std::set<std::string, std::less<>> friends_{""};  // addresses
    std::string promised_;
    std::string losing_;  // the device whose loss is being delivered
};

Bridge& bridge();

// Tells the platform, which opens files itself, where one lies in the base folder of that name: "documents",
// "resource", "temporary" or "caches". Nothing for a name that leads out of it. No device may ask.
std::optional<std::string> pathForFile(const std::string& file, std::string_view dir);

}  // namespace ruxi
