#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <utility>

#include "engine/files/workers.h"

namespace ruxi {

// Work whose result is wanted later: a worker does it, or whoever wants the result before one has come to it.
// It works on plain data, and must not throw.
template <class Result>
class EarlyWork {
  public:
    explicit EarlyWork(std::function<Result()> work) : task_(new Task{std::move(work)}) {}
    // Nobody wants the result any more.
    ~EarlyWork() { task_->claim(); }
    EarlyWork(const EarlyWork&) = delete;

    // May be called again. A condition is looked at when a worker comes to it, and may leave the work undone.
    void begin(
        Workers& workers, bool (*isWorthIt)() = [] { return true; }) {
        if (task_->state != State::waiting) return;
        workers.add([task = task_, isWorthIt] {
            if (isWorthIt()) task->run();
        });
    }
    // Returns the result as soon as it is there. To be called once.
    Result take() {
        task_->run();
        task_->state.wait(State::underWay);
        return std::move(task_->result);
    }

  private:
    enum class State { waiting, underWay, done };

    struct Task {
        std::function<Result()> work;
        std::atomic<State> state = State::waiting;
        Result result = {};

        // Whoever is first does it.
        bool claim() {
            State expected = State::waiting;
            return state.compare_exchange_strong(expected, State::underWay);
        }
        void run() {
            if (!claim()) return;
            result = work();
            state = State::done;
            state.notify_all();
        }
    };
    std::shared_ptr<Task> task_;
};

}  // namespace ruxi
