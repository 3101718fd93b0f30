/*
 * Gives each slot a card and a goal, feeds the shapes to a picker, and ends the game when the last
 * slot is filled. A right drop comes back through land(), which picks one of three flights, and
 * each of these ends in countMatch(). The count sends the game's own signal, for which start() has
 * registered onAllMatched(). Cards and standing shapes gather in generateObjects_, which is both
 * the train's cargo and the list to clean up.
 */
#include "levels/games/matching/train_match.h"

#include "engine/display/helpers.h"
#include "engine/physics/joint.h"
#include "levels/games/departure.h"
#include "levels/games/matching/match_picker.h"
#include "levels/runtime/helper.h"

namespace ruxi::levels {

namespace {

constexpr std::string_view slotWord = "num";
constexpr const char* trainSound = "minigame_train_move";
constexpr double signalDelay = 200, departureDelay = 1000;
constexpr double standingHeight = 0.48;  // of a shape's middle above the wagon's floor, in its own heights

std::vector<Ref<DisplayObject>> slotsOf(const GameObjects& objects) {
    std::vector<Ref<DisplayObject>> slots = objects.objects;
    std::erase_if(slots,
                  [](const auto& object) { return extIdOf(object).find(slotWord) == std::string::npos; });
    return slots;
}

// Cuts the first "num" out of the slot's mark: "num2" gives "2", while a bare "num" leaves nothing
// and throws like a missing region. The mark must contain the word, which slotsOf() has made sure
// of.
Ref<DisplayObject> regionOf(const Ref<DisplayObject>& slot, const GameObjects& objects) {
    std::string mark = extIdOf(slot);
    mark.erase(mark.find(slotWord), slotWord.size());
    if (Ref<DisplayObject> region = mark.empty() ? nullptr : objects.find(mark)) return region;
    throw ProgramError("MiniGame TrainMatch Error! There is no match object for " + extIdOf(slot) + " in " +
                       levelNameOf(slot));
}

}  // namespace

void TrainMatch::init(const GameObjects& objects, const Values&) {
    SIG_DEFAULT = "start_transport_objects";
    gameEndObject_ = objects.endObject;
    if (hasTrain()) trainTail_ = objects.require("train_tail", id.get());

    const MatchType type = initMatchType();
    const std::vector<MatchPair> pairs = MatchPicker::drawPairs(type.pairs);
    const std::vector<Ref<DisplayObject>> slots = slotsOf(objects);
    if (slots.size() > pairs.size())
        throw ProgramError("no shape is left for the wagon " + extIdOf(slots[pairs.size()]) + " in " +
                           levelNameOf(slots.back()));
    emptySlots_ = slots.size();

    MatchPickerOptions picker{.wrongPlaces = objects.objects,
                              .emptiesCells = true,
                              .onRightDrop = std::bind_front(&TrainMatch::land, this, type.landing)};
    // Pairs beyond the slots still become items, but without a goal: with 6 pairs and 4 slots,
    // items 4 and 5 have none.
    for (std::size_t i = 0; i < pairs.size(); ++i) {
        MatchItem& item = picker.items.emplace_back(MatchItem{.path = pairs[i].shape});
        if (i < slots.size()) item.waiting.push_back(makeGoal(slots[i], objects, pairs[i]));
    }
    setPicker(createIn<MatchPicker>(*view, *this, std::move(picker)));
}

MatchGoal TrainMatch::makeGoal(const Ref<DisplayObject>& slot, const GameObjects& objects,
                               const MatchPair& pair) {
    const MatchGoal goal{regionOf(slot, objects), MatchCard::createOn(*slot, pair)};
    attach(goal.card, slot);
    return goal;
}

// A carrier without a body never moves, so there is nothing to weld to.
void TrainMatch::attach(const Ref<DisplayObject>& object, const Ref<DisplayObject>& carrier) {
    // Noted before the check for a body, so that departure and onRemove() also reach objects on
    // carriers that have none.
    generateObjects_.push_back(object);
    if (!physics::bodyOf(*carrier)) return;
    physics::addBody(*object, {.isSensor = true, .fixedRotation = true, .gravityScale = 0});
    if (const Ref<physics::Joint> weld = physics::weldJoint(object, carrier, {object->x, object->y}))
        weld->dampingRatio = 1;
}

void TrainMatch::land(Landing landing, const Ref<DisplayObject>& piece, const MatchGoal& goal) {
    transMgr.add(piece, landing == Landing::standsInWagon ? flightIntoWagon(*piece, goal)
                        : landing == Landing::fadesAway   ? fadingFlight(*piece, goal)
                                                          : flightOntoSilhouette(*piece, goal));
}

TransitionOptions TrainMatch::flightOntoSilhouette(const DisplayObject& piece, const MatchGoal& goal) {
    TransitionOptions flight =
        flightTo(piece, goal.card->worldPlace(), [this, card = goal.card](DisplayObject& landed) {
            landed.removeSelf();
            card->hideSilhouette();
            card->showShape();
            countMatch();
        });
    // The ratio of sizes is applied to the scale the piece already has: at xScale 0.5 and 60 wide,
    // a card 120 wide gives 1.
    flight.xScale = piece.xScale * goal.card->contentWidth() / piece.contentWidth();
    flight.yScale = piece.yScale * goal.card->contentHeight() / piece.contentHeight();
    return flight;
}

TransitionOptions TrainMatch::flightIntoWagon(const DisplayObject& piece, const MatchGoal& goal) {
    const Bounds wagon = goal.region->contentBounds();
    // With a floor at 500 and a piece 100 high, the middle comes to 452, so the lower edge sinks 2
    // below the floor.
    const Vec2 place{wagon.centre().x, wagon.yMax - standingHeight * piece.contentHeight()};
    return flightTo(piece, place, [this, goal](DisplayObject& landed) {
        // The layer changes first, because attach() then reads x and y for the weld. The card is
        // itself attached to the slot, so the shape follows the wagon through it.
        if (Group* layer = goal.region->parent()) changeParent(&landed, *layer);
        attach(&landed, goal.card);
        countMatch();
    });
}

TransitionOptions TrainMatch::fadingFlight(const DisplayObject& piece, const MatchGoal& goal) {
    TransitionOptions flight = flightTo(piece, goal.card->worldPlace(), [this](DisplayObject& landed) {
        landed.removeSelf();
        countMatch();
    });
    flight.alpha = 0;
    return flight;
}

// Counts landings, not drops, so the signal waits for the last flight. The counter is unsigned and
// would wrap below 0, so a slot may be counted once at most.
void TrainMatch::countMatch() {
    if (--emptySlots_ == 0) timerMgr.setTimeout(signalDelay, [this] { signals().emit(SIG_DEFAULT); });
}

void TrainMatch::start() {
    signals()[SIG_DEFAULT].registerOnce([this](const Values&) { onAllMatched(); });
    ToyBrick::start();
}

void TrainMatch::onAllMatched() {
    hide();
    if (hasTrain())
        timerMgr.setTimeout(departureDelay, [this] { depart(); });
    else
        playerTrigger(gameEndObject_);
}

void TrainMatch::depart() {
    const Ref<GameSounds> sounds = ctx->host->sndMgr;
    sounds->play("minigame_train_beep");
    sounds->truckMove(trainSound);
    isRolling_ = true;
    Departure(*this, {.tail = trainTail_, .endObject = gameEndObject_, .cargo = generateObjects_})
        .start([=, this] {
            isRolling_ = false;
            sounds->truckStop(trainSound);
        });
}

// removeSelf() calls this while ctx is still set, which the sound needs. The list is emptied
// before the loop, so a change to it during removal can't disturb the iteration.
void TrainMatch::onRemove() {
    if (isRolling_) ctx->host->sndMgr->truckStop(trainSound);
    for (const Ref<DisplayObject>& object : std::exchange(generateObjects_, {})) object->removeSelf();
}

}  // namespace ruxi::levels
