/*
 * Gives a test its stage: a backdrop, a layer for what it shows, rows of buttons and a console of
 * recent lines. start() builds these in drawing order and only then calls init(), so a test can
 * use all of them at once. Removal cancels timers and transitions, ends the frame listener and
 * drops the sounds loaded through loadSounds().
 */
#include "devtools/test_base.h"

#include "devtools/trials/trial_button.h"
#include "engine/base/error.h"
#include "engine/dialogs/house_look.h"
#include "lib/graphics/display.h"
#include "lib/media/sound_list.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

namespace {

constexpr std::size_t lineLength = 160;
constexpr int controlColumns = 5;

}  // namespace

void TestBase::start(const std::any& params) {
    const std::string dashes(19, '-');
    logLine(dashes + " " + title + " " + dashes);
    backdrop_ = addFullScreenColorBackground(*this, house::paper);
    layer_ = createIn<Group>(*this);
    controls_ = createIn<Group>(*this);
    controls_->name = "controls";
    console_ = createIn<Text>(*this, {.x = screen().L + 220,
                                      .y = screen().T + 40,
                                      .size = 34,
                                      .colour = house::cocoa,
                                      .width = screen().RW - 260,
                                      .align = TextAlign::left});
    console_->name = "console";
    console_->anchorX = console_->anchorY = 0;
    showLine(title);
    init(params);
}

void TestBase::onRemove() {
    timerMgr.cancelAll();
    transMgr.cancelAll();
    everyTick_.reset();
    for (const std::string& group : soundGroups_) SoundLoader.removeDynamicSounds(group);
}

void TestBase::loadSounds(const std::string& group) {
    SoundLoader.dynamicLoadSounds(group);
    soundGroups_.push_back(group);
}

Ref<Group> TestBase::addControl(const std::string& name, std::function<void()> onTap) {
    const int number = controls_->count();
    // Integer division gives the row: button 7 gets column 2 of row 1, so x is L + 768 and y is B
    // - 224.
    const Vec2 place{screen().L + 172 + number % controlColumns * 298,
                     screen().B - 90 - number / controlColumns * 134};
    return addTrialButton(*controls_, name, place, std::move(onTap));
}

void TestBase::print(const std::string& line) {
    // The log gets the whole line; only the screen shortens it.
    logLine(line);
    showLine(line);
}

void TestBase::showLine(const std::string& line) {
    // The limit counts bytes. If a three-byte character starts at byte 159, the cut moves from 160
    // to 162 and keeps it whole.
    std::size_t end = std::min(line.size(), lineLength);
    while (end < line.size() && (line[end] & 0xC0) == 0x80) ++end;  // not inside a character
    lines_.push_back(line.substr(0, end));
    if (lines_.size() > linesShown_) lines_.pop_front();
    std::string text;
    for (const std::string& shown : lines_) text += shown + "\n";
    console_->setText(text);
}

}  // namespace ruxi::devtools
