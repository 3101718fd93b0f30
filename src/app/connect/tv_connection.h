#pragma once

#include "app/connect/invitation.h"
#include "app/connect/stroke_relay.h"
#include "lib/scenes/context.h"
#include "lib/ui/ui.h"

namespace ruxi::connect {

// What a page shows on a TV.
struct TvPicture {
    std::function<MonitorParams()> layout;
    // All strokes that have ended: a stream, or packMonitorBytesData() of two. May be empty.
    std::function<std::string()> getDrawBytesData;
    StrokeRelay::StrokeUnder strokeUnder;
};

// A page's TV and the button for it. Drawing together sends its snapshot with the request, a
// game when the TV asks for it; strokes and signals follow from that moment. The TV outlives
// the page, and the next page takes it over without a question.
class TvConnection {
  public:
    TvConnection(Context& owner, Mode mode, StrokeRelay& relay, TvPicture picture);
    TvConnection(const TvConnection&) = delete;

    // Its two faces are named "tv" and "tv-on".
    Ref<ui::SwitchButton> createTvButton(Group& parent);
    std::string partnerId;  // is not offered as a TV

    const std::string& tvDeviceId() const { return deviceId_; }
    // "canvas_undo" goes as "monitor_vs_draw_canvas_undo", behind the strokes before it.
    void send(const std::string& event);
    void disconnect();

  private:
    void choose();
    void ask(const std::string& deviceId);
    void onAccepted();
    void synchronise();
    void toast(const char* key) const;
    void showState();

    Context& owner_;
    Mode mode_;
    StrokeRelay& relay_;
    TvPicture picture_;
    Ref<ui::SwitchButton> button_;
    std::string deviceId_;
    bool isAccepted_ = false, isSynchronised_ = false;
    Dialog list_;
    std::optional<Invitation> invitation_;
    Subscription listening_;
    TimerManager timerMgr_;
};

}  // namespace ruxi::connect
