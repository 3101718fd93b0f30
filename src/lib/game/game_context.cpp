#include "lib/game/game_context.h"

namespace ruxi {

void SignalHub::emit(const std::string& name, const Values& argument) const {
    if (const auto found = signals_.find(name); found != signals_.end()) found->second.emit(argument);
}

void SignalHub::clear() {
    std::exchange(signals_, {}).clear();
}

std::vector<std::string> SignalHub::names() const {
    std::vector<std::string> names;
    for (const auto& [name, signal] : signals_) names.push_back(name);
    return names;
}

void GameContext::onPause() {
    signals.emit("game_pause");
    setPaused(true);
}

void GameContext::onResume() {
    signals.emit("game_resume");
    setPaused(false);
}

void GameContext::onExit() {
    signals.emit("game_exit");
    signals.clear();
    timerMgr.cancelAll();
    transMgr.cancelAll();
}

void GameContext::setPaused(bool isPaused) {
    paused = isPaused;
    isPaused ? timerMgr.pauseAll() : timerMgr.resumeAll();
    isPaused ? transMgr.pauseAll() : transMgr.resumeAll();
}

}  // namespace ruxi
