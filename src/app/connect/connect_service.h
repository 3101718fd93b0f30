#pragma once

#include "app/connect/invitation.h"
#include "app/connect/reception.h"
#include "engine/app/options.h"

namespace ruxi::connect {

// Two-device play for the whole run: opens the link, answers invitations, and invites to the
// four games. It is made after the engine and ends before it; there is one at a time.
class Service {
  public:
    explicit Service(Options options);
    Service(const Service&) = delete;
    ~Service();

    // For the start, after the agreement: opens the link, unless a test has opened one.
    // Returns whether this copy is a new window, whose invitation then takes over.
    bool onContinue();

    // Each invites the device, or one that the child picks from the list, and on a yes both
    // open the game's screen with RemoteDrawParams. The first asks the child for its role.
    void onTutorialDraw(std::optional<Character> courseInfo, const std::string& deviceId = {});
    void onPinpongDraw(const std::string& deviceId = {});
    void onCooperationDraw(Character courseInfo, int configIndex, const std::string& deviceId = {});
    void onVsDraw(Character courseInfo, const std::string& deviceId = {});

    Reception& reception() { return reception_; }

  private:
    void openLink();
    void invite(Mode mode, RemoteDrawParams own, const std::string& deviceId);

    Options options_;
    Reception reception_;
    Dialog dialog_;
    std::optional<Invitation> invitation_;
    Subscription losses_;
};

// Nothing in a test that has made none.
Service* service();

}  // namespace ruxi::connect
