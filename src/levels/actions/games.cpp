/*
 * Creates mini games from named level objects, and starts, stops and signals them by id.
 * `insert_game` builds a game from its script and gives it the id; the other orders look a game up
 * with findMiniGame() and do nothing if there is none. The games are kept in the context's
 * insertedGames, so a game has to be inserted before an order can reach it.
 */
#include "levels/actions/action_table.h"
#include "levels/games/mini_games.h"
#include "levels/runtime/helper.h"
#include "lib/system/logger.h"

namespace ruxi::levels {

namespace {

void insertGame(LevelContext& ctx, Action& action) {
    const std::vector<std::string> names = namesIn(action.text("list"));
    // A list that names nothing makes no game, and no error either.
    if (names.empty()) return;
    GameObjects objects;
    // Every name is resolved before the game is created, so the script gets all its objects at
    // once, in the order of the list.
    for (const std::string& name : names) objects.add(action.require(name));
    const Ref<MiniGameBase> game =
        createMiniGame(action.text("script"), action.piece(), ctx, objects, action.extension);
    // The id is set before the game joins the list, so it never stands there without one.
    game->triggerID = action.text("id");
    ctx.insertedGames.add(game);
}

void play(LevelContext& ctx, Action& action) {
    if (const Ref<MiniGameBase> game = findMiniGame(ctx, action, action.text("id"))) game->play();
}

void stop(LevelContext& ctx, Action& action) {
    if (const Ref<MiniGameBase> game = findMiniGame(ctx, action, action.text("id"))) game->stop();
}

void emitSignal(LevelContext& ctx, Action& action) {
    const Ref<MiniGameBase> game = findMiniGame(ctx, action, action.text("id"));
    if (!game) return;
    // An order without a signal name emits the game's default signal. The argument is made from
    // the action in the same way as for `event_dispatcher`.
    const std::string name = action.text("signal").empty() ? game->SIG_DEFAULT : action.text("signal");
    Log.debug("mini_game_excute, sigName = " + name);
    game->signals().emit(name, signalArgument(action));
}

}  // namespace

ActionTypes gameActions() {
    return {
        {"insert_game",
         Listed::inVocabulary,
         {textProperty("id", {}).required(), textProperty("script", "base"), textProperty("list")},
         runs(insertGame)},
        {"mini_game_play", Listed::inVocabulary, {textProperty("id")}, runs(play)},
        {"mini_game_stop", Listed::inVocabulary, {textProperty("id")}, runs(stop)},
        {"mini_game_excute",
         Listed::inVocabulary,
         {textProperty("id"), textProperty("signal", "", 0, 100)},
         runs(emitSignal)},
    };
}

}  // namespace ruxi::levels
