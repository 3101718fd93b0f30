#include "levels/games/controllers/controller_base.h"

#include <algorithm>

#include "levels/documents/load_level.h"
#include "levels/documents/road_folder.h"
#include "levels/games/controlled/control.h"
#include "levels/runtime/custom_class_parser.h"
#include "levels/runtime/helper.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"

namespace ruxi::levels {

namespace {

constexpr double resetDelay = 50;
// As shares of the panel's size.
constexpr double cornerDistance = 0.65, hiddenDepth = 0.85;

bool isPlainName(const std::string& name) {
    return !name.empty() && std::ranges::all_of(name, [](unsigned char letter) {
        return std::isalnum(letter) || letter == '_' || letter == '-';
    });
}

}  // namespace

ControllerBase::ControllerBase(Control& game, std::vector<Ref<DisplayObject>> controlledTargets,
                               std::string uiName)
    : game_(game), uiName_(std::move(uiName)), controlledTargets_(std::move(controlledTargets)) {}

void ControllerBase::build() {
    name = "controller";
    slide_.emplace(this, game_.transMgr);
    loadPanel();
    for (const Ref<DisplayObject>& control : loader_->allLevelSprites()) {
        const std::string mark = extIdOf(control);
        for (const Ref<DisplayObject>& target : controlledTargets_)
            if (!mark.empty() && extIdOf(target) == mark) initControl(control, target);
    }
    setPosition(shownPosition());
}

void ControllerBase::loadPanel() {
    const std::string road = roadFolder();
    const VandemapSettings folders{.levelsSubfolder = road + "/ui", .imagesSubfolder = road + "/sprites"};
    if (isPlainName(uiName_)) loader_ = loadLevel(uiName_, {.settings = folders, .isPhysics = true});
    if (!loader_) throw ProgramError("panel " + uiName_ + " not exist in " + game_.id->levelFile());

    const Ref<Group> panel = loader_->view();
    const Vec2 centre = panel->contentBounds().centre();
    panel->translate(-centre.x, -centre.y);
    insert(panel);

    context_ = new LevelContext;
    context_->host->sndMgr = game_.ctx->host->sndMgr;
    context_->parser().parseAndRegister(loader_->allLevelSprites());
}

void ControllerBase::onRemove() {
    cancellations_.clear();
    if (context_) std::exchange(context_, {})->removeSelf();
    if (loader_) std::exchange(loader_, {})->removeSelf();
    slide_.reset();
    components_.clear();
    controlledTargets_.clear();
    uses_.clear();
}

void ControllerBase::initControl(const Ref<DisplayObject>& control, const Ref<DisplayObject>& target) {
    const auto relay = [&](TriggerKind from, TriggerKind to) {
        context_->customSignal.listen({control, from}, [ctx = game_.ctx, target, to] {
            ctx->customSignal.emit({target, to});
        });
    };
    relay(TriggerKind::buttonPress, TriggerKind::buttonPress);
    relay(TriggerKind::buttonPress, TriggerKind::playerTrigger);
    relay(TriggerKind::buttonRelease, TriggerKind::buttonRelease);
    // What a press has set going must also stop when the touch is cancelled.
    if (const Ref<component::Button> button = component::get<component::Button>(*control))
        cancellations_.push_back(button->onCancel.subscribe([ctx = game_.ctx, target](TouchEvent&) {
            ctx->customSignal.emit({target, TriggerKind::buttonRelease});
        }));
}

Ref<DisplayObject> ControllerBase::partOf(const Ref<DisplayObject>& control, const std::string& key) const {
    const std::string partName = levelObject(control)->marks[key].toText();
    if (Ref<DisplayObject> part = findLevelObject(*context_, partName, loader_.get())) return part;
    throw missingError(key, partName, control);
}

void ControllerBase::drive(const DisplayObject& control, const Ref<DisplayObject>& target,
                           const ControlUpdate& update) {
    const Ref<Control> game = &game_;  // the target's orders may remove it
    if (!std::exchange(uses_[&control].hasTriggered, true)) game->playerTrigger(target);
    if (game->ctx) game->onControlUpdate(target, update);
}

void ControllerBase::nudge(const DisplayObject& control, const Ref<DisplayObject>& target,
                           const ControlUpdate& update) {
    // An earlier reset would stop the motor under a finger that is still moving.
    Ref<Timer>& reset = uses_[&control].reset;
    game_.timerMgr.clearTimer(reset);
    reset = game_.timerMgr.setTimeout(resetDelay, [&game = game_, target] {
        game.onControlUpdate(target, {.rotateSpeed = 0, .moveSpeed = 0});
    });
    drive(control, target, update);
}

void ControllerBase::forgetFirstMoves() {
    for (auto& [control, use] : uses_) use.hasTriggered = false;
}

Vec2 ControllerBase::shownPosition() const {
    return {screen().R - cornerDistance * contentWidth(), screen().B - cornerDistance * contentHeight()};
}

double ControllerBase::hiddenY() const {
    return screen().B + hiddenDepth * contentHeight();
}

void ControllerBase::setPosition(Vec2 place) {
    initPos_ = place;
    x = place.x;
    y = place.y;
}

void ControllerBase::show() {
    if (slide_) slide_->in({.x = initPos_.x, .y = initPos_.y});
}

void ControllerBase::hide() {
    if (slide_) slide_->out({.y = hiddenY()});
}

void ControllerBase::hideAtOnce() {
    y = hiddenY();
    hide();
}

void ControllerBase::disableAll() {
    for (const Ref<component::Behaviour>& behaviour : components_) behaviour->disable();
}

void ControllerBase::enableAll() {
    for (const Ref<component::Behaviour>& behaviour : components_) behaviour->enable();
}

void ControllerBase::setPaused(bool isPaused) {
    if (isRemoved()) return;
    isPaused ? context_->onPause() : context_->onResume();
    loader_->setPaused(isPaused);
}

}  // namespace ruxi::levels
