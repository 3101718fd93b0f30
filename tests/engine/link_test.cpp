/*
 * Tests links between devices over real loopback sockets, and then speech through the mixer. In
 * the link tests each End is one device: tick() serves them in turn and gathers their events,
 * which story() turns into a short text to compare. Peers that break the rules are played by raw
 * streams and by Caller, which write their own frames and can call from a second address. The
 * speech tests tick an engine of their own and measure the samples it plays.
 */
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <numeric>
#include <sstream>
#include <thread>

#include "engine/app/engine.h"
#include "engine/link/socket_link.h"
#include "engine/sound/sound_data.h"
#include "engine/sound/sounds.h"
#include "engine/sound/speech.h"

namespace ruxi {
namespace {

using Kind = LinkEvent::Kind;

// Real sockets on loopback, in a group that no other test sees.
class Links : public testing::Test {
  protected:
    // One device of the test, with all it has been told so far. While it stands still, tick()
    // passes it over: its sockets stay open and the kernel still takes calls for it, but it reads
    // and answers nothing.
    struct End : SocketLink {
        using SocketLink::SocketLink;
        std::vector<LinkEvent> heard;
        bool standsStill = false;

        // "+a" connected, "!a" failed, "-a" lost, and the texts of messages.
        std::string story() const {
            std::string text;
            for (const LinkEvent& event : heard)
                text +=
                    (event.kind == Kind::message ? event.message.data
                                                 : "+!?-"[static_cast<int>(event.kind)] + event.deviceId) +
                    " ";
            return text;
        }
    };

    // Makes a device and introduces it and all others to each other, so that they can call without
    // searching. The reference stays valid when more are added, because a list does not move its
    // elements.
    End& add(const std::string& id, DeviceType type = DeviceType::pad, const std::string& otherGroup = "") {
        End& end = ends.emplace_back(SocketLinkOptions{{id, type}, otherGroup.empty() ? group : otherGroup});
        for (End& other : ends) {
            other.introduce(id, end.port());
            end.introduce(other.id(), other.port());
        }
        return end;
    }

    void tick() {
        engine.tick();
        raw.poll();
        for (End& end : ends) {
            // Skipped before serve(), so it notices neither calls nor time passing.
            if (end.standsStill) continue;
            end.serve();
            for (LinkEvent& event : end.takeEvents()) end.heard.push_back(std::move(event));
        }
    }
    // The pause leaves a busy kernel its time; the links' own time-outs count ticks.
    bool until(const std::function<bool()>& condition, int ticks = 300) {
        // The condition is asked before the first tick and once more at the end, so it may run
        // again after it has been true. One that is never true serves to let a fixed number of
        // ticks go by.
        for (; ticks > 0 && !condition(); --ticks) {
            tick();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return condition();
    }
    void expectStory(const End& end, const std::string& story, int ticks = 300) {
        until([&] { return end.story() == story; }, ticks);
        // One more tick after the story fits, so that an event too many still shows.
        tick();
        EXPECT_EQ(end.story(), story);
    }

    std::string hello(const std::string& id, std::uint16_t port = 1) const {
        return encodeFrame({Command::greeting, encodeGreeting({Greeting::Kind::hello, group, {id}, port})});
    }
    // Calls an End like a foreign program and sends the bytes as they are, without a greeting of
    // its own. The stream belongs to the caller, and the link lasts no longer than it does.
    std::unique_ptr<net::Stream> call(const End& end, std::string bytes) {
        std::unique_ptr<net::Stream> stream = raw.dial({net::loopbackAddress, end.port()});
        // A write may take only part of the bytes. What it took is cut off the front, and the rest
        // is tried again after the next tick.
        until([&] { return bytes.erase(0, stream->write(bytes)).empty(); });
        tick();
        return stream;
    }
    // Whatever still arrives is read and thrown away, since the stream counts as closed only when
    // nothing is left to read and the other side has ended it.
    bool isClosed(net::Stream& stream, int ticks = 300) {
        return until([&] { return stream.read().empty() && stream.hasEnded(); }, ticks);
    }

    // Members are destroyed from the last to the first, so the links go before the raw sockets and
    // the engine.
    Engine engine{{.headless = true, .home = testing::TempDir() + "home"}};
    const std::string group = newDeviceId();
    net::Sockets raw;
    std::list<End> ends;
};

// Another machine, as far as the addresses tell: a connection that begins at one of its own.
class Caller {
  public:
    Caller(net::Address from, std::uint16_t port) : socket_(socket(AF_INET, SOCK_STREAM, 0)) {
        const auto at = [](net::Address address, std::uint16_t port) {
            return sockaddr_in{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(address)}};
        };
        const sockaddr_in own = at(from, 0), other = at(net::loopbackAddress, port);
        // Binding before connecting is what makes the call come from the chosen address; port 0
        // leaves the port to the kernel. The connect needs no tick of the End that is called, as
        // the kernel completes it for a listening socket.
        if (bind(socket_, reinterpret_cast<const sockaddr*>(&own), sizeof own) != 0 ||
            connect(socket_, reinterpret_cast<const sockaddr*>(&other), sizeof other) != 0)
            throw std::runtime_error("no call from another loopback address");
    }
    // A copy would close the same descriptor a second time.
    Caller(const Caller&) = delete;
    ~Caller() { close(socket_); }

    // Without MSG_NOSIGNAL, writing to a link that the other side has closed would end the whole
    // test process with SIGPIPE.
    void write(const std::string& bytes) const { send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
    // All that has arrived so far.
    const std::string& read() {
        char buffer[4096];
        // Stops both when nothing is waiting (-1) and when the other side has closed (0). Earlier
        // bytes are kept, so an answer that comes in pieces can still be recognised as a whole.
        for (ssize_t count; (count = recv(socket_, buffer, sizeof buffer, MSG_DONTWAIT)) > 0;)
            heard_.append(buffer, count);
        return heard_;
    }

  private:
    int socket_;
    std::string heard_;
};

TEST_F(Links, ASearchListsTheOwnGroupAndForgetsWhoFallsSilent) {
    End& a = add("a");
    End& b = add("b");
    add("big", DeviceType::tv);
    add("stranger", DeviceType::pad, newDeviceId());
    // Being introduced is not being found: the list stays empty until a search begins.
    tick();
    EXPECT_TRUE(a.devices().empty());
    a.search(true);
    const std::vector<NearbyDevice> both = {{"b"}, {"big", DeviceType::tv}};
    EXPECT_TRUE(until([&] { return a.devices() == both; }));
    b.standsStill = true;
    EXPECT_TRUE(until([&] { return a.devices() == std::vector<NearbyDevice>{both[1]}; }));
}

TEST_F(Links, AllArrivesInOrderAlsoAcrossAnEndAndANewBeginning) {
    End& a = add("a");
    End& b = add("b");
    const std::string drawing(LinkMessage::mostBytes, 'x');
    // Nobody has called connect(): sending to a known device opens the link, and what was sent
    // before it stands is kept in order.
    a.send("b", {Command::signal, "one"});
    a.send("b", {Command::touches, "two"});
    expectStory(a, "+b ");
    a.send("b", {Command::gotoSceneWithBytes, "three", drawing});
    a.disconnect("b");
    a.send("b", {Command::signal, "four"});
    expectStory(b, "+a one two three -a +a four ");
    // Events 0 to 2 are the connection, "one" and "two", so 3 carries the drawing, at the largest
    // size a message may have.
    EXPECT_TRUE(b.heard.at(3).message.bytes == drawing);
    b.send("a", {Command::signal, "back"});
    // Its own disconnect() gives a no "-b"; only b hears of the end.
    expectStory(a, "+b +b back ");
}

TEST_F(Links, OfTwoCallsThatCrossOneRemains) {
    End& a = add("a");
    End& b = add("b");
    // Both send before the first tick, so each calls the other. One of the calls has to give way
    // without either side seeing a loss or a second connection, and without losing the message
    // that was meant for it.
    a.send("b", {Command::signal, "ping"});
    b.send("a", {Command::signal, "pong"});
    until([] { return false; }, 600);
    EXPECT_EQ(a.story(), "+b pong ");
    EXPECT_EQ(b.story(), "+a ping ");
}

// A stranger under a friend's id, as anybody can learn it.
TEST_F(Links, AnIdBelongsToItsAddress) {
    End& a = add("a");
    End& b = add("b");
    const net::Address elsewhere = net::loopbackAddress + 1;
    const std::unique_ptr<net::Listener> door = raw.listen({elsewhere});
    Caller stranger(elsewhere, a.port());
    stranger.write(hello("b", door->port()));
    // A peer at another address has that address added to its id, while one at the usual loopback
    // address goes by the bare id. This keeps the stranger apart from the real b.
    expectStory(a, "+b@127.0.0.2 ");
    // What is meant for the friend goes to the friend, and the stranger can neither stop nor change it.
    a.send("b", {Command::signal, "secret"});
    expectStory(b, "+a secret ");
    stranger.write(encodeFrame({Command::signal, "mine"}));
    expectStory(a, "+b@127.0.0.2 +b mine ");
    EXPECT_EQ(a.heard.back().deviceId, "b@127.0.0.2");
    // It may as well be the friend, who has moved: it gets its answer, also after a new call.
    a.send("b@127.0.0.2", {Command::signal, "answer"});
    EXPECT_TRUE(until([&] { return stranger.read().ends_with("answer"); }));
    a.disconnect("b@127.0.0.2");
    a.connect("b@127.0.0.2");
    std::unique_ptr<net::Stream> call;
    // until() asks once more after success, and accept() would then find nothing, so a call that
    // has been taken is held on to.
    EXPECT_TRUE(until([&] { return (call = call ? std::move(call) : door->accept()) != nullptr; }));
}

TEST_F(Links, ADeviceWithManyIdsHidesNobody) {
    const net::Address elsewhere = net::loopbackAddress + 1, friends = net::loopbackAddress + 2;
    constexpr net::Endpoint searches{0xefff5258, 28258};
    const auto ears = raw.bindGroup(searches, true), mouth = raw.bind({elsewhere}),
               friendsMouth = raw.bind({friends});
    ears->join(searches.address, net::loopbackAddress);
    End& a = add("a");
    const auto door = raw.listen({friends});
    {
        const Caller known(friends, a.port());
        known.write(hello("friend", door->port()));
        expectStory(a, "+friend@127.0.0.3 ");
    }
    expectStory(a, "+friend@127.0.0.3 -friend@127.0.0.3 ");
    a.search(true);
    // Answers every question with 30 ids from one address. This goes on for all 300 ticks unless a
    // fifth id gets onto the list.
    until([&] {
        while (const auto question = ears->receive())
            for (int i = 0; i < 30; ++i)
                mouth->send(question->from, encodeGreeting({Greeting::Kind::answer,
                                                            group,
                                                            {"x" + std::to_string(i)},
                                                            static_cast<std::uint16_t>(1 + i)}));
        return a.devices().size() > 4;
    });
    add("late");
    EXPECT_TRUE(until([&] { return std::ranges::count(a.devices(), NearbyDevice{"late"}) == 1; }));
    // Four places for the talkative address and one for "late": a single address cannot fill the
    // list.
    EXPECT_EQ(a.devices().size(), 5u);
    // It has taken a friend's id too, and answers faster.
    a.befriend("x0@127.0.0.3");
    EXPECT_TRUE(until([&] {
        while (const auto question = ears->receive())
            for (net::DatagramSocket* from : {mouth.get(), friendsMouth.get()})
                from->send(question->from, encodeGreeting({Greeting::Kind::answer, group, {"x0"}, 1}));
        return std::ranges::count(a.devices(), NearbyDevice{"x0@127.0.0.3"}) == 1;
    }));
    EXPECT_EQ(std::ranges::count(a.devices(), NearbyDevice{"x0@127.0.0.2"}), 0);

    // Three hundred more ids call in turn, each waiting until it is connected. They must not push
    // the friend's port out of a's memory, as the call to its door shows afterwards.
    for (int i = 0; i < 300; ++i) {
        const std::string id = "y" + std::to_string(i);
        const Caller stranger(elsewhere, a.port());
        stranger.write(hello(id));
        until([&] { return a.isConnected(id + "@127.0.0.2"); });
    }
    a.connect("friend@127.0.0.3");
    std::unique_ptr<net::Stream> call;
    EXPECT_TRUE(until([&] { return (call = call ? std::move(call) : door->accept()) != nullptr; }));
}

// A connection and a loss carry no text, yet they have to fill the queue, or strangers coming and
// going could make it grow without end. The bound of 200,000 only keeps the loop from running
// forever if they do not count.
TEST(LinkEvents, EachDeviceCountsAlsoWhenItSaysNothing) {
    LinkEventQueue events;
    int strangers = 0;
    for (; !events.isFull("friend") && strangers < 200'000; ++strangers)
        for (const Kind kind : {Kind::connected, Kind::lost}) events.push({kind, std::to_string(strangers)});
    EXPECT_LT(strangers, 100'000);
    while (!events.take().empty()) continue;
    EXPECT_FALSE(events.isFull("friend"));
}

TEST_F(Links, EveryCallHasAnOutcomeAndWhoStandsStillIsNotLost) {
    End& a = add("a");
    add("deaf").standsStill = true;
    End& b = add("b");
    a.connect("b");
    expectStory(a, "+b ");
    b.standsStill = true;
    add("gone");
    // Its port has been introduced to the others, but nobody listens there any more.
    ends.pop_back();
    for (const char* id : {"unknown", "gone", "deaf"}) a.connect(id);
    until([&] { return a.heard.size() == 4; }, 500);
    // "deaf" comes last because its call is taken by the kernel and never greeted, so only the
    // time-out ends it. The link to b stands although b is just as silent.
    EXPECT_EQ(a.heard.back().deviceId, "deaf");
    EXPECT_EQ(std::ranges::count(a.heard, Kind::failed, &LinkEvent::kind), 3);
    EXPECT_TRUE(a.isConnected("b"));
}

TEST_F(Links, AHostilePeerLosesItsOwnLinkAndNoOther) {
    End& a = add("a");
    End& b = add("b");
    b.connect("a");
    expectStory(a, "+b ");
    // The length is given because of the zero bytes, which would otherwise cut the string short.
    const std::string huge("\x20\x08\0\0\0\1\x7f\xff\xff\xff", 10),
        forged = encodeFrame({Command::signal, "forged"});
    const std::pair<std::string, std::string> cases[] = {
        {"GET / HTTP/1.1\r\n\r\n", ""},
        {forged, ""},
        {hello("a"), ""},
        {hello("b") + forged, ""},
        {hello("b"), ""},  // waits in vain
        {encodeFrame({Command::greeting, "ruxi1 hello other x pad 1"}), ""},
        {hello("x"), "+x -x "},  // then sends the huge length
    };
    // The story of a must show nothing but what the peer itself caused. A "-b" would mean that a
    // stranger had broken the real link, and a "forged" that it had spoken before it was let in or
    // under b's name.
    for (const auto& [bytes, story] : cases) {
        a.heard.clear();
        const std::unique_ptr<net::Stream> stream = call(a, bytes);
        if (!story.empty()) stream->write(huge);
        EXPECT_TRUE(isClosed(*stream, 600)) << bytes;
        EXPECT_EQ(a.story(), story) << bytes;
    }

    a.heard.clear();
    // The stream has to stay alive although it is never read: letting it go would close the link,
    // and the test could no longer tell that a had given it up.
    const std::unique_ptr<net::Stream> neverReads = call(a, hello("y"));
    expectStory(a, "+y ");
    // These are 40 MiB that nobody takes, so a has to drop the link at some point instead of
    // storing them all.
    for (int i = 0; i < 40; ++i) a.send("y", {Command::bytes, "tag", std::string(1 << 20, 'x')});
    expectStory(a, "+y -y ");
    b.send("a", {Command::signal, "still"});
    expectStory(a, "+y -y still ");
}

TEST_F(Links, IdleStrangersMakeRoomForAFriend) {
    End& a = add("a");
    std::vector<std::unique_ptr<net::Stream>> strangers;
    for (int i = 0; i < 12; ++i) strangers.push_back(call(a, hello("x" + std::to_string(i))));
    End& b = add("b");
    b.connect("a");
    expectStory(b, "+a ");
    // Counting starts at 1 for b. The sum has to be exactly the limit: strangers give way for the
    // friend, but no more of them than needed.
    int links = 1;
    for (int i = 0; i < 12; ++i) links += a.isConnected("x" + std::to_string(i));
    EXPECT_EQ(links, DeviceLink::mostLinks);
}

// The local addresses of this process's sockets, as the kernel lists them.
std::set<std::string> ownSocketAddresses() {
    std::set<std::string> inodes, addresses;
    std::error_code error;
    // Each open descriptor is a symbolic link, and that of a socket reads "socket:[inode]". With
    // the error code given, one that cannot be read does not throw.
    for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd"))
        inodes.insert(std::filesystem::read_symlink(entry, error));
    for (const char* table : {"tcp", "udp", "tcp6", "udp6"}) {
        std::ifstream file(std::string("/proc/net/") + table);
        for (std::string line; std::getline(file, line);) {
            std::istringstream words(line);
            const std::vector<std::string> row(std::istream_iterator<std::string>(words), {});
            // The kernel's tables also list sockets of other processes, so rows are matched by
            // their inode, in column 9. The heading has a word there too, "uid", which matches
            // none. Column 1 holds the address and, after a colon, the port.
            if (inodes.contains("socket:[" + row.at(9) + "]"))
                addresses.insert(row[1].substr(0, row[1].find(':')));
        }
    }
    return addresses;
}

TEST_F(Links, NoSocketLiesOutsideLoopbackAndOffHasNone) {
    // Taken before the links exist, so that sockets the process already has do not count against
    // them.
    const std::set<std::string> before = ownSocketAddresses();
    End& a = add("a");
    End& b = add("b");
    a.search(true);
    a.connect("b");
    expectStory(b, "+a ");
    std::set<std::string> expected = before;
    // The kernel prints the address as a plain number, so on a little-endian machine its bytes
    // appear in reverse: 0xefff5258 reads 5852FFEF.
    expected.insert({"0100007F", "5852FFEF"});  // 127.0.0.1, and the multicast group as joined there
    EXPECT_EQ(ownSocketAddresses(), expected);
    a.setReach(Reach::off);
    b.setReach(Reach::off);
    expectStory(b, "+a -a ");
    EXPECT_EQ(ownSocketAddresses(), before);
}

// What is heard in that many ticks.
std::vector<float> listen(Engine& engine, int ticks) {
    std::vector<float> heard;
    for (; ticks > 0; --ticks) {
        engine.tick();
        for (const SoundFrame& frame : soundOfTick()) heard.push_back(frame.left);
    }
    return heard;
}

TEST(Speech, ChineseIsHeardThroughTheMixerUntilItIsStopped) {
    Engine engine{{.headless = true, .home = testing::TempDir() + "home"}};
    ASSERT_TRUE(speak("有伙伴邀请你一起画，加入吗？"));
    EXPECT_GT(std::ranges::max(listen(engine, 60)), 0.1);
    EXPECT_TRUE(isSpeaking());
    stopSpeaking();
    // Three ticks are left for the sound to run out; after them the samples have to be exactly
    // zero.
    listen(engine, 3);
    EXPECT_EQ(std::ranges::max(listen(engine, 10)), 0);
    // With the tones read as numbers it would take twice as long.
    speak("有伙伴邀请你一起画，加入吗？");
    engine.advance(6000);
    EXPECT_FALSE(isSpeaking());
}

// They reach -18 dB in their loudest tenth of a second, and -3 dB at their peaks.
TEST(Speech, IsAsLoudAsTheEffects) {
    Engine engine{{.headless = true, .home = testing::TempDir() + "home"}};
    for (const char* text : {"对方还没有画完，请稍等", "Your turn!"}) {
        ASSERT_TRUE(speak(text));
        double loudest = 0;
        for (int tenth = 0; tenth < 40; ++tenth) {
            // Six ticks make a tenth of a second, so 40 rounds listen for four seconds.
            const std::vector<float> heard = listen(engine, 6);
            // 0.71 is about -3 dB, as 10 to the power of -3/20 is 0.708.
            EXPECT_LT(std::ranges::max(heard), 0.71) << text;
            const double energy = std::inner_product(heard.begin(), heard.end(), heard.begin(), 0.0);
            // The root of the mean square of this tenth. The -18 dB asked for below is about
            // 0.126, and with the 2 dB allowed it may lie between 0.1 and 0.158.
            loudest = std::max(loudest, std::sqrt(energy / static_cast<double>(heard.size())));
        }
        EXPECT_NEAR(20 * std::log10(loudest), -18, 2) << text;
    }
}

}  // namespace
}  // namespace ruxi
