/*
 * Places level pieces and documents into a running level, opens the cutting scene and hands out a
 * shooting config, all through the action table built at the end. A piece goes to the host's level
 * loader, gets its bodies or offset, starts its paths and only then receives a game. Work behind
 * the loading overlay may run later, so it holds references to its context and action and tests
 * for removal before it starts. A sub-level loaded from a document keeps its piece in
 * currentLoader, which later decides what a clearing load replaces and what unload takes out.
 */
#include "lib/scenes/loading.h"
#include "engine/base/error.h"
#include "levels/actions/action_table.h"
#include "levels/documents/load_level.h"
#include "levels/documents/road_folder.h"
#include "levels/exports/godot_loader.h"
#include "levels/games/mini_games.h"
#include "levels/runtime/custom_class_parser.h"
#include "levels/runtime/helper.h"
#include "lib/system/logger.h"
#include "lib/system/screen.h"

namespace ruxi::levels {

namespace {

// Throws for a name that isSafeName refuses, so that callers can build a path from the result.
// loadByName calls it for the check alone and drops the result.
std::string safeName(const Action& action) {
    const std::string name = action.text("name");
    if (!isSafeName(name))
        throw ProgramError("name " + name + " leaves its folder, target=" + uniqueNameOf(action.target));
    return name;
}

// The orders of a property, or else the named action.
void runOrElse(LevelContext& ctx, const Action& action, std::string_view property, LevelContext& control,
               std::string_view otherwise, const Values& extra = {}) {
    // A function counts as orders whatever its text, so it is asked for first. The fallback runs
    // on `control`, which may be another context than `ctx`, and does not get the extra values.
    const Value& orders = action.properties[property];
    if (orders.function() || !orders.toText().empty())
        parseAndRun(ctx, orders, action.target, extra);
    else
        runAction(control, otherwise, action.target);
}

// An overlay that is up already belongs to somebody else, and stays. Otherwise the work comes later, when
// its context or target may have gone.
void behindOverlay(std::function<void()> work) {
    // Here the work runs within the caller's own call, so its exceptions reach the caller and the
    // overlay is not destroyed afterwards.
    if (loading::isShown()) return work();
    loading::start([work = std::move(work)] {
        guarded(work);
        loading::destroy();
    });
}

// With physics the offset goes into the making of the bodies, otherwise it only shifts the
// sprites. Orders are registered last, because they can run at once and should find the piece in
// place. They may even remove the sub-level, which is why loadSubLevel tests for that afterwards.
void bringToLife(LevelContext& ctx, LevelPiece& piece, Vec2 offset) {
    if (ctx.host->hasPhysics)
        piece.addPhysics(offset.x, offset.y);
    else
        piece.translateSprite(offset.x, offset.y);
    piece.startAllPaths();
    if (ctx.game) ctx.parser().parseAndRegister(piece.allLevelSprites());
}

// The overlay cannot wait for the end of a pause, since it covers the button that would end it.
void joinPause(LevelContext& subLevel, LevelPiece& piece) {
    // The new piece and context were not there when the pause began, so they have to be told
    // separately. Both callers do this last, once the game of the sub-level has been created.
    if (!subLevel.root().paused) return;
    piece.setPaused(true);
    subLevel.onPause();
}

// --- Pieces that a placeholder carries

Ref<GodotNode> requirePlaceholder(const Action& action) {
    // A target of another type ends in the same error as a node without children info, so callers
    // may dereference both.
    const Ref<GodotNode> placeholder = action.target.as<GodotNode>();
    if (!placeholder || !placeholder->godotChildrenInfo)
        throw ProgramError(std::string(action.actionName) +
                           " needs a placeholder of a scene export, target=" + uniqueNameOf(action.target));
    return placeholder;
}

// Returns nothing when the host has no level loader, even before the placeholder is checked.
// insertLevelWithGame makes the same test beforehand and can therefore use the piece without
// asking.
Ref<LevelPiece> insertLevel(LevelContext& ctx, const Action& action) {
    if (!ctx.host->levelLoader) return {};
    const Ref<GodotNode> placeholder = requirePlaceholder(action);
    Log.debug("!-> level_insert: " + action.text("name"));
    const Ref<LevelPiece> piece = new GodotLoader(*placeholder->godotChildrenInfo);
    const bool isUnit = action.flag("isUnity");
    // With isUnity the placeholder becomes the parent of the piece's view and must stay visible,
    // or the view would be hidden along with it. Otherwise it has done its duty and disappears.
    placeholder->isVisible = isUnit;
    if (isUnit) placeholder->insert(piece->view());
    // The leaves move by the negated place of the placeholder: one that stands at (300, 40) shifts
    // them by (-300, -40).
    if (isUnit && placeholder->godotPathFollow && !placeholder->isUnity)
        shiftLeaves(*placeholder, {-placeholder->x, -placeholder->y});
    ctx.host->levelLoader->insertLoader(piece, {.isUnit = isUnit});
    bringToLife(ctx, *piece, {});
    return piece;
}

// Fills the extension that insertLevelWithGame reads when its own script is "default". The
// action's extension replaces whatever the piece had before, and a target without a piece is
// passed over.
void setLevelProps(LevelContext&, Action& action) {
    LevelPiece* piece = action.piece();
    if (!piece) return;
    piece->extension = action.extension;
    // Set even when it is only the schema's default, so the extension is never empty afterwards
    // and insertLevelWithGame will take it into account.
    piece->extension.set("script", action.text("script"));
    // An empty value is left out, since it would overwrite one that came with the action's
    // extension.
    for (const char* key : {"ui", "ui_type"})
        if (!action.text(key).empty()) piece->extension.set(key, action.text(key));
}

// The script is checked before anything is created, so a bad one leaves no sub-level behind. The
// sub-level comes before the piece, because the piece is brought to life in that context, and the
// game comes last, because its script may come from the piece.
void insertLevelWithGame(LevelContext& ctx, const Action& action) {
    const std::string script = action.text("script");
    requireScript(script);
    if (!ctx.host->levelLoader) return;
    const Ref<LevelContext> subLevel = ctx.addSubLevel(requirePlaceholder(action));
    const Ref<LevelPiece> piece = insertLevel(*subLevel, action);
    // Only "default" gives way to the piece. If the piece's extension holds the script "base",
    // then "default" here creates a "base" game with the piece's extension, while a script named
    // by the action wins and brings the action's extension. This is read after insertLevel, as
    // orders may fill the extension during it.
    if (script == "default" && !piece->extension.isEmpty())
        createSubLevelGame(piece->extension["script"].toText(), piece, *subLevel, piece->extension);
    else
        createSubLevelGame(script, piece, *subLevel, action.extension);
    joinPause(*subLevel, *piece);
}

void levelInsertGame(LevelContext& ctx, Action& action) {
    if (!action.flag("loading")) return insertLevelWithGame(ctx, action);
    // The references keep the context and the action alive until the work runs, but not in the
    // level, hence the two tests for removal.
    behindOverlay([ctx = Ref(&ctx), action = Ref(&action)] {
        if (!ctx->isRemoved() && !action->target->isRemoved()) insertLevelWithGame(*ctx, *action);
    });
}

// --- Documents

Ref<LevelPiece> loadDocument(const std::string& name) {
    const std::string road = roadFolder();
    const std::size_t slash = name.rfind('/');
    // Only a slash with something behind it parts a folder from the name. "town/bridge" is the
    // document "bridge" in the subfolder "town" of the road folder, while "bridge" and "bridge/"
    // are looked up whole in the road folder itself. The images come from the same sprites folder
    // in both cases.
    const bool hasFolder = slash != std::string::npos && slash + 1 < name.size();
    const VandemapSettings settings{.levelsSubfolder = hasFolder ? road + "/" + name.substr(0, slash) : road,
                                    .imagesSubfolder = road + "/sprites"};
    return loadLevel(hasFolder ? name.substr(slash + 1) : name, {.settings = settings});
}

// Works from the inside out, so inner sub-levels go before the one that lists them. The loop runs
// over a copy because the removals can change the list. The piece and the loader are fetched
// before removeSelf, as the context should not be asked for them afterwards.
void unload(const Ref<LevelContext>& subLevel) {
    for (const Ref<LevelContext>& inner : std::vector(subLevel->subLevels())) unload(inner);
    const Ref<LevelPiece> piece = subLevel->currentLoader;
    const Ref<LoaderManager> road = subLevel->host->levelLoader;
    subLevel->removeSelf();
    if (piece) road->removeLoader(piece);
}

// Returns false when there is no such document. One whose orders fail is taken away again.
bool loadSubLevel(LevelContext& parent, const Action& action) {
    // The document is loaded before the sub-level is added, so a missing one leaves the parent as
    // it was. A host without a level loader is treated the same way.
    const Ref<LevelPiece> piece = parent.host->levelLoader ? loadDocument(action.text("name")) : nullptr;
    if (!piece) return false;
    const Ref<LevelContext> subLevel = parent.addSubLevel(action.target);
    // Must be set before the piece comes to life: a clearing load among its own orders finds this
    // sub-level by it, and so does unload when something below throws.
    subLevel->currentLoader = piece;
    parent.host->levelLoader->insertLoader(piece, {.readsTestTag = true});
    try {
        bringToLife(*subLevel, *piece, {action.number("offsetX"), action.number("offsetY")});
        // Its own onLoad orders may have replaced it already.
        if (subLevel->isRemoved()) return true;
        createSubLevelGame(action.text("script"), piece, *subLevel, action.extension);
    } catch (...) {
        // The exception also leaves replaceSubLevel before the old sub-levels are unloaded, so a
        // failed load keeps them.
        unload(subLevel);
        throw;
    }
    joinPause(*subLevel, *piece);
    return true;
}

// What a load replaces: the loaded sub-level that it runs in, or else those loaded from its context.
std::vector<Ref<LevelContext>> currentSubLevels(LevelContext& ctx) {
    // Just this one goes, not its neighbours. A context that was not loaded itself gives up its
    // direct sub-levels that have a currentLoader, and keeps those without one.
    if (ctx.currentLoader) return {&ctx};
    std::vector<Ref<LevelContext>> loaded = ctx.subLevels();
    std::erase_if(loaded, [](const Ref<LevelContext>& subLevel) { return !subLevel->currentLoader; });
    return loaded;
}

void replaceSubLevel(LevelContext& ctx, const Action& action, const Callback<>& onLoaded) {
    const bool clears = action.flag("clear");
    // Collected before the load, because afterwards the new sub-level could be in the list and
    // would be unloaded with the rest.
    const std::vector<Ref<LevelContext>> old =
        clears ? currentSubLevels(ctx) : std::vector<Ref<LevelContext>>{};
    // The new one must not go with the one that it replaces.
    const bool isLoaded = loadSubLevel(clears && ctx.currentLoader ? ctx.root() : ctx, action);
    // Runs even when no document was found, so control comes back in that case too. It has to come
    // before the unloading, since its orders run in `ctx`, which may itself be about to go.
    onLoaded();
    if (!isLoaded) return;  // the car keeps the ground that it has
    for (const Ref<LevelContext>& subLevel : old) unload(subLevel);
}

void loadByName(LevelContext& ctx, Action& action) {
    // Both names are checked before the onStart orders or "disable_ctrl" run, so a faulty action
    // throws while the car can still be driven.
    safeName(action);
    requireScript(action.text("script"));
    if (!action.flag("loading")) return replaceSubLevel(ctx, action, {});
    runOrElse(ctx, action, "onStart", ctx.root(), "disable_ctrl");
    // Whatever becomes of the load, the child gets the car back.
    behindOverlay([ctx = Ref(&ctx), root = Ref(&ctx.root()), action = Ref(&action)] {
        // The root was captured apart from the context, so control can be given back even when the
        // context has been removed in the meantime.
        if (ctx->isRemoved()) return setCarControllable(*root, true);
        try {
            replaceSubLevel(*ctx, *action,
                            [&] { runOrElse(*ctx, *action, "onComplete", *root, "enable_ctrl"); });
        } catch (...) {
            // An exception from the load comes before the onComplete orders, so nothing else here
            // would give control back.
            setCarControllable(*root, true);
            throw;
        }
    });
}

// --- Cutting

// A cutting scene, for as long as it is open.
class CuttingPart : public LevelPart {
  public:
    // The handlers capture a bare `this`. Their subscriptions are members of the part and so end
    // together with it.
    CuttingPart(LevelContext& ctx, Action& action, Ref<CuttingScene> scene)
        : ctx_(ctx), action_(&action), scene_(std::move(scene)) {
        view().insert(scene_);
        completed_ =
            scene_->completed.subscribe([this](const Ref<DisplayObject>& cutoff) { complete(cutoff); });
        cancelled_ = scene_->cancelled.subscribe([this] { end("onCancel"); });
    }

    void removeSelf() override { scene_->removeSelf(); }

  private:
    Group& view() const { return ctx_.host->ui.view ? *ctx_.host->ui.view : stage(); }

    void complete(const Ref<DisplayObject>& cutoff) {
        const Vec2 centre = screen().bounds().centre();
        // The piece that was cut off is handed to the onComplete orders as cutoffObject, still
        // hidden, at the centre of the screen.
        cutoff->isVisible = false;
        cutoff->x = centre.x;
        cutoff->y = centre.y;
        view().insert(cutoff);
        end("onComplete", {{"cutoffObject", cutoff}});
    }

    void end(std::string_view property, const Values& extra = {}) {
        // Leaving drawLayers may drop the last reference to this part while one of its own
        // handlers is still running. The two local references keep the part and its context until
        // the function returns.
        const Ref<CuttingPart> alive = this;
        const Ref<LevelContext> ctx = &ctx_;
        guarded([&] { runOrElse(*ctx, *action_, property, *ctx, "enable_ctrl", extra); });
        ctx->drawLayers.remove(this);
    }

    LevelContext& ctx_;  // lists this
    Ref<Action> action_;
    Ref<CuttingScene> scene_;
    Subscription completed_, cancelled_;
};

void make(LevelContext& ctx, Action& action) {
    const std::string type = action.text("type");
    // Any other action ends here without running any of its orders, not even onCancel.
    if (!action.ROLE || !action.GAME || (type != "cut" && type != "cut_fit")) return;
    const CuttingOptions options{.fits = type == "cut_fit",
                                 .coursePath = "assets/spine/shape/" + safeName(action),
                                 .dataPath = "assets/templates/10/layout.json"};
    runOrElse(ctx, action, "onStart", ctx, "disable_ctrl");
    const auto& newScene = ctx.host->newCuttingScene;
    // A host without a factory and a factory that returns nothing are treated alike: the action
    // counts as cancelled, so the control taken away above is given back.
    if (const Ref<CuttingScene> scene = newScene ? newScene(ctx, options) : nullptr)
        ctx.drawLayers.add(new CuttingPart(ctx, action, scene));
    else
        runOrElse(ctx, action, "onCancel", ctx, "enable_ctrl");
}

void setShootingConfig(LevelContext& ctx, Action& action) {
    // "block_cfg1" is the one name that is accepted, and its values are empty. Any other throws
    // before the car or the game is touched.
    const std::map<std::string, Values> configurations = {{"block_cfg1", {}}};
    const auto found = configurations.find(action.text("name"));
    if (found == configurations.end())
        throw ProgramError("shooting config " + action.text("name") + " not exists");
    if (ctx.car) ctx.car->setConfig(found->second);
    if (ctx.root().game) ctx.root().game->setConsoleConfig(found->second);
}

}  // namespace

// The defaults here steer the code above: "load" uses the overlay and clears unless told
// otherwise, while "level_insert_game" works at once unless "loading" is set.
ActionTypes loadingActions() {
    return {
        {"level_insert",
         Listed::inVocabulary,
         {textProperty("name"), flagProperty("isUnity", false)},
         runs(insertLevel)},
        {"level_insert_game",
         Listed::inVocabulary,
         {textProperty("name", "godot"), textProperty("script", "default"), flagProperty("loading", false),
          flagProperty("isUnity", false)},
         runs(levelInsertGame)},
        {"set_level_props",
         Listed::inVocabulary,
         {textProperty("script", "base"), textProperty("ui"), textProperty("ui_type")},
         runs(setLevelProps)},
        {"load",
         Listed::outside,
         {textProperty("name", {}).required(), textProperty("script", "default"),
          flagProperty("loading", true), flagProperty("clear", true),
          numberProperty("offsetX", 0, -10000, 10000), numberProperty("offsetY", 0, -10000, 10000),
          textProperty("onStart"), textProperty("onComplete")},
         runs(loadByName)},
        {"make",
         Listed::outside,
         {textProperty("type", {}, 1).required(), textProperty("name", {}, 1, 1000).required(),
          textProperty("onStart"), textProperty("onCancel"), textProperty("onComplete")},
         runs(make)},
        {"set_shooting_config",
         Listed::outside,
         {textProperty("name", "block_cfg1", 0, 1000)},
         runs(setShootingConfig)},
    };
}

}  // namespace ruxi::levels
