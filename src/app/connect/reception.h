#pragma once

#include <map>

#include "app/connect/scene_request.h"
#include "lib/link/dialogs.h"
#include "lib/system/timer_manager.h"

namespace ruxi::connect {

// The asked side of invitations: checks a request, asks the child, answers, and hands the
// device over on a yes. An address that was refused three times gets no for a minute, and so do
// all strangers in the network once six of their questions were refused.
class Reception {
  public:
    Reception();
    Reception(const Reception&) = delete;

    // `isContinued`: this copy was started for the request, and ends when that comes to nothing.
    void receive(const std::string& deviceId, const std::string& json, std::string bytes,
                 bool isContinued = false);

    std::string mirroredDevice;  // may send this TV another page without a question

  private:
    struct Question {
        SceneRequest request;
        std::string address;
        Subscription listening;
        Dialog dialog;
    };
    struct Refusals {
        int questions = 0;
        int longDrawings = 0;  // nobody saw these, so they bar no other stranger
        double lastAt = 0;
    };
    struct OwedRefusal {
        Mode mode;
        // Keeps the link in use: of two crossing invitations, the first to fail would close it.
        Subscription listening;
    };

    bool isWelcome(const std::string& deviceId) const;
    bool isBarred(const std::string& deviceId) const;
    Refusals& refusalsOf(const std::string& address);
    void turnAway(const std::string& deviceId, Mode mode);
    void ask(SceneRequest request);
    void accept(const SceneRequest& request);
    void refuse(bool sendsNo);

    std::optional<Question> question_;
    std::map<std::string, Refusals> refusals_;         // by address
    std::map<std::string, OwedRefusal> owedRefusals_;  // by device
    TimerManager timerMgr_;
    Subscription requests_, waitingRequests_;
};

}  // namespace ruxi::connect
