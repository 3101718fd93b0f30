/*
 * Wraps Linux TCP and UDP sockets for a caller that polls. Each socket is made non-blocking by
 * prepare() before it is used. Reads go on until one finds nothing; then Readiness marks the
 * socket as idle and leaves a wait with the io_context, and Sockets::poll() runs the handlers that
 * mark it ready again. So without regular calls of poll() an idle socket stays idle for ever.
 * Errors become empty results or an ended stream, not exceptions.
 */
#include "engine/link/sockets.h"

#include <fcntl.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <array>
#include <asio/io_context.hpp>
#include <asio/ip/multicast.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/ip/udp.hpp>

namespace ruxi::net {

namespace {

using asio::ip::address_v4;
using asio::ip::tcp;
using asio::ip::udp;

template <class Socket>
void setOption(Socket& socket, int level, int name, int value) {
    setsockopt(socket.native_handle(), level, name, &value, sizeof value);
}

// Whether it worked. A program that we start must not inherit the socket.
template <class Socket>
bool prepare(Socket& socket) {
    std::error_code error;
    // An accepted socket comes here open already; the others are opened now, as IPv4.
    if (!socket.is_open()) socket.open(Socket::protocol_type::v4(), error);
    // Must come before dial(), whose connect() would otherwise wait for the answer.
    if (!error) socket.non_blocking(true, error);
    return !error && fcntl(socket.native_handle(), F_SETFD, FD_CLOEXEC) == 0;
}

template <class Socket>
bool bindTo(Socket& socket, Endpoint at) {
    std::error_code error;
    socket.bind({address_v4(at.address), at.port}, error);
    return !error;
}

// How long a stream lives without any answer, in ms. It is to outlive 10 s without a network, but the kernel
// doubles its pause after each try, and the last one may have failed just before the network came back.
constexpr int longestSilence = 22'000;

// Remembers that a socket had nothing, until the next poll that says otherwise.
class Readiness {
  public:
    bool isReady() const { return *isReady_; }
    template <class Socket>
    void await(Socket& socket, asio::socket_base::wait_type what = asio::socket_base::wait_read) {
        *isReady_ = false;
        // The error code is ignored: a wait that ends with an error sets the flag too, so that the
        // next read asks the system itself.
        socket.async_wait(what, [isReady = isReady_](std::error_code) { *isReady = true; });
    }

  private:
    std::shared_ptr<bool> isReady_ = std::make_shared<bool>(true);  // the handler may outlive the socket
};

class TcpStream : public Stream {
  public:
    TcpStream(tcp::socket socket, Address remote) : socket_(std::move(socket)), remote_(remote) {
        hasEnded_ = !prepare(socket_);
        if (hasEnded_) return;
        setOption(socket_, IPPROTO_TCP, TCP_NODELAY, 1);
        setOption(socket_, SOL_SOCKET, SO_KEEPALIVE, 1);
        // A silent peer is probed after 4 s and then every 2 s. TCP_USER_TIMEOUT takes the place
        // of a limit on the number of probes, and also bounds how long sent bytes may stay
        // unacknowledged.
        setOption(socket_, IPPROTO_TCP, TCP_KEEPIDLE, 4);  // seconds
        setOption(socket_, IPPROTO_TCP, TCP_KEEPINTVL, 2);
        setOption(socket_, IPPROTO_TCP, TCP_USER_TIMEOUT, longestSilence);
    }

    // Until the call is answered, reading and writing would block; then they tell of a failure.
    void dial(std::uint16_t port) {
        const tcp::endpoint to(address_v4(remote_), port);
        if (::connect(socket_.native_handle(), to.data(), static_cast<socklen_t>(to.size())) != 0 &&
            errno != EINPROGRESS)
            hasEnded_ = true;
    }

    std::string_view read() override {
        static std::array<char, 1 << 16> buffer;
        if (hasEnded_ || !readable_.isReady()) return {};
        std::error_code error;
        const std::size_t count = socket_.read_some(asio::buffer(buffer), error);
        // The flag stays set while bytes keep coming, so read() can be called in a loop until it
        // returns nothing. The end of the stream arrives as an error too, and count is 0 with each
        // error.
        if (error == asio::error::would_block)
            readable_.await(socket_);
        else if (error)
            hasEnded_ = true;
        return {buffer.data(), count};
    }

    // A failure is left for read() to find, after all that arrived before it.
    std::size_t write(std::string_view bytes) override {
        std::error_code error;
        // May take fewer bytes than given, and 0 when the kernel's buffer is full; the caller must
        // keep the rest and offer it again.
        return hasEnded_ ? 0 : socket_.write_some(asio::buffer(bytes), error);
    }

    void finishWriting() override {
        std::error_code error;
        socket_.shutdown(tcp::socket::shutdown_send, error);
    }
    bool hasEnded() const override { return hasEnded_; }
    Address remoteAddress() const override { return remote_; }

  private:
    tcp::socket socket_;
    Address remote_;
    Readiness readable_;
    bool hasEnded_ = false;
};

class TcpListener : public Listener {
  public:
    explicit TcpListener(tcp::acceptor acceptor) : acceptor_(std::move(acceptor)) {}

    std::unique_ptr<Stream> accept() override {
        if (!readable_.isReady()) return nullptr;
        std::error_code error;
        tcp::endpoint from;
        tcp::socket socket = acceptor_.accept(from, error);
        // from is an IPv4 address, since prepare() opened the acceptor as IPv4. The constructor
        // prepares the new socket, and if that fails the stream has ended from the start.
        if (!error) return std::make_unique<TcpStream>(std::move(socket), from.address().to_v4().to_uint());
        readable_.await(acceptor_);
        return nullptr;
    }

    std::uint16_t port() const override {
        std::error_code error;
        return acceptor_.local_endpoint(error).port();
    }

  private:
    tcp::acceptor acceptor_;
    Readiness readable_;
};

class UdpSocket : public DatagramSocket {
  public:
    explicit UdpSocket(udp::socket socket) : socket_(std::move(socket)) {}

    std::optional<Datagram> receive() override {
        if (!readable_.isReady()) return std::nullopt;
        // A longer datagram is cut to 512 bytes. An empty one still counts, and gives a Datagram
        // without bytes.
        std::array<char, 512> buffer;
        std::error_code error;
        udp::endpoint from;
        const std::size_t count = socket_.receive_from(asio::buffer(buffer), from, 0, error);
        if (!error) return Datagram{{from.address().to_v4().to_uint(), from.port()}, {buffer.data(), count}};
        readable_.await(socket_);
        return std::nullopt;
    }

    void send(Endpoint to, std::string_view bytes) override {
        std::error_code error;
        socket_.send_to(asio::buffer(bytes), {address_v4(to.address), to.port}, 0, error);
    }

    void multicast(Endpoint group, Address interface, std::string_view bytes) override {
        std::error_code error;
        // The choice of interface stays with the socket, so it is set anew for each datagram. If
        // that fails nothing is sent, or the datagram would leave through the interface of an
        // earlier call.
        socket_.set_option(asio::ip::multicast::outbound_interface(address_v4(interface)), error);
        // 0 hops keep the datagram on this machine; 1 takes it to the local network, but through
        // no router.
        if (!error) socket_.set_option(asio::ip::multicast::hops(isLoopback(interface) ? 0 : 1), error);
        if (!error) send(group, bytes);
    }

    bool join(Address group, Address interface) override {
        std::error_code error;
        socket_.set_option(asio::ip::multicast::join_group(address_v4(group), address_v4(interface)), error);
        return !error;
    }

  private:
    udp::socket socket_;
    Readiness readable_;
};

Address addressIn(const sockaddr* address) {
    return ntohl(reinterpret_cast<const sockaddr_in*>(address)->sin_addr.s_addr);
}

}  // namespace

std::string textOf(Address address) {
    return address_v4(address).to_string();
}

std::optional<Address> readAddress(std::string_view text) {
    std::error_code error;
    const address_v4 address = asio::ip::make_address_v4(text, error);
    return error ? std::nullopt : std::optional(address.to_uint());
}

// An interface with two addresses gives two entries with the same index. Loopback is in the list
// too, and the list is empty if the system can't tell.
std::vector<Subnet> ownSubnets() {
    std::vector<Subnet> subnets;
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return subnets;
    for (const ifaddrs* each = all; each; each = each->ifa_next) {
        const bool isUsable = (each->ifa_flags & IFF_UP) && !(each->ifa_flags & IFF_POINTOPOINT);
        if (isUsable && each->ifa_addr && each->ifa_netmask && each->ifa_addr->sa_family == AF_INET)
            subnets.push_back(
                {addressIn(each->ifa_addr), addressIn(each->ifa_netmask), if_nametoindex(each->ifa_name)});
    }
    freeifaddrs(all);
    return subnets;
}

struct Sockets::Context {
    asio::io_context io{1};
};

Sockets::Sockets() : context_(std::make_unique<Context>()) {}
Sockets::~Sockets() = default;

void Sockets::poll() {
    // Once it has run out of work the io_context counts as stopped, and without restart() later
    // polls would run no handler.
    context_->io.restart();
    context_->io.poll();
}

// Returns a stream in every case; a call that fails at once shows by hasEnded().
std::unique_ptr<Stream> Sockets::dial(Endpoint to) {
    auto stream = std::make_unique<TcpStream>(tcp::socket(context_->io), to.address);
    stream->dial(to.port);
    return stream;
}

std::unique_ptr<Listener> Sockets::listen(Endpoint at) {
    tcp::acceptor acceptor(context_->io);
    if (!prepare(acceptor) || !bindTo(acceptor, at)) return nullptr;
    std::error_code error;
    acceptor.listen(tcp::acceptor::max_listen_connections, error);
    return error ? nullptr : std::make_unique<TcpListener>(std::move(acceptor));
}

std::unique_ptr<DatagramSocket> Sockets::bind(Endpoint at) {
    udp::socket socket(context_->io);
    if (!prepare(socket) || !bindTo(socket, at)) return nullptr;
    return std::make_unique<UdpSocket>(std::move(socket));
}

std::unique_ptr<DatagramSocket> Sockets::bindGroup(Endpoint group, bool isLoopbackOnly) {
    udp::socket socket(context_->io);
    if (!prepare(socket)) return nullptr;
    // Must be set before bind(), or a second program couldn't take the same port.
    setOption(socket, SOL_SOCKET, SO_REUSEADDR, 1);
    setOption(socket, IPPROTO_IP, IP_MULTICAST_ALL, 0);  // not what other programs have joined
    if (isLoopbackOnly) setsockopt(socket.native_handle(), SOL_SOCKET, SO_BINDTODEVICE, "lo", 2);
    // Bound to the group's address and not to anyAddress, the socket gets no datagrams that are
    // sent to the machine's own address.
    if (!bindTo(socket, group)) return nullptr;
    return std::make_unique<UdpSocket>(std::move(socket));
}

}  // namespace ruxi::net
