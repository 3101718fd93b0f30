#include "engine/files/file_work.h"

#include <deque>
#include <exception>
#include <mutex>
#include <utility>

#include "engine/base/error.h"
#include "engine/files/workers.h"

namespace ruxi {

namespace {

struct Job {
    std::function<void()> work;
    std::function<void()> done;
    std::exception_ptr error;
};

// What finished jobs hold may belong to the main thread, so they come back to it as a whole.
class FileWork {
  public:
    void add(Job job) {
        worker_.add([this, job = std::move(job)]() mutable {
            try {
                job.work();
            } catch (...) {
                job.error = std::current_exception();
            }
            const std::lock_guard lock(mutex_);
            finished_.push_back(std::move(job));
        });
    }

    void finish() { worker_.finish(); }

    std::deque<Job> takeFinished() {
        const std::lock_guard lock(mutex_);
        return std::exchange(finished_, {});
    }

  private:
    std::mutex mutex_;
    std::deque<Job> finished_;
    Workers worker_{1};
};

// Made by its first use, and so gone before what its callbacks hold on to.
FileWork& fileWork() {
    static FileWork work;
    return work;
}

}  // namespace

void doFileWork(std::function<void()> work, std::function<void()> done) {
    fileWork().add({std::move(work), std::move(done), nullptr});
}

void finishFileWork() {
    fileWork().finish();
    pollFileWork();
}

void pollFileWork() {
    for (Job& job : fileWork().takeFinished()) {
        if (job.error) guarded([&] { std::rethrow_exception(job.error); });
        guarded(job.done);
    }
}

}  // namespace ruxi
