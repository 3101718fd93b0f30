/*
 * Draws a face out of rounded rectangles with two eyes that are tied to each other, writes their
 * state below it, and puts a gesture recogniser over the layer. init builds all of it once.
 * startGestures can run again from two controls, each time replacing the recogniser with one that
 * uses the chosen timerFlag.
 */
#include "devtools/trials/eyes_trial.h"

#include "engine/dialogs/house_look.h"
#include "engine/display/shape.h"
#include "spare/animations/eye.h"

namespace ruxi::devtools {

using spare::Eye;

namespace {

// The corner radius is half the shorter side, so a square size gives a disc (328 by 328 has radius
// 164) and other sizes a pill. A line of 0 leaves out the outline.
Ref<Rect> addPaper(Group& group, Vec2 place, Vec2 size, const Colour& colour, double line = 12) {
    const Ref<Rect> paper =
        createIn<Rect>(group, place.x, place.y, size.x, size.y, std::min(size.x, size.y) / 2);
    paper->setFillColor(colour);
    paper->strokeWidth = line;
    paper->strokeColour = house::ink;
    return paper;
}

Ref<Eye> addEye(Group& face, const std::string& name, double x) {
    const std::string folder = "assets/images/ui/eye/";
    addPaper(face, {x, -110}, {328, 328}, house::ink);
    const Ref<Eye> eye = createIn<Eye>(face, {.eyeBase = folder + "white.png",
                                              .eye = folder + "ball.png",
                                              .eyelid = folder + "lid.png",
                                              .mask = folder + "mask.png",
                                              .tRatio = 0.12,
                                              .touchable = true});
    eye->name = name;
    eye->translate(x, -110);
    return eye;
}

// Closed is asked first, so an eye that is both closed and squinting counts as closed.
std::string moodOf(const Eye& eye) {
    return eye.isClosed() ? "closed" : eye.isSquinting() ? "squinting" : "open";
}

}  // namespace

void EyesTrial::init(const std::any&) {
    const Ref<Group> face = createIn<Group>(layer(), 768, 720);
    addPaper(*face, {}, {1120, 860}, Colour::fromHex("3DBFA5"));
    addPaper(*face, {0, 230}, {340, 130}, house::tomato);
    for (const double side : {-1, 1}) {
        addPaper(*face, {side * 370, 160}, {130, 100}, house::bubblegum, 0);
        addPaper(*face, {side * 50, 190}, {56, 64}, house::cloud, 8);
    }
    const Ref<Eye> left = addEye(*face, "left eye", -210), right = addEye(*face, "right eye", 210);
    // Each call hands one eye the other, so the tie is made from both sides.
    left->tiedEyes(right);
    right->tiedEyes(left);
    const Ref<Text> mood = createIn<Text>(
        layer(), {.x = 768, .y = 1220, .size = 60, .font = Font::rounded, .colour = house::ink});
    // The caption is polled 20 times a second. The lambda holds its own Refs to the eyes and the
    // text.
    timerMgr.setInterval(50, [=] { mood->setText(moodOf(*left) + " and " + moodOf(*right)); });

    startGestures(false);
    addControl("blink", [=] {
        left->blink();
        right->blink();
    });
    addControl("at release", [this] { startGestures(false); });
    addControl("by timer", [this] { startGestures(true); });
}

void EyesTrial::startGestures(bool timerFlag) {
    // There is no gesture yet on the call from init.
    if (gesture_) gesture_->removeSelf();
    gesture_ = createIn<spare::Gesture>(layer(), {.timerFlag = timerFlag, .openGestureTail = true});
    gesture_->setText(Vec2{768, 1320});
    // The circles belong to the tail of one gesture and go with it, so each new gesture needs its
    // own 120.
    for (int i = 0; i < 120; ++i) createIn<Circle>(gesture_->tail(), 0, 0, 28)->alpha = 0;
}

}  // namespace ruxi::devtools
