#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace ruxi {

// Threads that stay, for work beside the main thread. They start with the first piece of work.
class Workers {
  public:
    explicit Workers(int count);
    // Ends once the pieces that are under way are done. What waits is dropped.
    ~Workers();

    // Pieces are begun in the order in which they came. None may throw.
    void add(std::function<void()> work);
    // Waits until all is done.
    void finish();
    // Drops what waits, and finishes what is under way.
    void stop();

  private:
    void run();

    std::mutex mutex_;
    std::condition_variable wake_, idle_;
    std::deque<std::function<void()>> waiting_;
    int count_, busy_ = 0;
    bool isEnding_ = false;
    std::vector<std::thread> threads_;
};

}  // namespace ruxi
