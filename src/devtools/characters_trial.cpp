/*
 * Builds a row of controls along the bottom and one group, shown_, as the stage above them. Each
 * control's action empties that stage and fills it anew: with a grid of mixtures, with one role
 * drawn by the pen, or with the walker. showMixtures() also stores the role in role_, which draw()
 * reads, so a role must have been shown before drawing.
 */
#include "devtools/characters_trial.h"

#include "app/courses/spine_record.h"
#include "engine/display/text.h"
#include "engine/files/file.h"
#include "lib/graphics/display.h"
#include "lib/start/logo.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"
#include "strokes/replay/record_player.h"

namespace ruxi::devtools {

namespace {

constexpr int columns = 4, rows = 6;
constexpr double controlsHeight = 120;

// Controls are made just for roles whose exported skeleton is among the resources.
bool isThere(const std::string& role) {
    return fileExists(roleFolder(role) + "/export/skeleton.json", Folder::resource);
}

// A character as large as a place allows, its middle in the place's.
void fit(const Ref<SpineAnimation>& role, Group& group, Vec2 middle, Vec2 room) {
    group.insert(role);
    zoomObject(*role, room);
    // The shift is measured after the zoom, because scaling about the role's origin also moves the
    // middle of its content.
    const Vec2 way = middle - role->contentBounds().centre();
    role->translate(way.x, way.y);
}

}  // namespace

void CharactersTrial::onCreate() {
    const Screen area = screen();
    createIn<Rect>(view(), area.CX, area.CY, area.RW, area.RH)->setFillColor(Colour::fromHex("FBF6EA"));
    shown_ = createIn<Group>(view());
    double x = area.L + 80;
    // The lambda advances x by 152 per control; at a width of 144 that leaves gaps of 8.
    const auto add = [&](const std::string& name, std::function<void()> act) {
        const Ref<Group> button = createIn<Group>(view(), x, area.B - controlsHeight / 2);
        button->name = name;
        createIn<Rect>(*button, 0, 0, 144, 70, 35)->setFillColor(1, 1, 1);
        createIn<Text>(
            *button, {.text = name, .size = 28, .font = Font::rounded, .colour = Colour::fromHex("4A2F3A")});
        component::add<component::Button>(*button, {.onRelease = std::move(act)});
        x += 152;
    };
    for (const char* role : {"animal", "human", "photo", "monster3", "face3", "stickman3", "zawu"}) {
        if (!isThere(role)) continue;
        add(role, [this, role] { showMixtures(role); });
        // role_ is empty until the first role is found, so that one is shown at once and the later
        // ones wait for a tap.
        if (role_.empty()) showMixtures(role);
    }
    if (!role_.empty()) add("draw", [this] { draw(); });
    if (isThere("walker")) add("walker", [this] { walk(); });
}

void CharactersTrial::onShow(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo();
}

void CharactersTrial::showMixtures(const std::string& role) {
    role_ = role;
    shown_->removeChildren();
    const Screen area = screen();
    // The folder is read into one Combination, from which all the cells get their mixtures.
    const Combination combination(roleFolder(role));
    const Vec2 cell{area.RW / columns, (area.RH - controlsHeight) / rows};
    for (int i = 0; i < columns * rows; ++i)
        fit(createCombinedRole(combination), *shown_,
            {area.L + (i % columns + 0.5) * cell.x, area.T + (i / columns + 0.5) * cell.y}, cell * 0.92);
}

void CharactersTrial::draw() {
    shown_->removeChildren();
    const Screen area = screen();
    // This is a fresh mixture of the role, not one of those in the grid. It stays faint under the
    // pen and becomes opaque when the player has completed all parts.
    const Ref<SpineRecord> role = createCombinedRole(Combination(roleFolder(role_)));
    fit(role, *shown_, {area.CX, area.CY - controlsHeight / 2}, {area.RW - 100, area.RH - 380});
    role->alpha = 0.25;
    const auto player = createIn<RecordPlayer>(*shown_, {}, role->getRecordData().outline);
    player->translate(area.CX, area.CY);
    player->onAllComplete.add([role] { role->alpha = 1; });
    player->play();
}

void CharactersTrial::walk() {
    shown_->removeChildren();
    const Screen area = screen();
    const Ref<SpineAnimation> walker = createIn<SpineAnimation>(*shown_, "walker");
    fit(walker, *shown_, {area.CX, area.CY}, {area.RW / 2, area.RH / 2});
    walker->mixAll();
    // The button belongs to the walker, so a Ref in its action would let the walker hold itself
    // alive; a plain pointer does not.
    const auto wave = [walker = walker.get()] {
        walker->play(0, "wave");
        walker->latePlay(0, "walk", {.loop = true});
    };
    component::add<component::Button>(*walker, {.onRelease = wave});
    wave();
}

}  // namespace ruxi::devtools
