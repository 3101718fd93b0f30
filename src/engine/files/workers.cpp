#include "engine/files/workers.h"

#include <openssl/crypto.h>

#include <utility>

namespace ruxi {

// Pieces use the cipher library, which frees a thread's state when that thread ends. Set up first,
// the library is shut down after the threads.
Workers::Workers(int count) : count_(count) {
    OPENSSL_init_crypto(0, nullptr);
}

Workers::~Workers() {
    {
        const std::lock_guard lock(mutex_);
        isEnding_ = true;
    }
    wake_.notify_all();
    for (std::thread& thread : threads_) thread.join();
}

void Workers::add(std::function<void()> work) {
    {
        const std::lock_guard lock(mutex_);
        waiting_.push_back(std::move(work));
    }
    while (static_cast<int>(threads_.size()) < count_) threads_.emplace_back([this] { run(); });
    wake_.notify_one();
}

void Workers::finish() {
    std::unique_lock lock(mutex_);
    idle_.wait(lock, [this] { return waiting_.empty() && busy_ == 0; });
}

void Workers::stop() {
    std::deque<std::function<void()>> dropped;  // destroyed without the lock
    {
        const std::lock_guard lock(mutex_);
        dropped.swap(waiting_);
    }
    finish();
}

void Workers::run() {
    std::unique_lock lock(mutex_);
    while (true) {
        wake_.wait(lock, [this] { return isEnding_ || !waiting_.empty(); });
        if (isEnding_) return;
        std::function<void()> work = std::move(waiting_.front());
        waiting_.pop_front();
        ++busy_;
        lock.unlock();
        work();
        work = nullptr;  // what it holds goes before anybody hears that it is done
        lock.lock();
        --busy_;
        idle_.notify_all();
    }
}

}  // namespace ruxi
