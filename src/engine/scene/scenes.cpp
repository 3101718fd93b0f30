/*
 * Leads from one screen to the next in three stages: change() hides the old screen and builds the
 * new one, move() runs the effect, and finish() ends the visit to the old one. isChanging_ holds
 * throughout, and a request made meanwhile waits in next_ until finish() takes it up. Scene
 * objects are kept by name after their first visit, while their views come and go under stage().
 */
#include "engine/scene/scenes.h"

#include <utility>

#include "engine/base/error.h"
#include "engine/base/heap.h"
#include "engine/display/helpers.h"
#include "engine/display/touches.h"
#include "engine/display/transitions.h"

namespace ruxi {

void Scenes::enter(const std::string& name, Factory factory) {
    factories_[name] = std::move(factory);
}

std::vector<std::string> Scenes::names() const {
    std::vector<std::string> names;
    for (const auto& [name, factory] : factories_) names.push_back(name);
    return names;
}

Group& Scenes::stage() {
    if (!stage_ || stage_->isRemoved()) stage_ = create<Group>();
    return *stage_;
}

bool Scenes::gotoScene(const std::string& name, SceneChange change) {
    if (!isKnown(name)) {
        logLine("there is no screen named " + name);
        return false;
    }
    if (isChanging_) {
        next_ = Wish{name, std::move(change)};
        return true;
    }
    if (name == currentName_) {
        logLine("the screen " + name + " is shown already");
        return false;
    }
    this->change({name, std::move(change)});
    return true;
}

Ref<Scene> Scenes::scene(const std::string& name) {
    const auto known = scenes_.find(name);
    if (known != scenes_.end()) return known->second;
    const Ref<Scene> scene = factories_.at(name)();
    scene->name_ = name;
    // Stored only once the factory has succeeded, so a failed one is tried again at the next
    // request.
    return scenes_[name] = scene;
}

void Scenes::change(const Wish& wish) {
    const Ref<Scene> next = scene(wish.name);  // before anything changes: making it may fail
    isChanging_ = true;
    const Ref<Scene> old = current_;
    if (old) {
        guarded([&] { old->hide(ScenePhase::will); });
        removeAllEvent(old->view());
        touches().silence();
    }
    touches().setSwallowing(true);

    // Set before create(), so that the new screen is laid out for it.
    detail::setViewport(wish.change.viewport.value_or(windowViewport()));
    if (wish.change.params.has_value()) next->params_ = wish.change.params;
    next->view_ = createIn<Group>(stage());
    current_ = next;
    // Going from a menu to a map, then over a passage to the map again, leaves the menu here:
    // neither the step onto the passage nor the one off it counts.
    if (!next->isPassage() && !(old && old->isPassage())) previousName_ = currentName_;
    currentName_ = wish.name;
    guarded([&] { next->create(); });
    guarded([&] { next->show(ScenePhase::will); });
    move(old, wish.change);
}

void Scenes::move(const Ref<Scene>& old, const SceneChange& change) {
    if (change.effect == SceneEffect::none) return finish(old);
    const Ref<Group> view = current_->view_;
    TransitionOptions in{.time = change.time, .transition = Easing::outQuad, .kind = TransitionKind::from};
    TransitionOptions out{.time = change.time, .transition = Easing::outQuad};
    const double width = viewport().visibleWidth;
    switch (change.effect) {
        case SceneEffect::fade:
            in.alpha = 0;
            out.alpha = 0;
            in.transition = out.transition = Easing::linear;
            break;
        // For a width of 1000 the old view leaves towards -1000, while the new one, through the
        // shared case below, starts at 1000.
        case SceneEffect::slideLeft:
            out.x = -width;
            [[fallthrough]];
        case SceneEffect::fromRight:
            in.x = width;
            break;
        case SceneEffect::slideRight:
            out.x = width;
            [[fallthrough]];
        default:
            in.x = -width;
    }
    if (old) transitions().add(old->view_, std::move(out));
    transitions().add(view, std::move(in));
    // Not with the views' own: a screen may cancel these, or remove its view.
    transitions().add(stage_, {.time = change.time, .onComplete = [this, old] { finish(old); }});
}

// Both views are there until the hooks have run. isChanging_ falls after them, so that a hook's
// own gotoScene() waits instead of starting a change inside this one.
void Scenes::finish(const Ref<Scene>& old) {
    touches().setSwallowing(false);
    if (old) guarded([&] { old->hide(ScenePhase::did); });
    guarded([&] { current_->show(ScenePhase::did); });
    if (old) {
        guarded([&] { old->destroy(); });
        old->view_->removeSelf();
        giveBackSoon();
    }
    isChanging_ = false;
    if (next_) {
        // Taken out before it is used: the call may start a change whose hooks leave a new wish
        // here.
        const Wish wish = *std::exchange(next_, std::nullopt);
        gotoScene(wish.name, wish.change);
    }
}

void Scenes::clear() {
    if (current_) current_->view_->removeSelf();
    *this = Scenes();
}

Scenes& scenes() {
    static Scenes all;
    return all;
}

}  // namespace ruxi
