#include "engine/base/error.h"
#include "levels/actions/action_table.h"
#include "levels/runtime/helper.h"
#include "levels/runtime/role.h"

namespace ruxi::levels {

namespace {

constexpr double slideTime = 500;

// Painting and waiting must agree on it, also when a role takes the object's place between the two. Empty
// for a name that finds nothing.
Ref<DisplayObject> tagOf(const Action& action) {
    const Ref<DisplayObject> tag = action.has("tag") ? action.find(action.text("tag")) : action.target;
    const Ref<Role> role = tag.as<Role>();
    return role && role->replacedObject() ? role->replacedObject() : tag;
}

class LayerRecord : public LevelPart {
  public:
    explicit LayerRecord(Ref<PaintingLayer> layer) : layer_(std::move(layer)) {}
    void removeSelf() override { layer_->removeSelf(); }

  private:
    Ref<PaintingLayer> layer_;
};

// Its layer is built when the order is read, so that the level does not halt for it later. With a host
// that has none it does nothing: nobody would give the car back.
class Pintamo : public Action {
  public:
    explicit Pintamo(ActionSetup setup) : Action(std::move(setup)) {
        const HostServices& host = *ctx->host;
        const std::string figure = text("config");
        if (!isSafeName(figure)) throw ProgramError("\"" + figure + "\" is not the name of a role");
        if (!host.newPaintingLayer || !host.ui.drawLayerGroup) return;
        drawLayer_ = host.newPaintingLayer(*ctx, figure, tagOf(*this));
        drawLayer_->hide();
        host.ui.drawLayerGroup->insert(drawLayer_);
        ctx->drawLayers.add(new LayerRecord(drawLayer_));
    }

  protected:
    void run(LevelContext&) override {
        if (!drawLayer_) return;
        runAction(*ctx, "disable_ctrl", target);
        drawLayer_->show(slideTime);
        drawLayer_->start();
    }

  private:
    Ref<PaintingLayer> drawLayer_;
};

// The painted figure takes the place of the target. An object that waits for its own painting would lose
// "pintamo_complete" by that, so the tag is another one.
void awaitPlacing(LevelContext& ctx, Action& action) {
    ctx.customSignal.listen(
        {tagOf(action), TriggerKind::placePintamo}, [&ctx, action = Ref(&action)](const Painting& painting) {
            const Ref<Role> role =
                newRoleExt({ctx.host->name, ctx}, painting.layer.as<PaintingLayer>()->clonePainting(stage()));
            runAction(ctx, "spine", action->target, {{"ext_role", role}});
        });
}

void awaitPainting(LevelContext& ctx, Action& action) {
    ctx.customSignal.listen({tagOf(action), TriggerKind::pintamoComplete}, [&ctx, action = Ref(&action)] {
        parseAndRun(ctx, action->properties["order"], action->target);
    });
}

}  // namespace

ActionTypes paintingActions() {
    return {
        {"pintamo",
         Listed::inVocabulary,
         {textProperty("config", {}).required(), textProperty("tag", {})},
         makes<Pintamo>()},
        {"place_pintamo", Listed::inVocabulary, {textProperty("tag", {})}, runs(awaitPlacing)},
        {"pintamo_complete",
         Listed::inVocabulary,
         {textProperty("tag", {}), textProperty("order", {})},
         runs(awaitPainting)},
    };
}

}  // namespace ruxi::levels
