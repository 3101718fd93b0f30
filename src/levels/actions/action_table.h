#pragma once

#include "levels/runtime/action.h"

namespace ruxi::levels {

// The rows of all families, with the common properties added to each schema.
const ActionTypes& actionTable();
const ActionType* findActionType(std::string_view name);  // null for an unknown name

// Each family has a file of its own.

// Flow, sound, weather and the player's car.
ActionTypes logicActions();
ActionTypes eventActions();
ActionTypes tipActions();
ActionTypes audioActions();
ActionTypes weatherActions();
ActionTypes carActions();

// Bodies, joints and what moves.
ActionTypes jointActions();
ActionTypes ropeActions();
ActionTypes bodyActions();
ActionTypes propActions();
ActionTypes dragActions();
ActionTypes motionActions();
ActionTypes animationActions();
ActionTypes breakingActions();
ActionTypes carvingActions();
ActionTypes waterActions();
ActionTypes liquidActions();

// Sub-levels, games, the camera and figures.
ActionTypes loadingActions();
ActionTypes gameActions();
ActionTypes cameraActions();
ActionTypes vehicleActions();
ActionTypes figureActions();
ActionTypes paintingActions();

}  // namespace ruxi::levels
