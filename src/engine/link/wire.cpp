/*
 * Turns greetings and messages into bytes and back. A greeting is six words, taken off one by one
 * and then checked together; a frame is a command and two lengths, followed by the data.
 * FrameReader collects what feed() brings, and next() cuts one message from it per call, so the
 * caller repeats next() until it gives nothing. After a refused header the reader stays broken,
 * and feed() drops what still comes.
 */
#include "engine/link/wire.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "engine/files/bytes.h"

namespace ruxi {

namespace {

constexpr std::string_view protocol = "ruxi1";
// In the order of Greeting::Kind, whose values serve as indexes here.
constexpr std::array<std::string_view, 3> kindNames = {"question", "answer", "hello"};
constexpr std::array<std::string_view, 2> typeNames = {"pad", "tv"};
constexpr std::size_t headerSize = 10;

// Cuts off the first word and its blank: "ruxi1 hello" gives "ruxi1" and leaves "hello". The last
// word leaves nothing, and two blanks in a row give an empty word.
std::string_view takeWord(std::string_view& text) {
    const std::string_view word = text.substr(0, text.find(' '));
    text.remove_prefix(std::min(word.size() + 1, text.size()));
    return word;
}

template <class Enum, std::size_t count>
std::optional<Enum> named(const std::array<std::string_view, count>& names, std::string_view word) {
    const auto found = std::ranges::find(names, word);
    if (found == names.end()) return std::nullopt;
    return static_cast<Enum>(found - names.begin());
}

}  // namespace

std::string encodeGreeting(const Greeting& greeting) {
    std::string text(protocol);
    for (const std::string_view word :
         {kindNames[static_cast<std::size_t>(greeting.kind)], std::string_view(greeting.group),
          std::string_view(greeting.device.id), typeNames[static_cast<std::size_t>(greeting.device.type)]})
        text.append(" ").append(word);
    return text + " " + std::to_string(greeting.port);
}

std::optional<Greeting> readGreeting(std::string_view text) {
    if (takeWord(text) != protocol) return std::nullopt;
    const auto kind = named<Greeting::Kind>(kindNames, takeWord(text));
    const std::string_view group = takeWord(text), id = takeWord(text);
    const auto type = named<DeviceType>(typeNames, takeWord(text));
    // Stays 0 when the number doesn't fit, as with 70000, so the check for 0 refuses that too.
    // With "80x" the parser stops before the end of the text.
    std::uint16_t port = 0;
    const char* const end = std::from_chars(text.data(), text.data() + text.size(), port).ptr;
    if (!kind || !type || !isLinkName(group) || !isLinkName(id) || port == 0 ||
        end != text.data() + text.size())
        return std::nullopt;
    return Greeting{*kind, std::string(group), {std::string(id), *type}, port};
}

std::string encodeFrame(const LinkMessage& message) {
    std::string frame;
    frame.reserve(headerSize + message.data.size() + message.bytes.size());
    put16(frame, static_cast<std::uint16_t>(message.command));
    put32(frame, static_cast<std::uint32_t>(message.data.size()));
    put32(frame, static_cast<std::uint32_t>(message.bytes.size()));
    frame.append(message.data).append(message.bytes);
    return frame;
}

void FrameReader::feed(std::string_view bytes) {
    if (isBroken_) return;
    // Bytes already read are dropped here, once per feed(), and not after each message, which
    // would move the rest every time.
    buffer_.erase(0, start_);
    start_ = 0;
    buffer_ += bytes;
}

bool FrameReader::isAllowed(Command command, std::size_t textLength, std::size_t bytesLength) const {
    if (!isGreeted_)
        return command == Command::greeting && textLength <= Greeting::longest && bytesLength == 0;
    if (textLength > LinkMessage::longestText) return false;
    switch (command) {
        case Command::touches:
        case Command::gotoScene:
        case Command::signal:
            return bytesLength == 0;
        case Command::gotoSceneWithBytes:
        case Command::bytes:
        case Command::bytesAsync:
            return bytesLength <= LinkMessage::mostBytes;
        // Also a second greeting, and numbers that name no command.
        default:
            return false;
    }
}

std::optional<LinkMessage> FrameReader::next() {
    ByteReader reader(std::string_view(buffer_).substr(start_));
    if (isBroken_ || reader.left().size() < headerSize) return std::nullopt;
    const auto command = static_cast<Command>(*reader.take16());
    const std::size_t textLength = *reader.take32(), bytesLength = *reader.take32();
    // Judged before the body arrives, so that a header announcing almost 4 GB breaks the stream
    // instead of filling the buffer.
    isBroken_ = !isAllowed(command, textLength, bytesLength);
    if (isBroken_ || reader.left().size() < textLength + bytesLength) return std::nullopt;
    isGreeted_ = true;
    start_ += headerSize + textLength + bytesLength;
    // Braces evaluate from left to right, so the text is taken before the bytes.
    return LinkMessage{command, std::string(*reader.take(textLength)),
                       std::string(*reader.take(bytesLength))};
}

}  // namespace ruxi
