#pragma once

#include <map>
#include <optional>
#include <vector>

#include "engine/base/random.h"
#include "strokes/sharing/paint_budget.h"
#include "strokes/sharing/touch_event_sender.h"

namespace ruxi::connect {

// The live strokes of a page: its own go to the partner and the TV, the partner's to the page
// and the TV. A viewer is added at the moment of its snapshot, which holds the strokes that have
// ended. It gets all others whole and exactly once, also those that are under way, so that an undo
// takes back the same stroke everywhere.
class StrokeRelay {
  public:
    enum class Role { partner, tv };

    // The places of the stroke that a finger is drawing, as its touches tell them.
    using StrokeUnder = std::function<std::vector<Vec2>(const TouchId& finger, int layer)>;

    // `marksPartner`: the TV draws the partner's strokes on a second canvas. `partner`: how much it may draw.
    StrokeRelay(bool marksPartner, PaintBudget::Capacity partner, StrokeUnder strokeUnder);

    // Its strokes are kept until start(): it has not said yes yet.
    void addViewer(const std::string& deviceId, Role role);
    void start(const std::string& deviceId);
    void removeViewer(const std::string& deviceId);

    // One phase of a finger on this screen. The stroke's id is made here.
    void addOwn(const TouchId& finger, RemoteTouch touch);
    // The drawing that came with the partner's invitation.
    void countPartners(const std::string& drawing) { budget_.countKept(drawing); }
    // Returns the valid records, in order.
    std::vector<RemoteTouch> addPartners(const std::string& batch);
    // The partner has sent more than any child can draw. Its records are ignored from then on.
    bool isFlooded() const { return budget_.hasRefused(); }
    bool isBusy() const { return budget_.isBusy(); }
    void flush() { sender_.flush(); }

    // End the strokes under way for all viewers; the rest of them is ignored.
    void endOwnStrokes();
    std::vector<RemoteTouch> endPartnerStrokes();  // returns their ends

  private:
    struct Viewer {
        Role role;
        std::optional<std::vector<std::string>> backlog;  // until it starts
        std::size_t backlogSize = 0;
    };

    using Strokes = std::map<TouchId, RemoteTouch>;

    void sendStrokesUnderWay(const std::string& deviceId, const Strokes& strokes, bool isMarked = false);
    bool track(const RemoteTouch& touch);
    void forward(const std::string& batch);
    std::string marked(const std::string& batch) const;
    void deliver(const std::string& deviceId, const std::string& batch);

    bool marksPartner_;
    StrokeUnder strokeUnder_;
    TouchEventSender sender_;
    Random ids_;  // from entropy: two copies with one seed must not make the same
    std::map<std::string, Viewer> viewers_;
    // The strokes under way, each as a "began" at its latest place.
    Strokes own_, partners_;
    PaintBudget::Capacity capacity_;
    PaintBudget budget_{capacity_};  // the partner's
};

}  // namespace ruxi::connect
