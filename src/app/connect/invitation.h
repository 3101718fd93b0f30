#pragma once

#include "app/connect/scene_request.h"
#include "engine/display/group.h"
#include "lib/link/dialogs.h"
#include "lib/system/timer_manager.h"

namespace ruxi::connect {

struct InvitationOptions {
    std::string deviceId;
    SceneRequest request;  // the invitation fills in who asks
    // One of the two is called, later, and may destroy the invitation.
    Callback<Vec2> onAccepted;  // with the other device's usable size
    Callback<> onFailure;       // refused, lost, or given up
};

// The asking side of one invitation, in any mode: the spinner, the waiting dialog, the toasts.
// While it waits, the device takes no other invitation; asking a TV does not make it busy.
// A partner's answer after the time-out counts while the asking screen is still shown and
// free. Destroying it withdraws the question.
class Invitation {
  public:
    explicit Invitation(InvitationOptions options);
    Invitation(const Invitation&) = delete;
    ~Invitation();

  private:
    bool isForTv() const { return options_.request.mode == Mode::monitor; }
    bool send();
    void tellThatItCannotBeSent(bool isTooLong);
    void hear(const std::string& event);
    bool isStillWanted() const;
    void wait();
    void accept(Vec2 size);
    void giveUp();
    void fail(const char* toast);
    void setBusy(bool isBusy);
    void startSpinner();
    void stopSpinner();
    void stop();
    void withdraw();

    InvitationOptions options_;
    Ref<Group> askingView_;
    Subscription listening_, watchingScreen_;
    TimerManager timerMgr_;
    Dialog dialog_;
    bool isOpen_ = true, isBusy_ = false, isSpinning_ = false;
};

}  // namespace ruxi::connect
