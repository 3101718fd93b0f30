/*
 * Passes events and requests between the program and a device link. The polling begun in open()
 * drives the link; in a tick, tick() sorts new events into one queue per device in kept_, and
 * deliverKept() empties the queues into the listeners or signals. A held or postponed queue waits,
 * with its order unchanged. Outgoing messages share send(), which connects nothing itself and
 * leaves that to the link.
 */
#include "lib/link/bridge.h"

#include <algorithm>
#include <utility>

#include "engine/device/pollers.h"
#include "engine/files/folders.h"
#include "lib/config/app.h"
#include "lib/system/logger.h"

namespace ruxi {

Bridge& bridge() {
    static Bridge* const instance = new Bridge;  // screens may still call it at the program's end
    return *instance;
}

void Bridge::open(std::unique_ptr<DeviceLink> link) {
    link_ = std::move(link);
    // serve() runs at every poll, but events are delivered only in a tick. At other polls the ids
    // it returns are announced through requestWaits.
    polling_ = pollers().subscribe([this](Poll when) {
        const std::vector<std::string> asking = link_->serve();
        if (when == Poll::tick) return tick();
        for (const std::string& deviceId : asking) requestWaits.emit(deviceId);
    });
}

void Bridge::close() {
    // The polling goes first, because its callback uses link_ without a check. Listeners and
    // friends stay for a later open().
    polling_.reset();
    link_.reset();
    kept_.clear();
    promised_.clear();
}

// The queue must not be empty. The weight is lowered by what leaves, so that it stays the sum over
// the events still queued.
LinkEvent Bridge::Kept::take() {
    LinkEvent event = std::move(events.front());
    events.pop_front();
    weight -= event.message.weight();
    return event;
}

bool Bridge::Kept::dropEndedLink() {
    // Without this check the loop below would run past the end of a queue that has no loss in it.
    // With message, lost, connected, message, the last two remain: they belong to the newer link.
    if (std::ranges::count(events, LinkEvent::Kind::lost, &LinkEvent::kind) == 0) return false;
    while (take().kind != LinkEvent::Kind::lost) continue;
    isHeld = false;
    return true;
}

std::vector<RemoteDevice> Bridge::getRemoteDevices() const {
    if (app().pf.isSimulator) return {{"test", "none"}};
    std::vector<RemoteDevice> found;
    if (link_)
        for (const NearbyDevice& device : link_->devices())
            found.push_back({std::string(ownIdOf(device.id)), device.id});
    return found;
}

std::optional<std::string> pathForFile(const std::string& file, std::string_view dir) {
    constexpr std::pair<std::string_view, Folder> folders[] = {{"documents", Folder::documents},
                                                               {"resource", Folder::resource},
                                                               {"temporary", Folder::temporary},
                                                               {"caches", Folder::caches}};
    // An unknown folder name gives nothing, just as a refused path does.
    const auto found = std::ranges::find(folders, dir, &std::pair<std::string_view, Folder>::first);
    return found == std::end(folders) ? std::nullopt : fullPath(file, found->second);
}

// --- Hearing

Subscription Bridge::listenTo(const std::string& deviceId, DeviceListener listener) {
    // Clears out lists whose subscribers have all gone, so the map does not grow with each device
    // ever heard.
    std::erase_if(listeners_, [](const auto& entry) { return entry.second.isEmpty(); });
    return listeners_[deviceId].subscribe(std::move(listener));
}

void Bridge::release(const std::string& deviceId) {
    if (const auto kept = kept_.find(deviceId); kept != kept_.end()) kept->second.isHeld = false;
}

bool Bridge::isHolding() const {
    return std::ranges::any_of(kept_, [](const auto& entry) { return entry.second.isHeld; });
}

// A listener can call this during a delivery, as the device's entry is erased only once its queue
// is found empty. If nothing else is queued, the mark goes with the entry.
void Bridge::postpone(const std::string& deviceId) {
    if (const auto kept = kept_.find(deviceId); kept != kept_.end()) kept->second.isPostponed = true;
}

// Every event passes through its device's queue: a listener may hold or disconnect the
// device between two of them.
void Bridge::tick() {
    for (LinkEvent& event : link_->takeEvents()) keep(std::move(event));
    // The ids are copied, since a listener may add or erase entries of kept_ while events are
    // being delivered.
    std::vector<std::string> senders;
    for (const auto& [deviceId, kept] : kept_) senders.push_back(deviceId);
    for (const std::string& deviceId : senders) deliverKept(deviceId);
}

void Bridge::keep(LinkEvent event) {
    Kept& kept = kept_[event.deviceId];
    kept.weight += event.message.weight();
    // A held queue could otherwise grow without end. Past twice the link's longest queue the
    // device is disconnected and everything kept gives way to a single loss, which listeners hear
    // in its turn. The hold itself stays, so even the loss waits for release().
    if (kept.weight > 2 * DeviceLink::longestQueue) {
        link_->disconnect(event.deviceId);
        event = {LinkEvent::Kind::lost, event.deviceId};
        kept.events.clear();
        kept.weight = event.message.weight();
    }
    kept.events.push_back(std::move(event));
}

void Bridge::deliverKept(const std::string& deviceId) {
    for (;;) {
        // Looked up anew in each round, because the last delivery may have erased the entry or put
        // a hold on it.
        const auto kept = kept_.find(deviceId);
        if (kept == kept_.end() || kept->second.isHeld) return;
        if (kept->second.events.empty()) break;
        // Clears the mark while stopping, so the wait lasts until the next tick and no longer.
        if (std::exchange(kept->second.isPostponed, false)) return;
        // The event leaves the queue before it is delivered, so a listener that disconnects the
        // device does not destroy it.
        deliver(kept->second.take());
    }
    kept_.erase(deviceId);
}

void Bridge::deliver(const LinkEvent& event) {
    const std::string& deviceId = event.deviceId;
    const LinkMessage& message = event.message;
    if (event.kind == LinkEvent::Kind::connected) return Log.debug("CONNECTED " + deviceId);
    if (event.kind != LinkEvent::Kind::message) {
        Log.debug("DISCONNECTED " + deviceId);
        // While the loss is told, disconnectRemoteDevice() ignores this device. A listener that
        // tidies up would otherwise end a newer link and drop its queued events.
        losing_ = deviceId;
        tell(deviceId, [](const DeviceListener& listener) { listener.onLost(); });
        deviceLost.emit(deviceId);
        return losing_.clear();
    }
    // Needs no listener for the device: whoever asks for a screen may be unknown here.
    if (message.isSceneRequest()) return sceneRequested.emit(deviceId, message.data, message.bytes);
    const bool isHeard = tell(deviceId, [&](const DeviceListener& listener) {
        if (message.command == Command::touches)
            listener.onTouches(message.data);
        else
            listener.onSignal(message.data, message.bytes);
    });
    // A stranger, or somebody who takes us for a partner still: it must not wait in vain.
    if (!isHeard) disconnectIfUnused(deviceId);
}

// Returns whether anybody was listening when the call began, even if a listener unsubscribes
// during it.
bool Bridge::tell(const std::string& deviceId, const std::function<void(const DeviceListener&)>& call) {
    const auto found = listeners_.find(deviceId);
    if (found == listeners_.end() || found->second.isEmpty()) return false;
    found->second.any([&](const DeviceListener& listener) {
        guarded([&] { call(listener); });
        return false;
    });
    return true;
}

void Bridge::befriend(const std::string& deviceId) {
    // Remembered even without a link. friends_ starts out with the empty address, so a device
    // without an address is no stranger from the outset.
    friends_.emplace(addressOf(deviceId));
    if (link_) link_->befriend(deviceId);
}

// --- Requests

void Bridge::send(const std::string& deviceId, LinkMessage message) {
    // An empty id stands for no partner, and the message is dropped.
    if (link_ && !deviceId.empty()) link_->send(deviceId, std::move(message));
}

void Bridge::sendTouchEventToRemote(const std::string& deviceId, std::string batch) {
    send(deviceId, {Command::touches, std::move(batch)});
}

void Bridge::sendCommonEventToRemote(const std::string& deviceId, std::string signal) {
    send(deviceId, {Command::signal, std::move(signal)});
}

void Bridge::sendRemoteBytesDataSync(const std::string& deviceId, std::string tag, std::string bytes) {
    send(deviceId, {Command::bytes, std::move(tag), std::move(bytes)});
}

void Bridge::sendRemoteBytesDataAsync(const std::string& deviceId, std::string tag, std::string bytes) {
    send(deviceId, {Command::bytesAsync, std::move(tag), std::move(bytes)});
}

void Bridge::remoteGotoScene(const std::string& deviceId, std::string request, std::string bytes) {
    // Chosen before the bytes are moved away, since it depends on whether there are any.
    const Command command = bytes.empty() ? Command::gotoScene : Command::gotoSceneWithBytes;
    send(deviceId, {command, std::move(request), std::move(bytes)});
}

void Bridge::disconnectRemoteDevice(const std::string& deviceId) {
    if (deviceId == losing_) return;
    // If a loss is still queued, the link the caller means has ended already. Only the events up
    // to that loss are dropped, and what has come since stays.
    if (const auto kept = kept_.find(deviceId); kept != kept_.end() && kept->second.dropEndedLink()) return;
    if (link_) link_->disconnect(deviceId);
    // Drops the undelivered events and any hold as well.
    kept_.erase(deviceId);
}

void Bridge::disconnectIfUnused(const std::string& deviceId) {
    const auto listeners = listeners_.find(deviceId);
    const auto kept = kept_.find(deviceId);
    const bool isUsed = (listeners != listeners_.end() && !listeners->second.isEmpty()) ||
                        (kept != kept_.end() && kept->second.isHeld) || deviceId == app().config.tvConnected;
    if (!isUsed) disconnectRemoteDevice(deviceId);
}

bool Bridge::startAbility(const std::string& deviceId, const std::string& continuation) {
    if (!link_ || !isPromised(deviceId)) return false;
    // Takes the promised id away, so one promise opens no more than one window.
    return link_->openWindow(std::exchange(promised_, {}), continuation);
}

}  // namespace ruxi
