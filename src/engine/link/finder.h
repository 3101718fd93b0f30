#pragma once

#include <map>
#include <set>

#include "engine/link/sockets.h"
#include "engine/link/wire.h"

namespace ruxi {

// Finds the other copies of a group by multicast, and remembers where they take calls.
// A copy asks only while it searches; the others answer it directly, and are silent otherwise.
class Finder {
  public:
    explicit Finder(net::Sockets& sockets) : sockets_(sockets) {}

    // Closes its sockets and opens those for this reach. Addresses stay remembered.
    void open(Reach reach, Greeting self);
    void serve();

    void search(bool isOn);
    std::vector<NearbyDevice> devices() const;
    void befriend(const std::string& deviceId) { friends_.emplace(addressOf(deviceId)); }

    bool isInReach(net::Address address) const;
    // The device that calls itself so there.
    std::string deviceAt(net::Address address, const std::string& ownId) const;
    // Notes the port on which a device takes calls.
    void remember(const std::string& deviceId, std::uint16_t port);
    std::optional<net::Endpoint> endpointOf(const std::string& deviceId) const;

  private:
    struct Known {
        std::uint16_t port = 0;
        DeviceType type = DeviceType::pad;
        double heardAt = 0;
        bool isListed = false;  // it has answered during the current search
    };

    // Each subnet has a socket of its own, which goes with it: one for all would soon have joined as
    // many as it may.
    struct Ear {
        net::Subnet subnet;
        std::unique_ptr<net::DatagramSocket> socket;
    };

    void joinSubnets();
    void listenIn(const net::Subnet& subnet);
    void ask();
    void read(net::DatagramSocket& socket);
    void list(const NearbyDevice& device, std::uint16_t port);
    void makeRoomFor(const std::string& deviceId);
    bool isFriend(const std::string& deviceId) const { return friends_.contains(addressOf(deviceId)); }
    std::string greeting(Greeting::Kind kind) const;

    net::Sockets& sockets_;
    Reach reach_ = Reach::off;
    Greeting self_;
    std::vector<net::Subnet> subnets_;
    std::unique_ptr<net::DatagramSocket> ownSocket_;
    std::vector<Ear> ears_;
    std::map<std::string, Known> known_;
    std::set<std::string, std::less<>> friends_{""};  // their addresses, and this machine
    bool isSearching_ = false;
    double nextQuestion_ = 0, nextJoin_ = 0;
};

}  // namespace ruxi
