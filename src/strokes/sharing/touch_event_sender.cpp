#include "strokes/sharing/touch_event_sender.h"

#include <utility>

#include "engine/files/json.h"
#include "engine/time/frames.h"

namespace ruxi {

namespace {

constexpr int ticksBetweenBatches = 3;
constexpr int mostRecordsInBatch = 500;

const char* nameOf(TouchPhase phase) {
    constexpr const char* names[] = {"began", "moved", "ended", "cancelled"};
    return names[static_cast<int>(phase)];
}

}  // namespace

std::string encodeTouch(const RemoteTouch& touch) {
    Json message = {{"phase", nameOf(touch.phase)},
                    {"x", roundHalfUp(touch.place.x)},
                    {"y", roundHalfUp(touch.place.y)},
                    {"id", touch.id.text}};
    if (touch.brush) {
        const Colour& colour = touch.brush->color;
        message["s"] = touch.brush->size;
        message["c"] = {colour.r, colour.g, colour.b, colour.a};
        message["n"] = touch.brush->name;
        message["layer"] = touch.layer;
    }
    return encodeJson(message);
}

void TouchEventSender::start() {
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) {
        if (++count_ >= ticksBetweenBatches) flush();
    });
}

void TouchEventSender::clearSelf() {
    everyTick_.reset();
    queue_.clear();
    records_ = 0;
}

void TouchEventSender::addEvent(const RemoteTouch& touch) {
    if (!queue_.empty()) queue_ += ';';
    queue_ += encodeTouch(touch);
    if (++records_ == mostRecordsInBatch) flush();
}

void TouchEventSender::setTargetDeviceId(const std::string& id) {
    if (!id.empty()) targets_.insert(id);
}

void TouchEventSender::flush() {
    count_ = records_ = 0;
    const std::string batch = std::exchange(queue_, {});
    if (batch.empty()) return;
    for (const std::string& target : std::set(targets_)) send_(target, batch);
}

}  // namespace ruxi
