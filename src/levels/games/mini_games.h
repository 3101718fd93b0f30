#pragma once

#include "levels/games/mini_game_base.h"

namespace ruxi::levels {

// Throws unless the table of games has this script.
void requireScript(const std::string& script);
// Makes the game of a script, and builds it. The caller lists it in the context.
Ref<MiniGameBase> createMiniGame(const std::string& script, const Ref<LevelPiece>& piece, LevelContext& ctx,
                                 const GameObjects& objects, const Values& extension);
// Makes the game of a sub-level over the marked objects of its piece, as the game of that context.
void createSubLevelGame(const std::string& script, const Ref<LevelPiece>& piece, LevelContext& subLevel,
                        const Values& extension);

// With a trigger id the inserted game that has it, one on that piece first: a road may hold a section twice.
// Without, the sub-level's game that runs on the piece.
Ref<MiniGameBase> findMiniGameByLoaderID(const LevelContext& ctx, const LevelPiece* piece,
                                         const std::string& triggerID = "");
// The game that an order means. In a sub-level that is its own. Elsewhere it is the inserted game of the id,
// or without one the game of the target's piece that was started last, else made last. Never the race.
Ref<MiniGameBase> findMiniGame(const LevelContext& ctx, const Action& action, const std::string& triggerID);

}  // namespace ruxi::levels
