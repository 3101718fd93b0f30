#include "app/connect/base_step_controller.h"

#include "app/ui/corner_buttons.h"
#include "engine/display/helpers.h"

namespace ruxi::connect {

namespace {

StepControllerOptions withSmallerBack(StepControllerOptions options) {
    options.backScale = 0.89;
    return options;
}

}  // namespace

StepControllerOptions BaseStepController::gameOptions(Callback<> onFinish, Callback<> onHomeBack) {
    return {.steps = {{}},
            .onFinish = std::move(onFinish),
            .onHomeBack = std::move(onHomeBack),
            .finish = "assets/images/scene/connect/tutorial_draw/finish.png"};
}

BaseStepController::BaseStepController(MyScene& scene, StepControllerOptions options, BaseCustomPage& page)
    : StepController(scene, withSmallerBack(std::move(options))), page_(page) {}

void BaseStepController::placeButtons() {
    StepController::placeButtons();
    putAt(backPanel(), leftCorner());
    putAt(finishButton(), rightCorner());
}

void BaseStepController::onInit() {
    StepController::onInit();
    tvButton_ = page_.tv().createTvButton(*this);
    putAt(*tvButton_, leftCorner(1));
}

void BaseStepController::askToLeave(const Callback<>& onLeave) {
    const auto leave = [this, onLeave] {
        page_.disconnectRemoteDevice();
        onLeave();
    };
    page_.otherDeviceId().empty() ? StepController::askToLeave(leave) : page_.askToLeave(leave);
}

}  // namespace ruxi::connect
