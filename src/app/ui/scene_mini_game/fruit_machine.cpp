/*
 * Builds a ring of 20 fields, 14 with characters and 6 with items, and lets a light run round it.
 * resetState prepares a run and deals the characters; the lever only starts it. step then asks
 * run_ on every frame whether the light moves, and when the run is over complete acts on the lit
 * field: a character is shown as the result, the snail starts a new game, and the other items lead
 * to another run through runOn. place_ links the runs, as it holds the field that is shown and
 * from which the next run sets out.
 */
#include "app/ui/scene_mini_game/fruit_machine.h"

#include <numeric>

#include "app/animations/color_salute.h"
#include "app/animations/splats.h"
#include "app/courses/spine_record.h"
#include "engine/display/container.h"
#include "engine/display/image.h"
#include "engine/time/frames.h"
#include "lib/config/app.h"
#include "lib/graphics/display.h"
#include "lib/start/debug_overlay.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"

namespace ruxi::mini_game {

namespace {

using Item = FruitMachine::Item;
using enum FruitMachine::Item;

// clang-format off
constexpr std::array<Item, ringSize> ring{
    none, none, rocket, none, none, paintPot,  // the top row, to the right
    none, none, none, reverse,              // down
    none, none, none, none, none, octopus,  // the bottom row, to the left
    none, popper, none, snail};             // up
// clang-format on

constexpr double showMargin = 64, thumbnailMargin = 16;
constexpr double fieldOutline = 8, fieldCornerRadius = 32, lightRim = 24;
constexpr double swapTime = 300;  // of the thumbnails, for a new game
constexpr double lightBlinkTime = 800, displayBlinkTime = 1000;
constexpr int lightBlinks = 3;
constexpr double testSquareSize = 100;

// It lies behind the field's picture, which stays clear. Its rim sets it off from the coloured fields.
Ref<Rect> createLight(Group& parent, Vec2 place, const LayoutRecord& field) {
    const Ref<Rect> light = createIn<Rect>(parent, place.x, place.y, field.width - fieldOutline,
                                           field.height - fieldOutline, fieldCornerRadius);
    light->name = "light";
    light->setFillColor(Colour::fromHex("#ff9540"));
    light->strokeColour = Colour::fromHex("#f0402c");
    light->strokeWidth = lightRim;
    light->isVisible = false;
    return light;
}

}  // namespace

// --- Building

void FruitMachine::init() {
    const Ref<LayoutNode> layout = addLayout();
    const Ref<LayoutNode> slots = layout->getChild("slots").as<LayoutNode>();
    clipWithMask(*slots, "assets/images/scene/game/frame_mask.png");
    show_ = layout->getChild("show").as<Group>();
    // Pictures are zoomed to this size, which leaves 32 free on each side of the display.
    showSize_ = {layout->info("show").width - showMargin, layout->info("show").height - showMargin};

    characters_ = wholeCharacters(typeName_);
    for (const Character& character : characters_) {
        const Ref<SpineRecord> role = character.createRole();
        role->centreContents();
        portraits_.push_back(addToDisplay(role));
    }
    // Cells are numbered from 1 in ring order, and items do not count: places 0 and 1 are slots
    // "1" and "2", the rocket has place 2, and place 3 is slot "3".
    for (int place = 0, cells = 0; place < ringSize; ++place) {
        Field& field = fields_[place];
        field.item = ring[place];
        if (field.item == none)
            addCell(field, *slots, ++cells);
        else
            addItem(field, *layout);
    }
    initTrigger(layout->getChild("trigger"), 90, [this] { startRun(); });
    initTestModeTrigger();
    resetState();
}

void FruitMachine::addCell(Field& field, const LayoutNode& slots, int number) {
    const std::string key = std::to_string(number);
    const LayoutRecord& record = slots.info(key);
    Group& slot = *slots.getChild(key).as<Group>();
    // The light is created before the cell, so the thumbnails are drawn over it.
    field.light = createLight(slot, {}, record);
    field.cell = createIn<Container>(slot, 0, 0, record.width, record.height);
}

void FruitMachine::addItem(Field& field, LayoutNode& layout) {
    const std::string key = "item" + std::to_string(static_cast<int>(field.item));
    const Ref<DisplayObject> icon = layout.getChild(key);
    field.light = createLight(layout, {icon->x, icon->y}, layout.info(key));
    // Taking over the icon's index puts the light directly behind the icon.
    layout.insert(layout.indexOf(icon.get()), field.light);
    field.picture = addToDisplay(ruxi::create<Image>(imagePath(key + "-large")));
    field.picture->name = key;
}

Ref<DisplayObject> FruitMachine::addToDisplay(const Ref<DisplayObject>& picture) {
    show_->insertNeutral(picture);
    zoomObject(*picture, showSize_);
    // Every picture for the display is loaded once and stays there hidden; updateShow only
    // switches which one is visible.
    picture->isVisible = false;
    return picture;
}

void FruitMachine::initTestModeTrigger() {
    const Ref<Rect> square = createIn<Rect>(*this, screen().R - testSquareSize / 2,
                                            screen().B - testSquareSize / 2, testSquareSize, testSquareSize);
    square->name = "test square";
    square->isVisible = app().config.testMode;
    square->isHitTestable = true;
    component::add<component::Button>(*square, {.onRelease = [this] {
        lengths_.startTest();
        // The run that waits for the lever has its length already, so the first test length has to
        // replace it here. The later ones are fetched by resetState.
        run_.length = lengths_.next(random());
        logOnScreen("testMode:" + std::to_string(run_.length - RunLengths::stepPastMin));
    }});
}

// --- A new game

void FruitMachine::again() {
    // This has to come first: resetState sets place_ to the resting place, and the lit field could
    // then no longer be found.
    fields_[place_].light->isVisible = false;
    Machine::again();
}

void FruitMachine::resetState() {
    run_ = LightRun({}, lengths_.next(random()));
    // The cells get their pictures here, so the display can be updated only afterwards.
    randomItems();
    updateShow(restingPlace);
}

// Deals the shuffled characters to the cells. Cells that are left over repeat random ones.
void FruitMachine::randomItems() {
    std::vector<int> order(characters_.size());
    std::iota(order.begin(), order.end(), 0);
    random().shuffle(order);
    std::size_t dealt = 0;
    for (Field& field : fields_) {
        if (field.item != none) continue;
        // With 10 characters for the 14 cells, the first 10 cells get one each and the last 4 draw
        // at random. With more than 14, some are left out of this game.
        field.character = dealt < order.size() ? order[dealt++] : random().pick(order);
        field.picture = portraits_[field.character];
        showThumbnail(field);
    }
}

void FruitMachine::showThumbnail(const Field& field) {
    // Looked up before the new thumbnail is added, which would otherwise be the last child itself.
    // An empty cell has no old one, and its thumbnail appears without a transition.
    const Ref<DisplayObject> old = field.cell->child(field.cell->count() - 1);
    const Ref<Image> thumbnail = createIn<Image>(*field.cell, thumbnailOf(characters_[field.character]));
    zoomObject(*thumbnail, {field.cell->width() - thumbnailMargin, field.cell->height() - thumbnailMargin});
    if (!old) return;
    const auto halved = [](const DisplayObject& object) -> TransitionOptions {
        return {.time = swapTime, .xScale = object.xScale / 2, .yScale = object.yScale / 2, .alpha = 0};
    };
    // Both use half of their own scale: an old thumbnail at 0.6 shrinks to 0.3 while it fades, and
    // a new one at 0.6 grows from 0.3, because its values are where it starts. The old one is
    // removed at the end.
    TransitionOptions out = halved(*old), in = halved(*thumbnail);
    out.onComplete = [](DisplayObject& gone) { gone.removeSelf(); };
    in.kind = TransitionKind::from;
    scene_.transMgr.add(old, std::move(out));
    scene_.transMgr.add(thumbnail, std::move(in));
}

void FruitMachine::updateShow(int place) {
    place_ = place;
    // Cells with the same character share one portrait, so the comparison is by picture and not by
    // place.
    for (const Ref<DisplayObject>& picture : show_->children())
        picture->isVisible = picture == fields_[place].picture;
}

// --- The light

void FruitMachine::startRun() {
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { step(); }, this);
}

// Another run from the lit field, at full speed from the start.
void FruitMachine::runOn(int direction, double interval) {
    // The first interval equals the least one, so there is no speeding up. The length is drawn
    // directly and not through lengths_, so these runs use up no test length.
    run_ = LightRun({place_, direction, interval, interval}, RunLengths::draw(random()));
    startRun();
}

void FruitMachine::step() {
    if (!run_.tick(random())) return;
    // The old light goes out before updateShow, which changes place_.
    fields_[place_].light->isVisible = false;
    updateShow(run_.place());
    const Field& lit = fields_[place_];
    lit.light->isVisible = true;
    playSpinSound();
    if (!run_.isOver()) return;

    // Ended before complete is called, since that may start the next run and store a new
    // subscription in the same member.
    everyTick_.reset();
    // The reverse field sends the light back at once; the others blink and chime first.
    if (lit.item == reverse) return complete();
    const auto chime = [this] { playSound("stop"); };
    blink(lit.light, lightBlinkTime, lightBlinks, chime, [this] { complete(); });
}

void FruitMachine::complete() {
    const Field& lit = fields_[place_];
    switch (lit.item) {
        case none:
            return showResult(characters_[lit.character]);
        case rocket:
            return runOn(1, LightRun::rocket);
        case reverse:
            return runOn(-1, LightRun::fastest);
        case snail:
            return playAnimation(nullptr, 5);
        case paintPot:
            return playAnimation(createIn<animations::OilSplats>(*this, scene_), 6);
        case octopus:
            return playAnimation(createIn<animations::InkSplats>(*this, scene_), 6);
        case popper:
            return playAnimation(createIn<animations::ColorSalute>(*this, scene_), 5);
    }
}

// The display blinks while the effect plays. The snail has none, and ends the game.
void FruitMachine::playAnimation(const Ref<animations::ScreenEffect>& effect, int blinks) {
    // An effect is stopped when its blinking ends but is removed only here, when the next item
    // replaces it.
    if (effect_) effect_->removeSelf();
    effect_ = effect;
    if (effect_) effect_->startPlay();
    blink(show_, displayBlinkTime, blinks, {}, [this] {
        // effect_ is empty only after the snail, so this is what tells a new game from another
        // run.
        if (!effect_) return again();
        effect_->stopPlay();
        runOn(1, LightRun::fastest);
    });
}

}  // namespace ruxi::mini_game
