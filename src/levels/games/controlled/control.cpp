#include "levels/games/controlled/control.h"

#include "levels/games/controllers/controllers.h"
#include "levels/runtime/custom_class_parser.h"
#include "levels/runtime/helper.h"

namespace ruxi::levels {

void Control::init(const GameObjects& objects, const Values& extension) {
    if (const std::optional<double> radius = extension["stickRadius"].toNumber()) stickRadius = radius;
    const Value& typeName = extension["ext_typename"];
    controller = createController(typeName.isNone() ? "controller_base" : typeName.toText(), *this,
                                  objects.objects, extension["ext_ui"].toText());
    controller->hideAtOnce();
}

void Control::initWith(Values defaults, const GameObjects& objects, const Values& extension) {
    defaults.merge(extension);
    Control::init(objects, defaults);
}

void Control::start() {
    show();
}

void Control::stop() {
    MiniGameBase::stop();
    hide();
    controller->disableAll();
}

void Control::setPaused(bool isPaused) {
    MiniGameBase::setPaused(isPaused);
    controller->setPaused(isPaused);
}

void Control::onControlUpdate(const Ref<DisplayObject>& object, const ControlUpdate& update) {
    for (const Ref<Action>& action : drivenActions(object)) action->onControlUpdate(update);
}

std::vector<Ref<Action>> Control::drivenActions(const Ref<DisplayObject>& object) const {
    return ctx->parser().actionsOf(object, "onPlayerTrigger");
}

ControlUpdate Control::motorAt(double speed) {
    constexpr double torque = 300000;
    return {.isMotorEnabled = true, .maxMotorTorque = torque, .motorSpeed = speed};
}

void Control::run(std::string_view orders, const Ref<DisplayObject>& object, const Values& extra) const {
    if (const Ref<LevelContext> context = ctx) runActions(*context, orders, object, extra);
}

void Control::returnToCar(const Ref<DisplayObject>& object) const {
    run("game_camera_transform,resume=true", object, {{"id", triggerID}});
}

bool Control::variableIs(const std::string& variable, std::string_view text) const {
    const Value value = getVariable(*ctx, variable);
    return value.text() && *value.text() == text;
}

}  // namespace ruxi::levels
