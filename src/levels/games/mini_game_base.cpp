/*
 * Finds level objects by their marks and carries the life of a small game from its view to its
 * removal. Timers, animations and signals belong to the game itself, so setPaused() can halt the
 * first two and removeSelf() can drop all three. A null ctx marks a removed game, and methods that
 * need the level test for it.
 */
#include "levels/games/mini_game_base.h"

#include "levels/runtime/helper.h"

namespace ruxi::levels {

namespace {

Group& gameLayer(const LevelContext& ctx) {
    const Ref<Group>& layer = ctx.host->ui.miniGameGroup;
    return layer ? *layer : stage();
}

}  // namespace

void GameObjects::add(const Ref<DisplayObject>& object) {
    if (extIdOf(object) == "MINI_GAME_END")
        endObject = object;
    else
        objects.push_back(object);
}

std::vector<Ref<DisplayObject>> GameObjects::all(std::string_view mark) const {
    std::vector<Ref<DisplayObject>> marked = objects;
    std::erase_if(marked, [mark](const Ref<DisplayObject>& object) { return extIdOf(object) != mark; });
    return marked;
}

Ref<DisplayObject> GameObjects::find(std::string_view mark) const {
    const std::vector<Ref<DisplayObject>> marked = all(mark);
    return marked.empty() ? nullptr : marked.back();
}

Ref<DisplayObject> GameObjects::require(std::string_view mark, const LevelPiece* piece) const {
    if (Ref<DisplayObject> object = find(mark)) return object;
    throw ProgramError("game object " + std::string(mark) + " not exist in " +
                       (piece ? piece->levelFile() : ""));
}

std::string extIdOf(const Ref<DisplayObject>& object) {
    const LevelObject* fields = levelObject(object);
    return fields ? fields->marks["ext_id"].toText() : "";
}

MiniGameBase::MiniGameBase(Ref<LevelPiece> piece, LevelContext& context)
    : id(std::move(piece)), ctx(&context), view(createIn<Group>(gameLayer(context))) {}

void MiniGameBase::callMethod(std::string_view name) {
    if (name == "show") return show();
    if (name == "hide") return hide();
    Game::callMethod(name);
}

void MiniGameBase::play() {
    static long plays = 0;
    // One counter serves all games, so numbers can be compared between them: after plays 1 and 2,
    // replaying the first game makes it 3, and findMiniGame() then prefers it.
    playNumber_ = ++plays;
    start();
}

void MiniGameBase::clear(const std::vector<std::string>& variables) {
    timerMgr.cancelAll();
    if (!ctx) return;
    for (const std::string& variable : variables) setVariable(*ctx, variable, {});
}

void MiniGameBase::playerTrigger(const Ref<DisplayObject>& object) const {
    // The local reference keeps the context alive while orders run, even if one of them removes
    // this game and so clears ctx.
    if (const Ref<LevelContext> context = ctx)
        context->customSignal.emit({object, TriggerKind::playerTrigger});
}

void MiniGameBase::setPaused(bool isPaused) {
    isPaused ? timerMgr.pauseAll() : timerMgr.resumeAll();
    isPaused ? transMgr.pauseAll() : transMgr.resumeAll();
}

// onRemove() comes first, while ctx, the timers and the view are still there for the subclass. ctx
// goes last, and a second call then returns at once.
void MiniGameBase::removeSelf() {
    if (!ctx) return;
    onRemove();
    signals_.clear();
    timerMgr.cancelAll();
    transMgr.cancelAll();
    view->removeSelf();
    id = nullptr;
    ctx = nullptr;
}

}  // namespace ruxi::levels
