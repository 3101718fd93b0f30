/*
 * Carries a game from the pull of a lever to a result popup, and leaves the game itself to the
 * derived machine. build() lays down the paper and the sounds before it calls init(), so the
 * machine can draw on top and play from the start. A pull runs as a transition and then calls the
 * machine's own callback; the machine answers later with showResult(), whose popup leads to go()
 * or again(). The flag isLeverUp_ ties the round together: a pull clears it, and again() sets it
 * once the lever has turned back.
 */
#include "app/ui/scene_mini_game/machine.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>

#include "app/courses/spine_record.h"
#include "app/courses/tutorial_draw_params.h"
#include "app/ui/scene_mini_game/mini_game_entry_select.h"
#include "app/ui/two_device/entry_menu.h"
#include "engine/base/random.h"
#include "engine/display/image.h"
#include "engine/time/clock.h"
#include "lib/graphics/display.h"
#include "lib/graphics/pictures.h"
#include "lib/media/sound_list.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/path_info.h"
#include "lib/ui/component/button.h"

namespace ruxi::mini_game {

namespace {

constexpr double leverPullTime = 800, leverReturnTime = 300;
constexpr int spinSoundCount = 6;

std::string folderOf(const std::string& gameName) {
    return "assets/images/scene/game/" + gameName + "/";
}

}  // namespace

Machine::Machine(const MachineSetup& setup, std::string paper)
    : scene_(setup.scene),
      typeName_(setup.typeName),
      role_(roleFolder(setup.typeName)),
      gameName_(setup.gameName),
      paper_(std::move(paper)),
      sounds_({"game_common", setup.gameName}) {}

void Machine::build() {
    name = gameName_;
    repeatFill(*addFullScreenColorBackground(*this, {}), paper_);
    sounds_.init();
    init();
}

void Machine::onRemove() {
    sounds_.destroy();
}

Ref<LayoutNode> Machine::addLayout(const std::string& topKey) {
    return createIn<LayoutNode>(*this, folderOf(gameName_) + "layout.json")->require<LayoutNode>(topKey);
}

// For the game "egg_machine", the name "cell_base" gives
// "assets/images/scene/game/egg_machine/images/cell_base.png".
std::string Machine::imagePath(const std::string& name) const {
    return folderOf(gameName_) + "images/" + name + ".png";
}

void Machine::initTrigger(const Ref<DisplayObject>& lever, double angle, Callback<> onPulled) {
    lever_ = lever;
    const auto pull = [this, angle, onPulled = std::move(onPulled)] {
        // Reads and clears the flag in one step, so a second press during the turn or the game
        // ends here, and onPulled runs once for one pull.
        if (!std::exchange(isLeverUp_, false)) return;
        playSound("switch");
        scene_.transMgr.add(
            lever_, {.time = leverPullTime, .rotation = angle, .onComplete = [onPulled] { onPulled(); }});
    };
    component::add<component::Button>(*lever, {.overScale = 1, .onPress = pull});
}

// The lever returns to rotation 0 whatever angle it was pulled to, so 0 has to be its rest pose.
// By the time resetState() runs, the lever can be pulled again.
void Machine::again() {
    if (!lever_) return resetState();
    scene_.transMgr.add(lever_, {.time = leverReturnTime, .rotation = 0, .onComplete = [this] {
                                     isLeverUp_ = true;
                                     resetState();
                                 }});
}

// The callbacks keep their own copies of the character, because they run long after the caller's
// reference may have ended. onRemote stays empty for a character that can't be drawn together, and
// the popup then hides that button.
void Machine::showResult(const Character& character) {
    currentRoleInfo_ = character;
    Callback<> onRemote;
    if (two_device::canDrawTogether(character))
        onRemote = [this, character] {
            two_device::showRemoteCouresGameEntrySelect(*this, scene_, character);
        };
    createIn<MiniGameEntrySelect>(*this,
                                  {.preview = character.createRole(),
                                   .onNext = [this, character] { go(character); },
                                   .onAgain = [this] { again(); },
                                   .onRemote = onRemote},
                                  scene_)
        ->popupMotion->popup();
    SoundLoader.play("game_common_success1");
}

void Machine::go(const Character& character) {
    gotoSceneBehindLoading(scene_info::tutorial_draw({.character = character}), transition::forward());
}

Character Machine::randomCharacter() const {
    return {.typeName = typeName_, .combinationKey = role_.randomCombinationKey()};
}

void Machine::playSound(const std::string& name, const SoundOptions& options) const {
    SoundLoader.play(gameName_ + "_" + name, options);
}

// Volume is the root of the pause over 100 ms, at most 1. Ticks 25 ms apart play at sqrt(0.25) =
// 0.5: four times as many as at 100 ms, each with a quarter of the power, so the sum stays level.
void Machine::playSpinSound() {
    constexpr double slow = 100;  // ms from tick to tick
    const double pause = engineTime() - std::exchange(lastSpin_, engineTime());
    playSound("spin" + std::to_string(random().whole(1, spinSoundCount)),
              {.volume = std::sqrt(std::min(pause / slow, 1.0))});
}

void Machine::blink(const Ref<DisplayObject>& object, double period, int rounds, Callback<int> onRepeat,
                    Callback<> done) {
    // The count sits behind a shared pointer, so copies of this callback go on counting together.
    // With three rounds, onRepeat gets 1, 2 and 3, and done follows the 3. A count of 0 still runs
    // one round, as the test comes after it.
    const auto repeat = [this, rounds, onRepeat = std::move(onRepeat), done = std::move(done),
                         round = std::make_shared<int>(0)](DisplayObject& blinking) {
        onRepeat(++*round);
        if (*round < rounds) return;
        // The transition has to stop before alpha is set, or it would go on changing it. done()
        // comes last, so a transition that it starts on the same object isn't cancelled here.
        scene_.transMgr.cancel(&blinking);
        blinking.alpha = 1;
        done();
    };
    scene_.transMgr.add(object, {.time = period, .kind = TransitionKind::blink, .onRepeat = repeat});
}

std::string thumbnailOf(const Character& character) {
    return roleFolder(character.typeName) + "/record_thumbs/" + pathinfo(character.spineJsonPath).basename +
           ".png";
}

void clipWithMask(LayoutNode& group, const std::string& path) {
    // The mask takes the picture's recorded size, so a path without a record fails here.
    const PictureSize size = recordedSize(path).value();
    group.centering();
    group.setMask(Mask{.texture = loadTexture(path), .width = size.width, .height = size.height});
}

Ref<Text> addDigitDisplay(Group& place, double height, const std::string& zeros, const char* litColour) {
    const auto addDigits = [&](const char* colour) {
        return createIn<Text>(
            place,
            {.text = zeros, .size = height + 32, .font = Font::digits, .colour = Colour::fromHex(colour)});
    };
    // The unlit digits go in first, to lie underneath. Nobody gets a reference to them, so they
    // keep showing `zeros`, whose length therefore sets how many digits the panel seems to have.
    addDigits("#484747");
    return addDigits(litColour);
}

}  // namespace ruxi::mini_game
