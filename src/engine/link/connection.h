#pragma once

#include "engine/link/sockets.h"
#include "engine/link/wire.h"

namespace ruxi {

// Whole messages over one stream, with a bounded queue for those it cannot take yet.
class Connection {
  public:
    static constexpr int mostReadsAtOnce = 16;  // of 64 KB

    explicit Connection(std::unique_ptr<net::Stream> stream) : stream_(std::move(stream)) {}

    void send(const LinkMessage& message);
    // Writes what waits. Returns whether nothing is left.
    bool flush();
    // Reads a bounded amount; nothing when that completes no message.
    std::optional<LinkMessage> receive(int mostReads = mostReadsAtOnce);
    // To be called until isOver(): writes what waits, then waits for the other side to
    // close. Closing at once could reset the connection and take our last words with it.
    void linger();

    // Ended, fed with nonsense, or not read by the other side.
    bool isOver() const { return isClogged_ || reader_.isBroken() || stream_->hasEnded(); }
    net::Address address() const { return stream_->remoteAddress(); }

  private:
    std::unique_ptr<net::Stream> stream_;
    FrameReader reader_;
    std::string outgoing_;
    bool isClogged_ = false;
};

}  // namespace ruxi
