#include "engine/link/connection.h"

namespace ruxi {

void Connection::send(const LinkMessage& message) {
    const bool isTooLarge =
        message.data.size() > LinkMessage::longestText || message.bytes.size() > LinkMessage::mostBytes;
    isClogged_ |= isTooLarge || outgoing_.size() + message.weight() > DeviceLink::longestQueue;
    if (isClogged_) return;
    outgoing_ += encodeFrame(message);
    flush();
}

bool Connection::flush() {
    if (!outgoing_.empty()) outgoing_.erase(0, stream_->write(outgoing_));
    return outgoing_.empty();
}

std::optional<LinkMessage> Connection::receive(int mostReads) {
    for (int reads = 0;; ++reads) {
        if (std::optional<LinkMessage> message = reader_.next()) return message;
        if (reads == mostReads || reader_.isBroken()) return std::nullopt;
        const std::string_view bytes = stream_->read();
        if (bytes.empty()) return std::nullopt;
        reader_.feed(bytes);
    }
}

void Connection::linger() {
    if (flush()) stream_->finishWriting();
    for (int reads = 0; reads < mostReadsAtOnce && !stream_->read().empty();) ++reads;
}

}  // namespace ruxi
