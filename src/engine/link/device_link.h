#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/link/reach.h"

namespace ruxi {

// Who a device is. Each copy makes up an id for itself and tells it to everybody, so anybody can
// call under it. An id therefore belongs to its address, and the two together name a device
// here: "k3x" on this machine, whichever of its addresses it uses, and "k3x@192.168.1.7" anywhere
// else. What was listed, remembered or played with at one address is never reached at another, and
// who calls under its id from there is somebody else. So is a device that has moved: it can ask,
// and is listed anew.
std::string_view ownIdOf(std::string_view deviceId);    // what the device calls itself
std::string_view addressOf(std::string_view deviceId);  // empty for this machine

enum class DeviceType { pad, tv };

struct NearbyDevice {
    std::string id;
    DeviceType type = DeviceType::pad;
    bool operator==(const NearbyDevice&) const = default;
};

// The numbers are those on the wire.
enum class Command : std::uint16_t {
    greeting = 0,  // the link's own; never delivered
    touches = 1,
    gotoScene = 8000,
    gotoSceneWithBytes = 8001,
    bytes = 8200,
    bytesAsync = 8201,
    signal = 9999,
};

struct LinkMessage {
    static constexpr std::size_t longestText = 1 << 20, mostBytes = 8 << 20;

    Command command = Command::signal;
    std::string data, bytes;

    // What it costs to keep, also when it is empty.
    std::size_t weight() const { return sizeof(LinkMessage) + data.size() + bytes.size(); }
    bool isSceneRequest() const {
        return command == Command::gotoScene || command == Command::gotoSceneWithBytes;
    }
    bool operator==(const LinkMessage&) const = default;
};

struct LinkEvent {
    enum class Kind {
        connected,  // also when the other side called
        failed,     // no link came about
        message,
        lost,  // closed by the other side, or broken; never after an own disconnect
    };
    Kind kind;
    std::string deviceId;  // set by the link, never taken from a message
    LinkMessage message;
};

// Finds other running copies of the program and carries messages to them. Links work
// both ways. All that is sent to a device arrives in order, each message whole or not at
// all, and the events of a device stay in order across an end and a new beginning.
// Nothing here blocks or calls back: the owner polls.
class DeviceLink {
  public:
    static constexpr std::size_t mostLinks = 8;
    // Bytes that may wait for one device to be sent, and as many that may wait to be taken.
    static constexpr std::size_t longestQueue = 2 * LinkMessage::mostBytes;
    static constexpr double connectTime = 8000;  // ms on the engine's clock

    virtual ~DeviceLink() = default;

    virtual const std::string& id() const = 0;  // what this copy calls itself
    // Links that lie outside of the new reach are lost.
    virtual void setReach(Reach reach) = 0;

    // Others are asked for only while this is on. Silent ones drop off the list.
    virtual void search(bool isOn) = 0;
    virtual std::vector<NearbyDevice> devices() const = 0;

    // Whoever answers from that device's address stays in the list, however many others answer.
    virtual void befriend(const std::string& /*deviceId*/) {}

    // Unless the link stands already, one `connected` or `failed` follows within
    // connectTime. The device must have been found, or have called, earlier in this run.
    virtual void connect(const std::string& deviceId) = 0;
    virtual bool isConnected(const std::string& deviceId) const = 0;
    // Connects first where that is needed. A message that is too large, or a device that
    // does not read, loses the link.
    virtual void send(const std::string& deviceId, LinkMessage message) = 0;
    // What was sent before still arrives; what was not taken yet is dropped.
    virtual void disconnect(const std::string& deviceId) = 0;

    // Moves bytes. Returns the devices that have just asked to open a screen.
    virtual std::vector<std::string> serve() = 0;
    // A bounded number for each device, so that a flood cannot stall a tick.
    virtual std::vector<LinkEvent> takeEvents() = 0;

    // Starts another copy on this machine under that id, which can call this one and is
    // handed the bytes. False when it cannot be started.
    virtual bool canOpenWindow() const { return false; }
    virtual bool openWindow(const std::string& /*deviceId*/, const std::string& /*bytes*/) { return false; }
};

// From the system's entropy: copies with one seed must still differ.
std::string newDeviceId();

}  // namespace ruxi
