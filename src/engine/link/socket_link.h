#pragma once

#include <list>

#include "engine/link/connection.h"
#include "engine/link/event_queue.h"
#include "engine/link/finder.h"

namespace ruxi {

struct SocketLinkOptions {
    NearbyDevice self;
    std::string group = "all";  // copies see only their own
    Reach reach = Reach::machine;
    // What a new window is started with, beside what the link adds. Nothing: there are none.
    std::optional<std::vector<std::string>> windowArguments;
};

// The link between real copies: TCP, and multicast for finding. Nothing is enciphered.
class SocketLink : public DeviceLink {
  public:
    explicit SocketLink(SocketLinkOptions options);

    // On which it takes calls; 0 when it takes none.
    std::uint16_t port() const { return listener_ ? listener_->port() : 0; }
    // Tells where a copy on this machine takes calls, so that it need not be searched for.
    void introduce(const std::string& deviceId, std::uint16_t port);

    const std::string& id() const override { return options_.self.id; }
    void setReach(Reach reach) override;
    void search(bool isOn) override { finder_.search(isOn); }
    std::vector<NearbyDevice> devices() const override { return finder_.devices(); }
    void befriend(const std::string& deviceId) override { finder_.befriend(deviceId); }
    void connect(const std::string& deviceId) override;
    bool isConnected(const std::string& deviceId) const override;
    void send(const std::string& deviceId, LinkMessage message) override;
    void disconnect(const std::string& deviceId) override;
    std::vector<std::string> serve() override;
    std::vector<LinkEvent> takeEvents() override { return events_.take(); }
    bool canOpenWindow() const override { return options_.windowArguments && listener_; }
    bool openWindow(const std::string& deviceId, const std::string& bytes) override;

  private:
    struct Peer {
        enum class State {
            dialling,  // waits for their hello
            calling,   // they called; waits for their hello, or for their id to be free
            standing,
            leaving,  // we disconnected
            gone,
        };
        State state;
        Connection connection;
        double since;    // of its state
        std::string id;  // of the device; empty until a caller has said hello
        std::uint16_t port = 0;
        std::vector<LinkMessage> early;  // sent while dialling
        std::size_t earlyWeight = 0;
        bool isWanted = false;  // we dialled, or have sent something
    };
    using State = Peer::State;

    void open();
    Greeting greeting() const { return {Greeting::Kind::hello, options_.group, options_.self, port()}; }
    Peer* find(const std::string& deviceId, State state);
    Peer* linkTo(const std::string& deviceId);
    std::size_t countOf(State state) const;
    bool makeRoom();
    void dropOldest(State state);

    void takeCalls();
    bool readHello(Peer& peer);
    void serveDialling(Peer& peer);
    void serveCalling(Peer& peer);
    void serveStanding(Peer& peer, std::vector<std::string>& asking);
    void establish(Peer& peer);
    void end(Peer& peer);

    SocketLinkOptions options_;
    net::Sockets sockets_;
    std::unique_ptr<net::Listener> listener_;
    Finder finder_{sockets_};
    std::list<Peer> peers_;  // oldest first
    LinkEventQueue events_;
};

}  // namespace ruxi
