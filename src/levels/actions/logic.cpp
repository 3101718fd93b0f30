/*
 * Sets variables, runs orders on a condition or on named objects, changes counters, watches
 * contacts and ends the game. Plain functions do their work in one call, while the contact watch
 * and the coin counter are Action classes because they keep state between runs. Nested orders go
 * back through parseAndRun, with the action's target or an object found by name. What the actions
 * share lies outside them: in the variables of the context, the counters of the parser and the
 * game of the root.
 */
#include "engine/display/touches.h"
#include "levels/actions/action_table.h"
#include "levels/runtime/custom_class_parser.h"
#include "levels/runtime/helper.h"
#include "lib/config/app.h"
#include "lib/system/logger.h"

namespace ruxi::levels {

namespace {

void doNothing(LevelContext&, Action&) {}

void setVariables(LevelContext& ctx, Action& action) {
    for (const auto& [name, value] : action.extension) {
        // Objects and functions in the extension are not variables, so they are passed over.
        if (value.object() || value.function()) continue;
        ctx.variables.set(name, value);
        Log.debug("set " + name + " = " + value.toText());
    }
}

// "$door==open". Only texts are equal: the number 1 is not "1".
bool holds(const LevelContext& ctx, const std::string& condition) {
    const std::size_t sign = condition.find("==");
    if (sign == std::string::npos) return false;
    const std::string before = condition.substr(0, sign), after = condition.substr(sign + 2);
    // The name starts after the last "=" on the left, and the expected text ends at the first "="
    // on the right, so "a=$door==open=b" compares the same as "$door==open". Without an "=" on the
    // left, npos + 1 wraps to 0 and the whole text is the name.
    const Value left = getVariable(ctx, before.substr(before.rfind('=') + 1));
    return left.text() && *left.text() == after.substr(0, after.find('='));
}

void runIf(LevelContext& ctx, Action& action) {
    // The property wins over the extension as soon as the action has it.
    const std::string conditions =
        action.has("cond") ? action.text("cond") : action.extension["condition"].toText();
    // The conditions are neither joined by "and" nor by "or": two that hold run the orders twice.
    // The second is tested after the orders of the first, which may have changed its variable.
    for (const std::string& condition : namesIn(conditions))
        if (holds(ctx, condition)) parseAndRun(ctx, action.properties["order"], action.target);
}

void runOnEach(LevelContext& ctx, Action& action) {
    for (const std::string& name : namesIn(action.text("targets")))
        parseAndRun(ctx, action.properties["order"], findLevelObject(ctx, name, action.piece()));
}

void count(LevelContext& ctx, Action& action) {
    const std::string id = action.text("id");
    // Without an id this takes the counters that the parser finds for the action's piece,
    // otherwise the one object named.
    const std::vector<Ref<DisplayObject>> objects =
        id.empty() ? ctx.parser().counters(action.piece())
                   : std::vector{findLevelObject(ctx, id, action.piece())};
    for (const Ref<DisplayObject>& object : objects) {
        // Points at the parser's stored value, so the addition below changes the counter itself.
        // Objects without a counter give null and are skipped.
        double* value = ctx.parser().actionCounterValue(object);
        if (!value) continue;
        *value += action.number("delta");
        Log.debug((id.empty() ? "Monitor " : "Unique monitor ") + uniqueNameOf(object) +
                  " counter = " + Value(*value).toText());
    }
}

// Runs orders when its target meets another object, or parts from it. Each run arms it afresh.
class OnContact : public Action {
  public:
    OnContact(ActionSetup setup, physics::CollisionPhase phase) : Action(std::move(setup)), phase_(phase) {}
    void removeSelf() override { watch_.reset(); }

  private:
    void run(LevelContext& context) override {
        // Taken off the list first, so a run that finds no other object leaves the action
        // unlisted, and a second run does not list it twice.
        context.enterFrames.remove(this);
        // An object passed along in the extension wins over the name in "with".
        Ref<DisplayObject> other = extension["ext_with"].object();
        if (!other) other = findLevelObject(context, text("with"), piece());
        if (!other) return;
        context.enterFrames.add(this);
        // The callback takes references, so the action and its context still exist whenever a
        // contact is reported.
        watch_ = watchContacts(context, {target, other, phase_, flag("repeatable")},
                               [self = Ref(this), context = Ref(&context)] {
                                   parseAndRun(*context, self->properties["order"], self->target);
                               });
    }

    physics::CollisionPhase phase_;
    Subscription watch_;
};

void endGame(LevelContext& ctx, Action&) {
    const Ref<Game> game = ctx.root().game;
    if (!game) return;
    // The flag, the loss of control and the end of touch handling take effect at once. Only
    // `finish` waits, until the car has stopped.
    game->gameFinished = true;
    game->setCarControllable(false);
    touches().unhandled().removeOwner(game.get());
    ctx.host->sndMgr->carMoveStop();
    ctx.host->sndMgr->cheer();
    // The camera is looked up late: an onLoad order runs before there is one.
    const auto finish = [game, host = ctx.host] {
        touches().clearAllFocus();
        if (host->camera) host->camera->pause();
        game->finish();
    };
    // Without a car there is nothing to wait for, so the game finishes within this call.
    ctx.car ? ctx.car->stop(finish) : finish();
}

class CoinCounter : public Action {
  public:
    explicit CoinCounter(ActionSetup setup) : Action(std::move(setup)) {
        const Ref<Game> game = ctx->root().game;
        // Counted at creation, so in test mode a coin is included even if its action never runs.
        if (game && app().config.testMode && ctx->spineObjects.find(target->idText())) game->countTestCoin();
    }

  private:
    void run(LevelContext& context) override {
        const Ref<Game> game = context.root().game;
        // exchange returns the old value, so only the first run counts. It comes before the test
        // for a game, so a first run without one uses up the coin as well.
        if (!std::exchange(isInitialized_, true) && game) game->countCoin();
    }

    bool isInitialized_ = false;
};

void die(LevelContext& ctx, Action&) {
    if (const Ref<Game> game = ctx.root().game) game->gameFailed();
}

// The only script is "base", and none of its methods does anything.
void runScript(LevelContext&, Action& action) {
    if (action.text("name") != "base") throw missingError("script", action.text("name"), action.target);
}

// Takes the place of a maker in the table, so the error comes when the action is created and not
// when it runs.
Ref<Action> refuseTest(ActionSetup setup) {
    throw ProgramError("action test has no execute, target=" + uniqueNameOf(setup.target));
}

}  // namespace

ActionTypes logicActions() {
    using enum Listed;
    // Shared by both contact actions, which differ only in the phase given to OnContact.
    const Schema contact = {textProperty("with", {}).required(), textProperty("order"),
                            flagProperty("repeatable", true)};
    return {
        {"set", inVocabulary, {}, runs(setVariables)},
        {"if", inVocabulary, {textProperty("cond", {}), textProperty("order", {})}, runs(runIf)},
        {"let", inVocabulary, {textProperty("targets", {}), textProperty("order", {})}, runs(runOnEach)},
        {"counter", inVocabulary, {textProperty("id"), numberProperty("delta", 0, -1000, 1000)}, runs(count)},
        {"collide_began", inVocabulary, contact, makes<OnContact>(physics::CollisionPhase::began)},
        {"collide_ended", inVocabulary, contact, makes<OnContact>(physics::CollisionPhase::ended)},
        {"game_end", inVocabulary, {}, runs(endGame)},
        {"test", inVocabulary, {}, refuseTest},
        {"sprite_insert", inVocabulary, {}, runs(doNothing)},  // a mark for the loader of scene exports
        {"coin_counter", outside, {}, makes<CoinCounter>()},
        {"die", outside, {}, runs(die)},
        {"null", outside, {}, runs(doNothing)},
        {"script", outside, {textProperty("name", "base"), textProperty("method", "run")}, runs(runScript)},
    };
}

}  // namespace ruxi::levels
