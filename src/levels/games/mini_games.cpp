/*
 * Turns script names into games and finds the game an order is meant for. Creation looks the name
 * up in a fixed table, constructs the class and runs init(), so a caller gets either a game that
 * is built or an exception. The searches go through the context's two lists, one for inserted
 * games and one for the others, except that findMiniGame() returns a sub-level's own game
 * directly.
 */
#include "levels/games/mini_games.h"

#include <algorithm>

#include "engine/base/error.h"
#include "levels/games/controlled/boat_transport_car.h"
#include "levels/games/controlled/cannon.h"
#include "levels/games/controlled/car_transport_box.h"
#include "levels/games/controlled/car_transport_car.h"
#include "levels/games/controlled/cranked_games.h"
#include "levels/games/matching/match.h"
#include "levels/games/matching/train_match.h"
#include "levels/games/transport_objects.h"

namespace ruxi::levels {

namespace {

struct Script {
    std::string_view name;
    Ref<MiniGameBase> (*make)(const Ref<LevelPiece>&, LevelContext&);
};

// Gives the constructors one common signature, so that the table can hold them as plain function
// pointers.
template <class T>
Ref<MiniGameBase> make(const Ref<LevelPiece>& piece, LevelContext& ctx) {
    return new T(piece, ctx);
}

constexpr Script scripts[] = {
    {"base", make<MiniGameBase>},
    {"default", make<MiniGameBase>},
    {"transport_objects", make<TransportObjects>},
    {"toy_brick", make<ToyBrick>},
    {"match", make<Match>},
    {"train_match", make<TrainMatch>},
    {"stone_match", make<StoneMatch>},
    {"control", make<Control>},
    {"control_cable_car", make<ControlCableCar>},
    {"control_elevator", make<ControlElevator>},
    {"control_joystick_elevator", make<ControlJoystickElevator>},
    {"control_stone", make<ControlStone>},
    {"boat_transport_car", make<BoatTransportCar>},
    {"car_transport_box", make<CarTransportBox>},
    {"car_transport_car", make<CarTransportCar>},
    {"cannon", make<Cannon>},
};

const Script& scriptNamed(const std::string& name) {
    const auto found = std::ranges::find(scripts, name, &Script::name);
    if (found == std::end(scripts)) throw ProgramError("mini game " + name + " not exists");
    return *found;
}

}  // namespace

void requireScript(const std::string& script) {
    // The result is dropped; the exception for an unknown name is what counts.
    scriptNamed(script);
}

Ref<MiniGameBase> createMiniGame(const std::string& script, const Ref<LevelPiece>& piece, LevelContext& ctx,
                                 const GameObjects& objects, const Values& extension) {
    const Ref<MiniGameBase> game = scriptNamed(script).make(piece, ctx);
    try {
        game->init(objects, extension);
    } catch (...) {
        // The constructor has already put the view into its layer, and init() may have added more
        // before it threw. Without this they would stay there, with no game for the caller to
        // remove.
        game->removeSelf();
        throw;
    }
    return game;
}

void createSubLevelGame(const std::string& script, const Ref<LevelPiece>& piece, LevelContext& subLevel,
                        const Values& extension) {
    GameObjects marked;
    for (const Ref<DisplayObject>& object : piece->allLevelSprites())
        if (!extIdOf(object).empty()) marked.add(object);
    // init() has to succeed first: when it throws, the context keeps the game and the list it had.
    const Ref<MiniGameBase> game = createMiniGame(script, piece, subLevel, marked, extension);
    subLevel.game = game;
    subLevel.miniGames.add(game);
}

Ref<MiniGameBase> findMiniGameByLoaderID(const LevelContext& ctx, const LevelPiece* piece,
                                         const std::string& triggerID) {
    const bool isInserted = !triggerID.empty();
    Ref<MiniGameBase> elsewhere;
    for (const Ref<MiniGameBase>& game :
         (isInserted ? ctx.insertedGames : ctx.miniGames).all<MiniGameBase>()) {
        if (game->triggerID != triggerID) continue;
        if (game->id.get() == piece) return game;
        // Kept as a fallback while the search goes on for one on the right piece. Without a
        // trigger id there is no fallback, and the result is null.
        if (isInserted && !elsewhere) elsewhere = game;
    }
    return elsewhere;
}

Ref<MiniGameBase> findMiniGame(const LevelContext& ctx, const Action& action, const std::string& triggerID) {
    if (ctx.isSubLevel()) return ctx.game.as<MiniGameBase>();
    if (!triggerID.empty()) return findMiniGameByLoaderID(ctx, action.piece(), triggerID);
    Ref<MiniGameBase> latest;
    // An equal number lets the later entry win: play numbers 0 and 0 give the second game, 2 and 1
    // the first.
    for (const Ref<MiniGameBase>& game : ctx.insertedGames.all<MiniGameBase>())
        if (game->id.get() == action.piece() && (!latest || game->playNumber() >= latest->playNumber()))
            latest = game;
    return latest;
}

}  // namespace ruxi::levels
