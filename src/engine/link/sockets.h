#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// IPv4 sockets that never block and never throw. Asio is behind this header and nowhere
// else. A socket with nothing to read costs no system call of its own.

namespace ruxi::net {

using Address = std::uint32_t;
inline constexpr Address anyAddress = 0, loopbackAddress = 0x7f000001;
inline bool isLoopback(Address address) {
    return address >> 24 == 127;
}

std::string textOf(Address address);  // "192.168.1.7"
std::optional<Address> readAddress(std::string_view text);

struct Endpoint {
    Address address = anyAddress;
    std::uint16_t port = 0;  // 0: the system picks one
    bool operator==(const Endpoint&) const = default;
};

// An address of this machine. Those of tunnels and of interfaces that are down are left out.
struct Subnet {
    Address own, mask;
    unsigned interface = 0;  // has another number when it comes back
    bool contains(Address address) const { return (address & mask) == (own & mask); }
    bool operator==(const Subnet&) const = default;
};
std::vector<Subnet> ownSubnets();

// A TCP connection without delay. It goes on after a network that was gone for 10 s, and
// ends within 25 s of a pulled cable.
class Stream {
  public:
    virtual ~Stream() = default;
    // What has arrived, 64 KB at most; valid until any stream is read again.
    virtual std::string_view read() = 0;
    // Returns how many bytes were taken.
    virtual std::size_t write(std::string_view bytes) = 0;
    virtual void finishWriting() = 0;
    // Closed by the other side and read to the end, broken, or never connected.
    virtual bool hasEnded() const = 0;
    virtual Address remoteAddress() const = 0;
};

class Listener {
  public:
    virtual ~Listener() = default;
    virtual std::unique_ptr<Stream> accept() = 0;  // nothing when nobody calls
    virtual std::uint16_t port() const = 0;
};

struct Datagram {
    Endpoint from;
    std::string bytes;
};

class DatagramSocket {
  public:
    virtual ~DatagramSocket() = default;
    virtual std::optional<Datagram> receive() = 0;
    virtual void send(Endpoint to, std::string_view bytes) = 0;
    // Through the interface with that address, and never past a router.
    virtual void multicast(Endpoint group, Address interface, std::string_view bytes) = 0;
    // Returns whether it worked. A socket can hear 20 interfaces, and those that are gone count.
    virtual bool join(Address group, Address interface) = 0;
};

// Makes sockets, and must outlive them. Nothing where the system refuses one.
class Sockets {
  public:
    Sockets();
    ~Sockets();

    // Learns which sockets have something to read.
    void poll();

    std::unique_ptr<Stream> dial(Endpoint to);
    std::unique_ptr<Listener> listen(Endpoint at);
    std::unique_ptr<DatagramSocket> bind(Endpoint at);
    // Shares its port with other copies, and hears only the interfaces that it joins.
    std::unique_ptr<DatagramSocket> bindGroup(Endpoint group, bool isLoopbackOnly);

  private:
    struct Context;
    std::unique_ptr<Context> context_;
};

}  // namespace ruxi::net
