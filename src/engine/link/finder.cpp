#include "engine/link/finder.h"

#include <algorithm>

#include "engine/base/error.h"
#include "engine/time/clock.h"

namespace ruxi {

namespace {

constexpr net::Endpoint multicastGroup{0xefff5258, 28258};  // 239.255.82.88
constexpr double questionInterval = 500, silenceTime = 3000;
constexpr double joinInterval = 5000;  // a cable may be plugged in later
constexpr int mostDatagramsAtOnce = 64;
constexpr std::size_t mostKnown = 256;
// Anybody can make up ids. From one address, other than this machine's, so many are believed to have a
// window, and so many more may call.
constexpr std::ptrdiff_t mostListedTogether = 4, mostKnownTogether = 16;

bool isTogether(std::string_view one, std::string_view other) {
    return !addressOf(one).empty() && addressOf(one) == addressOf(other);
}

}  // namespace

void Finder::open(Reach reach, Greeting self) {
    reach_ = reach;
    self_ = std::move(self);
    subnets_.clear();
    ears_.clear();
    ownSocket_.reset();
    if (reach == Reach::off) return;
    ownSocket_ = sockets_.bind({reach == Reach::machine ? net::loopbackAddress : net::anyAddress});
    joinSubnets();
    if (!ownSocket_ || ears_.empty()) logLine("no socket for finding other devices can be opened");
}

void Finder::joinSubnets() {
    nextJoin_ = engineTime() + joinInterval;
    subnets_ = reach_ == Reach::network ? net::ownSubnets()
                                        : std::vector<net::Subnet>{{net::loopbackAddress, 0xff000000}};
    std::erase_if(ears_, [&](const Ear& ear) { return std::ranges::count(subnets_, ear.subnet) == 0; });
    for (const net::Subnet& subnet : subnets_)
        if (std::ranges::count(ears_, subnet, &Ear::subnet) == 0) listenIn(subnet);
}

void Finder::listenIn(const net::Subnet& subnet) {
    std::unique_ptr<net::DatagramSocket> socket =
        sockets_.bindGroup(multicastGroup, reach_ == Reach::machine);
    if (socket && socket->join(multicastGroup.address, subnet.own))
        ears_.push_back({subnet, std::move(socket)});
}

bool Finder::isInReach(net::Address address) const {
    return std::ranges::any_of(subnets_, [&](const net::Subnet& subnet) { return subnet.contains(address); });
}

std::string Finder::deviceAt(net::Address address, const std::string& ownId) const {
    const bool isHere = std::ranges::count(subnets_, address, &net::Subnet::own) > 0;
    return isHere ? ownId : ownId + "@" + net::textOf(address);
}

void Finder::serve() {
    if (!ownSocket_) return;
    if (reach_ == Reach::network && engineTime() >= nextJoin_) joinSubnets();
    for (const Ear& ear : ears_) read(*ear.socket);
    read(*ownSocket_);
    if (isSearching_ && engineTime() >= nextQuestion_) ask();
}

void Finder::search(bool isOn) {
    isSearching_ = isOn;
    nextQuestion_ = 0;
    for (auto& [id, known] : known_) known.isListed = false;
}

std::string Finder::greeting(Greeting::Kind kind) const {
    Greeting greeting = self_;
    greeting.kind = kind;
    return encodeGreeting(greeting);
}

void Finder::ask() {
    nextQuestion_ = engineTime() + questionInterval;
    for (auto& [id, known] : known_)
        if (engineTime() - known.heardAt > silenceTime) known.isListed = false;
    for (const net::Subnet& subnet : subnets_)
        ownSocket_->multicast(multicastGroup, subnet.own, greeting(Greeting::Kind::question));
}

void Finder::read(net::DatagramSocket& socket) {
    for (int i = 0; i < mostDatagramsAtOnce; ++i) {
        const std::optional<net::Datagram> datagram = socket.receive();
        if (!datagram) return;
        const std::optional<Greeting> other = readGreeting(datagram->bytes);
        if (!other || !isInReach(datagram->from.address)) continue;
        if (other->group != self_.group || other->device.id == self_.device.id) continue;
        if (other->kind == Greeting::Kind::question)
            ownSocket_->send(datagram->from, greeting(Greeting::Kind::answer));
        else if (other->kind == Greeting::Kind::answer && isSearching_)
            list({deviceAt(datagram->from.address, other->device.id), other->device.type}, other->port);
    }
}

// Of all that call themselves the same, only a friend, or who answered first: they would have one picture.
void Finder::list(const NearbyDevice& device, std::uint16_t port) {
    std::ptrdiff_t neighbours = 0;
    for (auto& [id, known] : known_) {
        if (!known.isListed) continue;
        if (ownIdOf(id) == ownIdOf(device.id) && (id != device.id || known.port != port)) {
            if (isFriend(id) || !isFriend(device.id)) return;
            known.isListed = false;
        }
        neighbours += id != device.id && isTogether(id, device.id);
    }
    if (neighbours >= mostListedTogether) return;
    remember(device.id, port);
    Known& known = known_.at(device.id);
    known.type = device.type;
    known.isListed = true;
}

std::vector<NearbyDevice> Finder::devices() const {
    std::vector<NearbyDevice> listed;
    for (const auto& [id, known] : known_)
        if (known.isListed && isInReach(endpointOf(id)->address)) listed.push_back({id, known.type});
    return listed;
}

void Finder::remember(const std::string& deviceId, std::uint16_t port) {
    if (!known_.contains(deviceId)) makeRoomFor(deviceId);
    Known& known = known_[deviceId];
    known.port = port;
    known.heardAt = engineTime();
}

// An address that has had its share pushes out nobody but its own, and nobody pushes out a friend.
void Finder::makeRoomFor(const std::string& deviceId) {
    const auto isNeighbour = [&](const auto& entry) { return isTogether(entry.first, deviceId); };
    const bool hasShare = std::ranges::count_if(known_, isNeighbour) >= mostKnownTogether;
    if (!hasShare && known_.size() < mostKnown) return;
    const auto age = [&](const auto& entry) {
        return std::tuple(hasShare && !isNeighbour(entry), isFriend(entry.first), entry.second.heardAt);
    };
    known_.erase(std::ranges::min_element(known_, {}, age));
}

std::optional<net::Endpoint> Finder::endpointOf(const std::string& deviceId) const {
    const auto found = known_.find(deviceId);
    if (found == known_.end()) return std::nullopt;
    const std::string_view address = addressOf(deviceId);
    return net::Endpoint{address.empty() ? net::loopbackAddress : net::readAddress(address).value(),
                         found->second.port};
}

}  // namespace ruxi
