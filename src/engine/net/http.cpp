/*
 * Runs a queue of HTTP requests on one libcurl multi handle. sendHttp() makes the Client when
 * there is none, and add() subscribes it to the pollers until no request is left. A poll starts
 * waiting transfers, lets libcurl work and hands its results to Transfer::end(), while answers go
 * out on a tick only. They do so in deliver() alone, so the loops of step() don't see requests_
 * change under them.
 */
#include "engine/net/http.h"

#include <chrono>
#include <memory>
#include <vector>

#include "engine/device/pollers.h"
#include "engine/net/transfer.h"

namespace ruxi {

namespace {

using SteadyClock = std::chrono::steady_clock;

constexpr int mostPerServer = 6;
// While bytes flow, one poll goes on for so long.
constexpr auto pollTime = std::chrono::milliseconds(2);

class Client {
  public:
    ~Client() {
        // The transfers take their handles out of multi_, so they must go before it.
        requests_.clear();
        curl_multi_cleanup(multi_);
    }

    void add(long number, HttpRequest request, OnHttpAnswer onAnswer) {
        requests_[number] = {std::make_unique<Transfer>(multi_, std::move(request)), std::move(onAnswer)};
        if (!polling_.isActive()) polling_ = pollers().subscribe([this](Poll when) { poll(when); });
    }

    // extract() takes the entry out before it is destroyed, so whatever the callback's own objects
    // do as they go finds the map whole.
    void cancel(long number) { requests_.extract(number); }

  private:
    struct Request {
        std::unique_ptr<Transfer> transfer;
        OnHttpAnswer onAnswer;
    };

    void poll(Poll when) {
        const SteadyClock::time_point end = SteadyClock::now() + pollTime;
        bool isMoving = true;
        while (isMoving && SteadyClock::now() < end) isMoving = step();
        if (when == Poll::tick) deliver();
        if (requests_.empty()) polling_.reset();
    }

    // Returns whether anything happened.
    bool step() {
        bool isMoving = startWaiting();
        for (auto& [number, request] : requests_) request.transfer->resume();
        int count = 0;
        curl_multi_perform(multi_, &count);
        while (const CURLMsg* message = curl_multi_info_read(multi_, &count)) {
            Transfer* transfer = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            // end() removes the easy handle, and the message doesn't survive that; its result is
            // copied into the argument first.
            transfer->end(message->data.result);
            isMoving = true;
        }
        for (auto& [number, request] : requests_)
            if (request.transfer->isRunning()) isMoving |= request.transfer->checkProgress();
        return isMoving;
    }

    // Our own queue, so that the time spent in it doesn't count as a silent server.
    bool startWaiting() {
        std::map<Origin, int> running;
        for (auto& [number, request] : requests_)
            if (request.transfer->isRunning()) ++running[request.transfer->origin()];
        bool hasStarted = false;
        for (auto& [number, request] : requests_) {
            Transfer& transfer = *request.transfer;
            // The count includes those started in this loop: with 5 running and 2 waiting, the
            // first starts as the sixth and the second stays.
            if (transfer.isRunning() || transfer.isDone() || running[transfer.origin()]++ >= mostPerServer)
                continue;
            transfer.start();
            hasStarted = true;
        }
        return hasStarted;
    }

    // A callback may cancel other requests and send new ones.
    void deliver() {
        std::vector<long> done;
        for (const auto& [number, request] : requests_)
            if (request.transfer->isDone()) done.push_back(number);
        for (const long number : done) {
            // Empty if a callback before this one has cancelled the request. The node keeps the
            // callback alive while it runs.
            const auto node = requests_.extract(number);
            if (node && node.mapped().onAnswer)
                guarded([&] { node.mapped().onAnswer(node.mapped().transfer->takeAnswer()); });
        }
    }

    CURLM* multi_ = curl_multi_init();
    std::map<long, Request> requests_;  // in the order they were sent
    Subscription polling_;
};

std::unique_ptr<Client> client;

}  // namespace

void HttpHandle::cancel() const {
    if (client) client->cancel(number_);
}

HttpHandle sendHttp(HttpRequest request, OnHttpAnswer onAnswer) {
    [[maybe_unused]] static const CURLcode setUp = curl_global_init(CURL_GLOBAL_DEFAULT);
    // Goes on counting after clearHttp(), so an old handle names no new request. The first number
    // is 1; 0 belongs to an empty handle.
    static long lastNumber = 0;
    if (!client) client = std::make_unique<Client>();
    client->add(++lastNumber, std::move(request), std::move(onAnswer));
    return HttpHandle(lastNumber);
}

void clearHttp() {
    client.reset();
}

}  // namespace ruxi
