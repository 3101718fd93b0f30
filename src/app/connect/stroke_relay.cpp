#include "app/connect/stroke_relay.h"

#include <utility>

#include "lib/link/bridge.h"
#include "strokes/sharing/data_packer.h"

namespace ruxi::connect {

namespace {

// Half of a page's fingers always remain for its own child.
constexpr std::size_t mostPartnerStrokes = 32;

bool isEnd(TouchPhase phase) {
    return phase == TouchPhase::ended || phase == TouchPhase::cancelled;
}

void append(std::string& batch, std::string_view record) {
    if (!batch.empty()) batch += ';';
    batch += record;
}

std::string batchOf(const std::map<TouchId, RemoteTouch>& strokes) {
    std::string batch;
    for (const auto& [id, touch] : strokes) append(batch, encodeTouch(touch));
    return batch;
}

}  // namespace

StrokeRelay::StrokeRelay(bool marksPartner, PaintBudget::Capacity partner, StrokeUnder strokeUnder)
    : marksPartner_(marksPartner),
      strokeUnder_(std::move(strokeUnder)),
      sender_([this](const std::string& deviceId, const std::string& batch) { deliver(deviceId, batch); }),
      capacity_(partner) {
    sender_.start();
}

// --- Viewers

void StrokeRelay::addViewer(const std::string& deviceId, Role role) {
    sender_.flush();  // what waits is in the snapshot already
    if (role == Role::partner) budget_ = PaintBudget(capacity_);
    viewers_[deviceId] = {role, std::vector<std::string>()};
    sender_.setTargetDeviceId(deviceId);
    sendStrokesUnderWay(deviceId, own_);
    if (role == Role::tv) sendStrokesUnderWay(deviceId, partners_, true);
}

void StrokeRelay::sendStrokesUnderWay(const std::string& deviceId, const Strokes& strokes, bool isMarked) {
    constexpr std::size_t mostAtOnce = 10;  // the viewer spreads its painting over ticks between two batches
    for (const auto& [finger, latest] : strokes) {
        std::vector<Vec2> places = strokeUnder_(finger, latest.layer);
        if (places.empty()) places = {latest.place};  // the finger has left the drawing area
        RemoteTouch touch = latest;
        std::string batch;
        for (std::size_t i = 0; i < places.size(); ++i) {
            touch.place = places[i];
            append(batch, encodeTouch(touch));
            touch.phase = TouchPhase::moved;
            if ((i + 1) % mostAtOnce > 0 && i + 1 < places.size()) continue;
            deliver(deviceId, isMarked ? marked(batch) : batch);
            batch.clear();
        }
    }
}

void StrokeRelay::start(const std::string& deviceId) {
    const auto viewer = viewers_.find(deviceId);
    if (viewer == viewers_.end() || !viewer->second.backlog) return;
    const std::vector<std::string> backlog = *std::exchange(viewer->second.backlog, std::nullopt);
    for (const std::string& batch : backlog) deliver(deviceId, batch);
}

void StrokeRelay::removeViewer(const std::string& deviceId) {
    sender_.flush();
    sender_.removeTargetDeviceId(deviceId);
    viewers_.erase(deviceId);
}

void StrokeRelay::deliver(const std::string& deviceId, const std::string& batch) {
    Viewer& viewer = viewers_.at(deviceId);
    if (!viewer.backlog) return bridge().sendTouchEventToRemote(deviceId, batch);
    // That is many minutes of ten fingers, for a device that never answers.
    viewer.backlogSize += batch.size();
    if (viewer.backlogSize <= LinkMessage::mostBytes) viewer.backlog->push_back(batch);
}

// --- Strokes

void StrokeRelay::addOwn(const TouchId& finger, RemoteTouch touch) {
    if (touch.phase == TouchPhase::began) {
        touch.id = {.text = std::to_string(finger.number) + "-" + ids_.id(8)};
        own_[finger] = touch;
    }
    const auto open = own_.find(finger);
    if (open == own_.end()) return;
    touch.id = open->second.id;
    open->second.place = touch.place;
    if (isEnd(touch.phase)) own_.erase(open);
    if (!viewers_.empty()) sender_.addEvent(touch);
}

std::vector<RemoteTouch> StrokeRelay::addPartners(const std::string& batch) {
    std::vector<RemoteTouch> touches;
    std::string valid;
    for (const std::string_view record : recordsOf(batch)) {
        std::optional<RemoteTouch> touch = readRemoteTouch(record);
        const bool isAllowed = budget_.allows(touch);
        if (isFlooded()) break;
        if (!isAllowed || !touch || !track(*touch)) continue;
        touches.push_back(std::move(*touch));
        append(valid, record);
    }
    forward(valid);
    return touches;
}

// Returns whether the record belongs to a stroke.
bool StrokeRelay::track(const RemoteTouch& touch) {
    const auto open = partners_.find(touch.id);
    if (touch.phase == TouchPhase::began)
        return partners_.size() < mostPartnerStrokes && partners_.emplace(touch.id, touch).second;
    if (open == partners_.end() || open->second.layer != touch.layer) return false;
    open->second.place = touch.place;
    if (isEnd(touch.phase)) partners_.erase(open);
    return true;
}

std::string StrokeRelay::marked(const std::string& batch) const {
    return marksPartner_ ? packMonitorTouchData(batch) : batch;
}

void StrokeRelay::forward(const std::string& batch) {
    for (const auto& [deviceId, viewer] : viewers_)
        if (viewer.role == Role::tv && !batch.empty()) deliver(deviceId, marked(batch));
}

void StrokeRelay::endOwnStrokes() {
    for (auto [finger, touch] : std::map(own_)) {
        touch.phase = TouchPhase::ended;
        addOwn(finger, touch);
    }
    sender_.flush();
}

std::vector<RemoteTouch> StrokeRelay::endPartnerStrokes() {
    std::vector<RemoteTouch> ends;
    for (auto& [id, touch] : partners_) {
        touch.phase = TouchPhase::ended;
        ends.push_back(touch);
    }
    forward(batchOf(std::exchange(partners_, {})));
    budget_.forgetStrokes();
    return ends;
}

}  // namespace ruxi::connect
