#pragma once

#include <memory>

#include "lib/game/base_game.h"

namespace ruxi::spare {

// The games that a screen offers, by name.
using GameTable = std::map<std::string, std::function<std::shared_ptr<BaseGame>(const Ref<Group>& view)>>;

// Fades the music out, and makes and creates a game. Throws for a name that is not in the table.
std::shared_ptr<BaseGame> createGame(const GameTable& games, const std::string& name, const Ref<Group>& view);

// For "PEAR" and the eleven other fruits: the five kinds of game of its level, and then "pear". Throws for
// any other key.
std::vector<std::string> fruitGames(std::string_view key);

}  // namespace ruxi::spare
