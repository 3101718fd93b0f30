/*
 * Locks, shifts and turns the camera, for a moment in a level or for the length of a mini game.
 * Both transform actions go through turnCamera, which moves the focus, then zooms where asked, and
 * then calls back; the signal, the game's start and onComplete hang on that callback. For a game,
 * enterGame takes the car out of the player's hands before the turn, and leaveGame gives it back
 * after the turn home.
 */
#include "levels/actions/action_table.h"
#include "levels/games/mini_games.h"
#include "levels/runtime/helper.h"

namespace ruxi::levels {

namespace {

constexpr double farewellTime = 1000;  // the camera rests on a finished game for so long

void switchLocks(LevelContext& ctx, Action& action) {
    const Ref<Camera> camera = ctx.host->camera;
    if (!camera) return;
    camera->lockXTracking(action.flag("lockx"));
    camera->lockYTracking(action.flag("locky"));
    // With the three flags at their default of false, the action releases both axes and tracks
    // again.
    action.flag("lock") ? camera->stopTrack() : camera->track();
}

void shiftHeldPoint(LevelContext& ctx, Action& action) {
    if (const Ref<Camera> camera = ctx.host->camera)
        camera->setPosition(camera->position() + Vec2{action.number("x"), action.number("y")});
}

// Glides or jumps to the focus, and then zooms. On the way back the zoom is always made, and the camera
// zooms by itself again afterwards.
void turnCamera(Camera& camera, const Action& action, const Ref<DisplayObject>& focus, Callback<> done) {
    const bool glides = action.flag("auto_scale"), resumes = action.flag("resume");
    const double scale = action.number("scale"), speed = action.number("scale_speed");
    // The camera keeps these callbacks, so it outlives them.
    const auto zoom = [=, &camera] {
        // On the way in, a scale of 0 means no zoom: done is called at once and the automatic zoom
        // stays as it was.
        if (!resumes && scale == 0) return done();
        // Only a jump switches the automatic zoom off; a turn with resume switches it on again,
        // after its own zoom.
        if (!resumes && !glides) camera.setAutoScale(false);
        camera.scaleBy(scale, speed, [=, &camera] {
            if (resumes) camera.setAutoScale(true);
            done();
        });
    };
    if (glides) return camera.setFocus(focus, action.number("speed"), zoom);
    camera.setFocusNow(focus);
    zoom();
}

// A target given by the action counts only while it is still there; otherwise the camera looks at
// the vehicle's own focus.
Ref<DisplayObject> focusOf(const Action& action, const Vehicle& vehicle) {
    return action.hasTargetProp && !action.target->isRemoved() ? action.target : vehicle.getFocusObject();
}

void runOnComplete(LevelContext& ctx, const Action& action) {
    parseAndRun(ctx, action.properties["onComplete"], action.target);
}

void transform(LevelContext& ctx, Action& action) {
    if (!ctx.host->camera || !action.ROLE) return;
    // The callback may come much later, so it holds ctx and action by Ref.
    turnCamera(*ctx.host->camera, action, focusOf(action, *action.ROLE),
               [ctx = Ref(&ctx), action = Ref(&action)] {
                   ctx->customSignal.emit({action->target, TriggerKind::camera});
                   runOnComplete(*ctx, *action);
               });
}

Ref<MiniGameBase> gameOf(const LevelContext& ctx, const Action& action) {
    return findMiniGame(ctx, action, action.extension["id"].toText());
}

// transformForGame has checked the camera and the car. Control goes and the car stops before the
// camera moves; the game plays only when the focus and any zoom are done.
void enterGame(LevelContext& ctx, Action& action) {
    setCarControllable(ctx, false);
    ctx.car->stopImmediately();
    if (action.flag("stop_car")) ctx.car->changeHeadPhysicType(physics::BodyType::fixed);
    turnCamera(*ctx.host->camera, action, focusOf(action, *ctx.car),
               [ctx = Ref(&ctx), action = Ref(&action)] {
                   ctx->customSignal.emit({action->target, TriggerKind::camera});
                   if (const Ref<MiniGameBase> game = gameOf(*ctx, *action)) game->play();
                   runOnComplete(*ctx, *action);
               });
}

void leaveGame(LevelContext& ctx, Action& action) {
    ctx.host->sndMgr->play("minigame_end");
    // The car must come back even if the game's sub-level goes meanwhile.
    const Ref<LevelContext> root = &ctx.root();
    const auto turnBack = [root, car = ctx.car, ctx = Ref(&ctx), action = Ref(&action)] {
        turnCamera(*root->host->camera, *action, car->getFocusObject(), [=] {
            if (root->isRemoved()) return;
            // Undoes enterGame: the head becomes dynamic whether or not stop_car had fixed it.
            car->setSpeedScale(1);
            car->changeHeadPhysicType(physics::BodyType::dynamic);
            setCarControllable(*root, true);
            runOnComplete(*ctx, *action);
        });
    };
    // The game stops before the wait, so the camera rests on its end. The timer is the root's, so
    // it doesn't depend on the sub-level.
    if (const Ref<MiniGameBase> game = gameOf(ctx, action)) game->stop();
    if (action.flag("auto_scale"))
        root->timerMgr.setTimeout(farewellTime, turnBack);
    else
        turnBack();
}

void transformForGame(LevelContext& ctx, Action& action) {
    if (!ctx.host->camera || !ctx.car || !ctx.game) return;
    action.flag("resume") ? leaveGame(ctx, action) : enterGame(ctx, action);
}

// The caller's speed is the default for the glide to the focus: 0.01, or half of that for games.
Schema transformSchema(double speed) {
    return {flagProperty("resume", false),
            flagProperty("auto_scale", true),
            numberProperty("speed", speed, 0, 1),
            numberProperty("scale", 0, -1, 1),
            numberProperty("scale_speed", 0.03, 0, 1),
            flagProperty("stop_car", true),
            textProperty("onComplete", "", 0, 100000)};
}

}  // namespace

ActionTypes cameraActions() {
    return {
        {"camera",
         Listed::inVocabulary,
         {flagProperty("lock", false), flagProperty("lockx", false), flagProperty("locky", false),
          textProperty("layer", "", 0, 100000)},
         runs(switchLocks)},
        {"camera_move",
         Listed::inVocabulary,
         {numberProperty("x", 0, -10000, 10000), numberProperty("y", 0, -10000, 10000)},
         runs(shiftHeldPoint)},
        {"camera_transform", Listed::inVocabulary, transformSchema(0.01), runs(transform)},
        {"game_camera_transform", Listed::inVocabulary, transformSchema(0.005), runs(transformForGame)},
    };
}

}  // namespace ruxi::levels
