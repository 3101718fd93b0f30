#include "engine/files/file_work.h"

#include <openssl/crypto.h>

#include <condition_variable>
#include <deque>
#include <exception>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/base/error.h"

namespace ruxi {

namespace {

struct Job {
    std::function<void()> work;
    std::function<void()> done;
    std::exception_ptr error;
};

class Worker {
  public:
    // Jobs use the cipher library, which frees a thread's state when that thread ends. Set up
    // first, the library is shut down after the worker.
    Worker() { OPENSSL_init_crypto(0, nullptr); }
    ~Worker() {
        {
            const std::lock_guard lock(mutex_);
            isEnding_ = true;
        }
        wake_.notify_one();
        if (thread_.joinable()) thread_.join();
    }

    void add(Job job) {
        {
            const std::lock_guard lock(mutex_);
            waiting_.push_back(std::move(job));
        }
        if (!thread_.joinable()) thread_ = std::thread([this] { run(); });
        wake_.notify_one();
    }

    void wait() {
        std::unique_lock lock(mutex_);
        idle_.wait(lock, [this] { return waiting_.empty() && !isWorking_; });
    }

    std::deque<Job> takeFinished() {
        const std::lock_guard lock(mutex_);
        return std::exchange(finished_, {});
    }

  private:
    void run() {
        std::unique_lock lock(mutex_);
        while (true) {
            wake_.wait(lock, [this] { return isEnding_ || !waiting_.empty(); });
            if (isEnding_) return;
            Job job = std::move(waiting_.front());
            waiting_.pop_front();
            isWorking_ = true;
            lock.unlock();
            try {
                job.work();
            } catch (...) {
                job.error = std::current_exception();
            }
            lock.lock();
            isWorking_ = false;
            finished_.push_back(std::move(job));
            idle_.notify_all();
        }
    }

    std::mutex mutex_;
    std::condition_variable wake_, idle_;
    std::deque<Job> waiting_;
    std::deque<Job> finished_;
    bool isWorking_ = false, isEnding_ = false;
    std::thread thread_;
};

// Made by its first use, and so gone before what its callbacks hold on to.
Worker& worker() {
    static Worker worker;
    return worker;
}

}  // namespace

void doFileWork(std::function<void()> work, std::function<void()> done) {
    worker().add({std::move(work), std::move(done), nullptr});
}

void finishFileWork() {
    worker().wait();
    pollFileWork();
}

void pollFileWork() {
    for (Job& job : worker().takeFinished()) {
        if (job.error) guarded([&] { std::rethrow_exception(job.error); });
        guarded(job.done);
    }
}

}  // namespace ruxi
