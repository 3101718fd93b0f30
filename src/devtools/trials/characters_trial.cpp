/*
 * Shows skeleton characters in one shared group, which each view empties before it fills it again.
 * A row of controls is made for the roles whose exported skeleton exists, and the first of them is
 * shown at once. showMixtures alone sets role_, and most of the second row's views build their
 * content from it, so that row is added only when a role was found.
 */
#include "devtools/trials/characters_trial.h"

#include "app/courses/character.h"
#include "app/courses/spine_partial_render.h"
#include "app/courses/spine_record.h"
#include "app/tools/reference_diagram.h"
#include "app/tools/wheel_tutorial.h"
#include "engine/display/text.h"
#include "engine/files/file.h"
#include "lib/graphics/display.h"
#include "lib/start/logo.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"
#include "strokes/drawing/record_data_mesh.h"
#include "strokes/replay/record_player.h"

namespace ruxi::devtools {

namespace {

constexpr int characterColumns = 4, rows = 6;
constexpr double choicesHeight = 200;

// The exported skeleton stands for the whole role: without it, the role gets no control.
bool isThere(const std::string& role) {
    return fileExists(roleFolder(role) + "/export/skeleton.json", Folder::resource);
}

// A character as large as a place allows, its middle in the place's.
void fit(const Ref<SpineAnimation>& role, Group& group, Vec2 middle, Vec2 room) {
    group.insert(role);
    zoomObject(*role, room);
    // Centred after scaling, so that the visible middle, and not the skeleton's own origin, lands
    // on the place given.
    role->centreContents();
    role->translate(middle.x, middle.y);
}

}  // namespace

void CharactersTrial::onCreate() {
    const Screen area = screen();
    createIn<Rect>(view(), area.CX, area.CY, area.RW, area.RH)->setFillColor(Colour::fromHex("FBF6EA"));
    shown_ = createIn<Group>(view());
    // The controls share a band 200 high at the bottom. The first row's centre is 145 above the
    // lower edge and the second, 90 further down, 55 above it.
    Vec2 place{area.L + 80, area.B - choicesHeight + 55};
    const auto add = [&](const std::string& name, std::function<void()> act) {
        const Ref<Group> button = createIn<Group>(view(), place.x, place.y);
        button->name = name;
        createIn<Rect>(*button, 0, 0, 144, 70, 35)->setFillColor(1, 1, 1);
        createIn<Text>(
            *button, {.text = name, .size = 28, .font = Font::rounded, .colour = Colour::fromHex("4A2F3A")});
        component::add<component::Button>(*button, {.onRelease = std::move(act)});
        // A button is 144 wide, so a step of 152 leaves a gap of 8.
        place.x += 152;
    };
    for (const char* role : {"animal", "human", "photo", "monster3", "face3", "stickman3", "zawu"}) {
        if (!isThere(role)) continue;
        add(role, [this, role] { showMixtures(role); });
        // True only for the first role found, since showMixtures fills role_.
        if (role_.empty()) showMixtures(role);
    }
    if (isThere("walker")) add("walker", [this] { walk(); });
    // Without a role, the controls below would have no folder to read from.
    if (role_.empty()) return;
    place = {area.L + 80, place.y + 90};
    add("draw", [this] { draw(); });
    add("parts", [this] { showParts(); });
    add("views", [this] { showViews(); });
    add("card", [this] { showCard(); });
    add("wheel", [this] { showWheel(); });
}

void CharactersTrial::onShow(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo();
}

void CharactersTrial::showMixtures(const std::string& role) {
    role_ = role;
    shown_->removeChildren();
    const Screen area = screen();
    const Combination combination(roleFolder(role));
    const Vec2 cell{area.RW / characterColumns, (area.RH - choicesHeight) / rows};
    // Fills the grid row by row. With four columns, i = 6 gives column 2 and row 1, so its centre
    // is 2.5 cells from the left and 1.5 from the top. The added half leads to the middle of a
    // cell.
    for (int i = 0; i < characterColumns * rows; ++i)
        fit(createCombinedRole(combination), *shown_,
            {area.L + (i % characterColumns + 0.5) * cell.x, area.T + (i / characterColumns + 0.5) * cell.y},
            cell * 0.92);
}

void CharactersTrial::draw() {
    shown_->removeChildren();
    const Screen area = screen();
    const Ref<SpineRecord> role = createCombinedRole(Combination(roleFolder(role_)));
    fit(role, *shown_, {area.CX, area.CY - choicesHeight / 2}, {area.RW - 100, area.RH - 380});
    // The finished role stays faint beneath the strokes while they are drawn, and turns opaque
    // once the player has completed all of them.
    role->alpha = 0.25;
    const auto player = createIn<RecordPlayer>(*shown_, {}, role->getRecordData().outline);
    player->translate(area.CX, area.CY);
    player->onAllComplete.add([role] { role->alpha = 1; });
    player->play();
}

void CharactersTrial::showParts() {
    shown_->removeChildren();
    const Screen area = screen();
    const Combination role(roleFolder(role_));
    const auto& lists = role.data().bones;
    const double width = area.RW / static_cast<double>(lists.size());
    for (std::size_t column = 0; column < lists.size(); ++column) {
        // Each list of variants gets a column and divides the height by its own length: with 1800
        // to share, four variants get 450 each, the first centred 225 below the top. An empty list
        // leaves its column blank.
        const double height = (area.RH - choicesHeight) / static_cast<double>(lists[column].size());
        Vec2 middle{area.L + (column + 0.5) * width, area.T + height / 2};
        for (const std::string& variant : lists[column]) {
            const PartialRenderOptions options{getTargetPartials(role, variantType(variant))};
            fit(ruxi::create<SpinePartialRender>(variantSkeletonFile(role_, variant), options), *shown_,
                middle, Vec2{width, height} * 0.85);
            middle.y += height;
        }
    }
}

void CharactersTrial::showViews() {
    shown_->removeChildren();
    const Screen area = screen();
    // The mixture is written to a file once and all the views load that file. Combining anew for
    // each could give four different characters.
    const SkeletonFile file = Combination(roleFolder(role_)).createCombinedJsonFile();
    const Ref<SpineRecord> sketched = ruxi::create<SpineRecord>(file.path);
    // Only parts drawn from recorded strokes get a mesh; a part with another kind of view gives
    // null here and is passed over.
    for (const RolePart& part : sketched->parts())
        if (const Ref<RecordDataMesh> drawn = part.view.as<RecordDataMesh>()) drawn->createMesh();
    const Ref<SpineAnimation> views[] = {ruxi::create<SpineRecord>(file.path),
                                         ruxi::create<SpineNormal>(file.path),
                                         ruxi::create<SpineDrawPlayer>(file.path), sketched};
    const Vec2 cell{area.RW / 2, (area.RH - choicesHeight) / 2};
    // Two by two: i = 3 goes to the right column of the lower row. The count has to match the
    // array above.
    for (int i = 0; i < 4; ++i)
        fit(views[i], *shown_, {area.L + (i % 2 + 0.5) * cell.x, area.T + (i / 2 + 0.5) * cell.y},
            cell * 0.92);
}

void CharactersTrial::showCard() {
    shown_->removeChildren();
    const Screen area = screen();
    const Ref<Rect> sheet = createIn<Rect>(*shown_, area.CX, area.CY, area.RW / 2, area.RH / 2);
    const auto card =
        createIn<ReferenceDiagram>(*shown_, {roleFolder(role_) + "/record_thumbs/skeleton.png"}, *this);
    // The listener holds a plain pointer, so it does not keep the card alive. Sheet and card are
    // children of the same group and leave together when it is emptied.
    sheet->addTouchListener([card = card.get()](TouchEvent& event) {
        if (event.phase == TouchPhase::began) card->adjust();
        if (event.phase == TouchPhase::ended) card->resumeFromAdjust();
        return true;
    });
    card->toggle();
}

void CharactersTrial::showWheel() {
    constexpr double size = 760;
    shown_->removeChildren();
    const Screen area = screen();
    // The disc has the same diameter as the wheel that is painted over it.
    createIn<Circle>(*shown_, area.CX, area.CY, size / 2);
    const auto brush = std::make_shared<BaseBrush>(BrushLook{"brush_test04", 30, Colour::fromHex("4A2F3A")});
    createIn<WheelTutorial>(*shown_, {"painted wheel", size, size, 40, brush})->translate(area.CX, area.CY);
}

void CharactersTrial::walk() {
    shown_->removeChildren();
    const Screen area = screen();
    const Ref<SpineAnimation> walker = createIn<SpineAnimation>(*shown_, "walker");
    fit(walker, *shown_, {area.CX, area.CY}, {area.RW / 2, area.RH / 2});
    walker->mixAll();
    // A plain pointer again, because the button that stores this function belongs to the walker: a
    // counted reference would make the walker hold itself.
    const auto wave = [walker = walker.get()] {
        walker->play(0, "wave");
        // Queued on the same track as the wave, so the walk starts after it and then loops. A tap
        // on the walker plays the pair again.
        walker->latePlay(0, "walk", {.loop = true});
    };
    component::add<component::Button>(*walker, {.onRelease = wave});
    wave();
}

}  // namespace ruxi::devtools
