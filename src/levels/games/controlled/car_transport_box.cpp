#include "levels/games/controlled/car_transport_box.h"

#include <algorithm>

#include "levels/games/departure.h"
#include "levels/runtime/helper.h"
#include "lib/media/sound_list.h"
#include "lib/system/screen.h"

namespace ruxi::levels {

namespace {

constexpr double reach = 0.85;   // in heights of the magnet
constexpr double leeway = 0.25;  // in widths of the box
constexpr double pull = -2;      // times gravity

bool isDead(const Ref<DisplayObject>& box) {
    return box->isRemoved() || levelObject(box)->marks["isDead"].toFlag().value_or(false);
}

void setGravityScale(const DisplayObject& object, double factor) {
    const Ref<physics::Body> body = physics::bodyOf(object);
    if (!body || body->gravityScale() == factor) return;
    body->setGravityScale(factor);
    body->wake();
}

}  // namespace

void CarTransportBox::init(const GameObjects& objects, const Values& extension) {
    initWith({{"ext_ui", "slider_stick"}}, objects, extension);
    controller->setPosition({screen().CX, screen().B - controller->contentHeight() / 2});
    controller->hideAtOnce();
    magnet_ = objects.require("magnet", id.get());
    yellowLook_ = objects.require("light_yellow", id.get());
    greenLook_ = objects.require("light_green", id.get());
    for (const Ref<DisplayObject>& box : objects.all("box")) boxes_.push_back({box});

    SIG_DEFAULT = "start_transport_box";
    signals()[SIG_DEFAULT].registerOnce([this, objects](const Values&) { depart(objects); });
    signals()["controller_hide"].registerOnce([this](const Values&) { hide(); });
    signals()["attract"].add([this](const Values&) { attract(); });
    signals()["release"].add([this](const Values&) { release(); });
}

void CarTransportBox::start() {
    Control::start();
    timerMgr.setInterval(tickerInterval, [this] { tick(); });
}

void CarTransportBox::tick() {
    const bool isOpen = variableIs("$open", "true");
    for (Box& box : boxes_) {
        box.standby = isUnderMagnet(box.object);
        if (!box.standby) setGravityScale(*box.object, 1);
        if (box.standby && isOpen) signals().emit("attract");
    }
    const bool hasBox = std::ranges::any_of(boxes_, &Box::standby);
    const bool holds =
        (hasBox && variableIs("$get_box", "true")) || (isOpen && variableIs("$get_box", "ready"));
    greenLook_->isVisible = holds;
    yellowLook_->isVisible = hasBox && !holds;
    magnet_->isVisible = !hasBox && !holds;
    for (Box& box : boxes_) setBound(box, holds && (box.standby || box.isBound));
}

bool CarTransportBox::isUnderMagnet(const Ref<DisplayObject>& box) const {
    if (isDead(box)) return false;
    const Bounds magnet = magnet_->contentBounds(), load = box->contentBounds();
    return load.yMin - magnet.yMax < reach * magnet.height() &&
           std::abs(load.centre().x - magnet.centre().x) < leeway * load.width();
}

void CarTransportBox::attract() {
    for (const Box& box : boxes_)
        if (box.standby) setGravityScale(*box.object, pull);
}

void CarTransportBox::release() {
    for (const Box& box : boxes_) {
        setGravityScale(*box.object, 1);
        run("unbind", box.object, {{"obj2", uniqueNameOf(magnet_)}});
    }
}

void CarTransportBox::setBound(Box& box, bool isBound) {
    if (std::exchange(box.isBound, isBound) == isBound) return;
    if (isBound) SoundLoader.play("car_magnetbox_control_catch");
    run(isBound ? "bind,frequency=30" : "unbind", box.object, {{"obj2", uniqueNameOf(magnet_)}});
}

void CarTransportBox::depart(const GameObjects& objects) {
    hide();
    const Ref<DisplayObject> tail = objects.find("truck_tail");
    if (!tail) return;
    engine_ = SoundLoader.play("car_magnetbox_truck_moving", {.loops = endlessLoops});
    Departure(*this, {.tail = tail, .endObject = objects.endObject, .cargo = objects.all("box")})
        .start([this] {
            engine_.stop();
            clear({"$open", "$get_box"});
        });
}

}  // namespace ruxi::levels
