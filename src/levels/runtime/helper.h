#pragma once

#include "levels/runtime/action.h"

// What actions and games do with a context. Errors in a level's data are ProgramErrors.

namespace ruxi::levels {

// These take any object; one that is no level object has no piece and no level.
LevelPiece* pieceOf(const Ref<DisplayObject>& object);
std::string levelNameOf(const Ref<DisplayObject>& object);
std::string uniqueNameOf(const Ref<DisplayObject>& object);

// The last of that name, or "$variable", that the piece lists and that is not removed.
Ref<DisplayObject> findLevelObject(const LevelContext& ctx, const std::string& name, const LevelPiece* piece);
// The same in the piece of another object, and an error when there is none.
Ref<DisplayObject> requireLevelObject(const LevelContext& ctx, const std::string& name,
                                      const Ref<DisplayObject>& asker);
// "<kind> <name> not exist in <level> (!<asker>)"
ProgramError missingError(const std::string& kind, const std::string& name, const Ref<DisplayObject>& asker);
// The sub-level made last for the placeholder of that name, at any depth. Empty when there is none.
Ref<LevelContext> findContext(LevelContext& ctx, const std::string& name, const LevelPiece* piece);

// A text without "$" reads as itself, and is not set.
Value getVariable(const LevelContext& ctx, const std::string& text);
void setVariable(LevelContext& ctx, const std::string& text, Value value);

std::string withoutBraces(std::string text);
// The names of a list such as "{a,b}", without the empty ones.
std::vector<std::string> namesIn(const std::string& list);

// One order. Code gives a bare name and its properties, typed or as texts; they win over the order's items:
// `runAction(ctx, "move_to", lift, {{"y", -300}, {"onComplete", Value::Function(done)}})`.
Ref<Action> createAction(LevelContext& ctx, std::string_view order, const Ref<DisplayObject>& target,
                         const Values& extra = {});
Ref<Action> runAction(LevelContext& ctx, std::string_view order, const Ref<DisplayObject>& target,
                      const Values& extra = {});
// An order string. All its actions are created before the first one runs.
std::vector<Ref<Action>> createActions(LevelContext& ctx, std::string_view orders,
                                       const Ref<DisplayObject>& target, const Values& extra = {});
void runActions(LevelContext& ctx, std::string_view orders, const Ref<DisplayObject>& target,
                const Values& extra = {});
// Nested orders: a text loses all its braces and is run, a function is called. Nothing happens for another
// value, or once the context has gone.
void parseAndRun(LevelContext& ctx, const Value& orders, const Ref<DisplayObject>& target,
                 const Values& extra = {});
// The same with `onComplete` of the action's extension.
void onActionComplete(LevelContext& ctx, const Action& action);

// The argument of a game's signal: the action's target and its extension.
Values signalArgument(const Action& action);
// Gives the child the control of the car or takes it away, through the root game.
void setCarControllable(LevelContext& ctx, bool isControllable);
// For a painting layer that is confirmed: gives the car back, and fires the two triggers of its tag object.
void reportPainting(LevelContext& ctx, const Ref<DisplayObject>& tag, const Painting& painting);

}  // namespace ruxi::levels
