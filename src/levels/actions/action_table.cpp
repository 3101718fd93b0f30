/*
 * Gathers the action types of all families into one table and finds them by name. The table is
 * built at the first call and never changes afterwards, so pointers from findActionType() stay
 * good while the program runs.
 */
#include "levels/actions/action_table.h"

namespace ruxi::levels {

namespace {

constexpr ActionTypes (*families[])() = {
    // Flow, sound, weather and the player's car.
    logicActions,
    eventActions,
    tipActions,
    audioActions,
    weatherActions,
    carActions,
    // Bodies, joints and what moves.
    jointActions,
    ropeActions,
    bodyActions,
    propActions,
    dragActions,
    motionActions,
    animationActions,
    breakingActions,
    carvingActions,
    waterActions,
    liquidActions,

    // Sub-levels, games, the camera and figures.
    loadingActions,
    gameActions,
    cameraActions,
    vehicleActions,
    figureActions,
    paintingActions,
};

ActionTypes collectRows() {
    const Schema common = {numberProperty("delay", 0, 0, 10000), textProperty("game", "self"),
                           textProperty("role", "self"), textProperty("context", "self")};
    ActionTypes rows;
    for (const auto family : families) std::ranges::move(family(), std::back_inserter(rows));
    // Every action takes these four properties, added after its own, so a family needn't list
    // them.
    for (ActionType& row : rows) std::ranges::copy(common, std::back_inserter(row.schema));
    return rows;
}

}  // namespace

const ActionTypes& actionTable() {
    static const ActionTypes rows = collectRows();
    return rows;
}

const ActionType* findActionType(std::string_view name) {
    // Searches in table order: if two rows shared a name, the family listed earlier would win. An
    // unknown name gives null, which callers must check.
    const auto found = std::ranges::find(actionTable(), name, &ActionType::name);
    return found == actionTable().end() ? nullptr : &*found;
}

}  // namespace ruxi::levels
