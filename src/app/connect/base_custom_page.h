#pragma once

#include "app/connect/tv_connection.h"

namespace ruxi::connect {

struct BaseCustomPageOptions {
    Mode mode = Mode::drawTogether;
    std::string partnerId;  // `originalDeviceId` of the screen's parameters; empty: alone
    TvPicture tvPicture;

    // Every stroke that begins also ends, whatever becomes of the partner.
    Callback<const RemoteTouch&> onPartnerTouch;
    // The event without the mode's prefix ("remote_undo"), and its bytes. Unchecked.
    Callback<const std::string&, const std::string&> onPartnerSignal;
    Callback<> onPartnerChanged;  // one has said yes to invitePartner(), or is gone for any reason
    Callback<> onPartnerLost;     // it is forgotten and the device is free already
    // Strokes that come while this says no are dropped, also for the TV. Unset: it always may.
    std::function<bool()> mayPartnerDraw;
};

// What every page for two devices has, as a member: the partner, the TV, the sounds. It hears
// these two devices and no other; what the partner sent since the yes arrives in the first
// tick. Strokes and signals reach the others in the order they were given.
//
// The device is busy while there is a partner, until the page sets `canConnect` itself.
// Destroy it when the page is removed: that frees the device and lets go of the partner,
// unless the two are on their way into another game.
class BaseCustomPage {
  public:
    BaseCustomPage(Context& owner, BaseCustomPageOptions options);
    BaseCustomPage(const BaseCustomPage&) = delete;
    ~BaseCustomPage();

    const std::string& otherDeviceId() const { return partnerId_; }  // empty once it is gone
    const std::string& restartDeviceId() const { return options_.partnerId; }
    TvConnection& tv() { return tv_; }

    // A phase that a canvas of the page took, as the others are to draw it: `touch` gives the
    // place, and brush and layer where they travel.
    void sendTouch(const TouchEvent& event, RemoteTouch touch);
    void sendSignal(const std::string& event, std::string bytes = {});
    // Ends the strokes under way for everybody; the rest of them is ignored. The partner's ends
    // come through onPartnerTouch. The page ends the fingers on its own canvas.
    void endAllStrokes();

    // Drawing together: the device list, then an invitation with the drawing so far.
    void invitePartner();
    void disconnectRemoteDevice();
    // For the screen's onConnect(): drops a partner other than that device. Returns whether
    // there was one.
    bool onConnect(const std::string& deviceId);

    // Before the page is left while there is a partner, whom that would leave alone.
    void askToLeave(const Callback<>& onLeave);
    // For the end of a game.
    void closeQuestion() { dialog_.close(); }

    // "The connection is lost", with its one button. An invitation that takes the dialog's place closes it
    // too.
    void showLostDialog(const Callback<>& onClose);

  private:
    void invite(const std::string& deviceId);
    // Drawing together: opens an empty sheet of the size that the partner was told, unless this one has it.
    bool openAnewFor(const std::string& deviceId, Vec2 sheet);
    void join(const std::string& deviceId);
    void draw(const std::vector<RemoteTouch>& touches) const;
    void forgetPartner();

    BaseCustomPageOptions options_;
    SoundManager sounds_{{"connect_common"}};
    StrokeRelay relay_;
    TvConnection tv_;
    std::string partnerId_, invitedId_;
    Dialog dialog_;
    std::optional<Invitation> invitation_;
    Subscription listening_, systemEvents_;
};

}  // namespace ruxi::connect
