/*
 * Finds what belongs to a name: a maker that is called to build a game on a view, or the list of
 * games for a fruit. Both lookups throw for an unknown name before anything else happens, so a
 * wrong game name leaves the music playing.
 */
#include "spare/game/game_manager.h"

#include "lib/media/sound_manager.h"

namespace ruxi::spare {

std::shared_ptr<BaseGame> createGame(const GameTable& games, const std::string& name,
                                     const Ref<Group>& view) {
    const auto found = games.find(name);
    if (found == games.end()) throw ProgramError("there is no game " + name);
    SoundManager().stopCommonBg();
    const std::shared_ptr<BaseGame> game = found->second(view);
    try {
        game->create();
    } catch (...) {
        // A create that fails halfway may leave things behind, so exit must cope with a partly
        // created game. The error then goes on to the caller.
        game->exit();
        throw;
    }
    return game;
}

std::vector<std::string> fruitGames(std::string_view key) {
    static const std::map<std::string_view, std::string> fruits = {
        {"PEAR", "pear"},           {"BANANA", "banana"},         {"DURIAN", "durian"},
        {"GRAPE", "grape"},         {"KIWIFRUIT", "kiwifruit"},   {"MANGO", "mango"},
        {"ORANGE", "orange"},       {"PEACH", "peach"},           {"APPLE", "apple"},
        {"PINEAPPLE", "pineapple"}, {"STRAWBERRY", "strawberry"}, {"WATERMELON", "watermelon"}};
    const auto found = fruits.find(key);
    // The match is exact: "PEAR" is found, "pear" throws.
    if (found == fruits.end()) throw ProgramError("there is no fruit " + std::string(key));
    return {"guess", "count", "balance", "postman", "cat", found->second};
}

}  // namespace ruxi::spare
