/*
 * Holds back one callback until the window has settled, by turning system events into a wait that
 * a resize or a timer ends. One shared gate keeps the state for the listener, which stays
 * registered after the callback has run and then ignores events.
 */
#include "lib/start/start_gate.h"

#include <memory>
#include <utility>

#include "engine/device/events.h"
#include "engine/time/timers.h"

namespace ruxi {

namespace {

class StartGate {
  public:
    StartGate(bool isMobile, std::function<void()> pass) : isMobile_(isMobile), pass_(std::move(pass)) {}

    void hear(SystemEvent event) {
        if (!pass_) return;
        switch (event) {
            case SystemEvent::applicationStart:
                isMobile_ ? wait() : pass();
                break;
            case SystemEvent::applicationSuspend:
                stopWaiting();
                break;
            case SystemEvent::applicationResume:
                wait();
                break;
            default:
                break;
        }
    }

  private:
    void wait() {
        // A resume while still waiting starts the 500 ms anew, and leaves no older timer running.
        stopWaiting();
        resizes_ = resized().subscribe([this] { pass(); });
        timer_ = timers().start(500, [this] { pass(); });
    }
    void stopWaiting() {
        resizes_.reset();
        if (timer_) timer_->cancel();
    }
    void pass() {
        stopWaiting();
        // Emptied before the call, so an event that arrives during it cannot start a second one.
        if (const std::function<void()> pass = std::exchange(pass_, nullptr)) pass();
    }

    bool isMobile_;
    std::function<void()> pass_;  // empty once it was called
    Ref<Timer> timer_;
    Subscription resizes_;
};

}  // namespace

void openStartGate(bool isMobile, std::function<void()> pass) {
    systemEvents().add([gate = std::make_shared<StartGate>(isMobile, std::move(pass))](SystemEvent event) {
        gate->hear(event);
    });
}

}  // namespace ruxi
