#pragma once

#include <optional>
#include <string_view>

#include "engine/link/device_link.h"

// What travels between two copies. Everything from outside is checked here.

namespace ruxi {

// Who a copy is: one line, "ruxi1 hello GROUP ID pad PORT". Questions and answers are
// datagrams; a link begins with a hello from each side, the caller's first.
struct Greeting {
    enum class Kind { question, answer, hello };
    static constexpr std::size_t longest = 128;

    Kind kind = Kind::hello;
    std::string group;
    NearbyDevice device;
    std::uint16_t port = 0;  // on which it takes calls
    bool operator==(const Greeting&) const = default;
};
std::string encodeGreeting(const Greeting& greeting);
std::optional<Greeting> readGreeting(std::string_view text);

// The command in 2 bytes, the lengths of text and bytes in 4 each, the text, the bytes.
std::string encodeFrame(const LinkMessage& message);

// Cuts a stream into messages. The first must be a greeting, and no other may be one.
// Memory is taken only for bytes that have arrived.
class FrameReader {
  public:
    void feed(std::string_view bytes);
    // Nothing while a message is incomplete, and for ever once the stream is broken.
    std::optional<LinkMessage> next();
    bool isBroken() const { return isBroken_; }

  private:
    bool isAllowed(Command command, std::size_t textLength, std::size_t bytesLength) const;

    std::string buffer_;
    std::size_t start_ = 0;  // of what is not read yet
    bool isGreeted_ = false, isBroken_ = false;
};

}  // namespace ruxi
