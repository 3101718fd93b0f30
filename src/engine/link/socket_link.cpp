#include "engine/link/socket_link.h"

#include <algorithm>
#include <utility>

#include "engine/base/error.h"
#include "engine/link/new_window.h"
#include "engine/time/clock.h"

namespace ruxi {

SocketLink::SocketLink(SocketLinkOptions options) : options_(std::move(options)) {
    open();
}

void SocketLink::open() {
    // The same port again where it can be had: others remember it.
    const std::uint16_t oldPort = port();
    listener_.reset();
    if (options_.reach != Reach::off) {
        const net::Address address =
            options_.reach == Reach::machine ? net::loopbackAddress : net::anyAddress;
        listener_ = sockets_.listen({address, oldPort});
        if (!listener_) listener_ = sockets_.listen({address});
        if (!listener_) logLine("no socket for other devices can be opened");
    }
    finder_.open(listener_ ? options_.reach : Reach::off, greeting());
}

void SocketLink::setReach(Reach reach) {
    if (std::exchange(options_.reach, reach) == reach) return;
    open();
    for (Peer& peer : peers_)
        if (!finder_.isInReach(peer.connection.address())) end(peer);
}

void SocketLink::introduce(const std::string& deviceId, std::uint16_t port) {
    finder_.remember(deviceId, port);
}

bool SocketLink::openWindow(const std::string& deviceId, const std::string& bytes) {
    if (!canOpenWindow()) return false;
    std::vector<std::string> arguments = *options_.windowArguments;
    arguments.insert(arguments.end(),
                     {"--link", nameOf(options_.reach), "--link-group", options_.group, "--device-id",
                      deviceId, "--opened-by", id() + ":" + std::to_string(port())});
    return startCopy(arguments, bytes);
}

// --- Peers

SocketLink::Peer* SocketLink::find(const std::string& deviceId, State state) {
    const auto found = std::ranges::find_if(
        peers_, [&](const Peer& peer) { return peer.state == state && peer.id == deviceId; });
    return found == peers_.end() ? nullptr : &*found;
}

SocketLink::Peer* SocketLink::linkTo(const std::string& deviceId) {
    Peer* const standing = find(deviceId, State::standing);
    return standing ? standing : find(deviceId, State::dialling);
}

std::size_t SocketLink::countOf(State state) const {
    return static_cast<std::size_t>(std::ranges::count(peers_, state, &Peer::state));
}

// Strangers who only sit on a link must not lock a friend out.
bool SocketLink::makeRoom() {
    if (countOf(State::standing) + countOf(State::dialling) < mostLinks) return true;
    const auto idle = std::ranges::find_if(
        peers_, [](const Peer& peer) { return peer.state == State::standing && !peer.isWanted; });
    if (idle != peers_.end()) end(*idle);
    return idle != peers_.end();
}

void SocketLink::dropOldest(State state) {
    if (countOf(state) > mostLinks) end(*std::ranges::find(peers_, state, &Peer::state));
}

void SocketLink::establish(Peer& peer) {
    peer.state = State::standing;
    finder_.remember(peer.id, peer.port);
    events_.push({LinkEvent::Kind::connected, peer.id});
    for (const LinkMessage& message : std::exchange(peer.early, {})) peer.connection.send(message);
}

void SocketLink::end(Peer& peer) {
    const State state = std::exchange(peer.state, State::gone);
    if (state == State::standing) events_.push({LinkEvent::Kind::lost, peer.id});
    if (state == State::dialling) events_.push({LinkEvent::Kind::failed, peer.id});
}

// --- Requests

void SocketLink::connect(const std::string& deviceId) {
    if (Peer* const peer = linkTo(deviceId)) {
        peer->isWanted = true;
        return;
    }
    const std::optional<net::Endpoint> endpoint = finder_.endpointOf(deviceId);
    if (!endpoint || !finder_.isInReach(endpoint->address) || !makeRoom())
        return events_.push({LinkEvent::Kind::failed, deviceId});
    peers_.push_back({.state = State::dialling,
                      .connection = Connection(sockets_.dial(*endpoint)),
                      .since = engineTime(),
                      .id = deviceId,
                      .isWanted = true});
    peers_.back().connection.send({Command::greeting, encodeGreeting(greeting())});
}

bool SocketLink::isConnected(const std::string& deviceId) const {
    return std::ranges::any_of(
        peers_, [&](const Peer& peer) { return peer.state == State::standing && peer.id == deviceId; });
}

void SocketLink::send(const std::string& deviceId, LinkMessage message) {
    connect(deviceId);
    Peer* const peer = linkTo(deviceId);
    if (!peer) return;
    if (peer->state == State::standing) return peer->connection.send(message);
    peer->earlyWeight += message.weight();
    if (peer->earlyWeight > longestQueue) return end(*peer);
    peer->early.push_back(std::move(message));
}

void SocketLink::disconnect(const std::string& deviceId) {
    events_.drop(deviceId);
    Peer* const peer = linkTo(deviceId);
    if (!peer) return;
    if (peer->state == State::dialling) peer->state = State::gone;
    if (peer->state != State::standing) return;
    peer->state = State::leaving;
    peer->since = engineTime();
    peer->connection.linger();
    dropOldest(State::leaving);
}

// --- Serving

std::vector<std::string> SocketLink::serve() {
    std::vector<std::string> asking;
    sockets_.poll();
    finder_.serve();
    takeCalls();
    // Oldest first, so that the end of a device's old link is seen before its new call.
    for (Peer& peer : peers_) {
        if (peer.state == State::dialling) serveDialling(peer);
        if (peer.state == State::calling) serveCalling(peer);
        if (peer.state == State::standing) serveStanding(peer, asking);
        if (peer.state == State::leaving) peer.connection.linger();
        const bool isLate = peer.state != State::standing && engineTime() - peer.since >= connectTime;
        if (isLate || peer.connection.isOver()) end(peer);
    }
    peers_.remove_if([](const Peer& peer) { return peer.state == State::gone; });
    return asking;
}

void SocketLink::takeCalls() {
    for (std::size_t i = 0; listener_ && i < mostLinks; ++i) {
        std::unique_ptr<net::Stream> stream = listener_->accept();
        if (!stream) return;
        if (!finder_.isInReach(stream->remoteAddress())) continue;
        peers_.push_back({State::calling, Connection(std::move(stream)), engineTime()});
        dropOldest(State::calling);
    }
}

bool SocketLink::readHello(Peer& peer) {
    const std::optional<LinkMessage> message = peer.connection.receive();
    if (!message) return false;
    const std::optional<Greeting> hello = readGreeting(message->data);
    if (hello && hello->kind == Greeting::Kind::hello && hello->group == options_.group &&
        hello->device.id != id()) {
        const std::string caller = finder_.deviceAt(peer.connection.address(), hello->device.id);
        if (peer.id.empty() || peer.id == caller) {
            peer.id = caller;
            peer.port = hello->port;
            return true;
        }
    }
    end(peer);
    return false;
}

void SocketLink::serveDialling(Peer& peer) {
    peer.connection.flush();
    if (readHello(peer)) establish(peer);
}

// A caller whose id is in use gets no answer. It may be that device itself, whose old link is
// about to end, or whose call crossed ours; anybody else runs into the time-out.
void SocketLink::serveCalling(Peer& peer) {
    if (peer.id.empty() && !readHello(peer)) return;
    if (peer.connection.receive()) return end(peer);  // a caller says nothing before our hello
    if (peer.connection.isOver() || isConnected(peer.id) || events_.isFull(peer.id)) return;
    if (Peer* const ours = find(peer.id, State::dialling)) {
        // Of two calls that cross, that of the smaller id remains.
        if (id() < ownIdOf(peer.id)) return;
        peer.early = std::move(ours->early);
        peer.isWanted = true;
        ours->state = State::gone;
    }
    if (!makeRoom()) return end(peer);
    peer.connection.send({Command::greeting, encodeGreeting(greeting())});
    establish(peer);
}

void SocketLink::serveStanding(Peer& peer, std::vector<std::string>& asking) {
    constexpr int mostAtOnce = 256;
    // Until a caller is answered it may be anybody, and its drawing must not slow down the child's.
    const int mostReads = peer.isWanted ? Connection::mostReadsAtOnce : 1;
    peer.connection.flush();
    for (int i = 0; i < mostAtOnce && !events_.isFull(peer.id); ++i) {
        std::optional<LinkMessage> message = peer.connection.receive(mostReads);
        if (!message) return;
        if (message->isSceneRequest()) asking.push_back(peer.id);
        events_.push({LinkEvent::Kind::message, peer.id, std::move(*message)});
    }
}

}  // namespace ruxi
