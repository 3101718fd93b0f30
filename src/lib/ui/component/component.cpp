#include "lib/ui/component/component.h"

#include <unordered_map>
#include <vector>

namespace ruxi::component {

namespace {

struct Attached {
    std::vector<Ref<Behaviour>> behaviours;
    ListenerId removalHook = 0;
};

std::unordered_map<const DisplayObject*, Attached>& all() {
    static std::unordered_map<const DisplayObject*, Attached> attached;
    return attached;
}

// Behaviours end while their object is still whole.
void detachAll(const DisplayObject& target) {
    const auto found = all().find(&target);
    if (found == all().end()) return;
    for (const Ref<Behaviour>& behaviour : std::vector(found->second.behaviours)) detach(behaviour);
}

}  // namespace

void Behaviour::listenTo(DisplayObject& object) {
    ignore(object);
    // Held by its listener, it outlives a callback that removes the object.
    object.addTouchListener([self = Ref<Behaviour>(this)](TouchEvent& event) { return self->touch(event); },
                            {.owner = this});
}

Ref<Behaviour> find(const DisplayObject& target, const std::type_info& kind) {
    const auto found = all().find(&target);
    if (found == all().end()) return nullptr;
    for (const Ref<Behaviour>& behaviour : found->second.behaviours)
        if (typeid(*behaviour) == kind) return behaviour;
    return nullptr;
}

void attach(const Ref<Behaviour>& behaviour) {
    DisplayObject& target = behaviour->target();
    if (target.isRemoved()) return;
    Attached& attached = all()[&target];
    if (attached.behaviours.empty())
        attached.removalHook = target.addRemovalHook([object = &target] { detachAll(*object); });
    attached.behaviours.push_back(behaviour);
    behaviour->enable();
}

void detach(const Ref<Behaviour>& behaviour) {
    behaviour->disable();
    DisplayObject& target = behaviour->target();
    const auto found = all().find(&target);
    if (found == all().end()) return;
    std::erase(found->second.behaviours, behaviour);
    if (!found->second.behaviours.empty()) return;
    target.dropRemovalHook(found->second.removalHook);
    all().erase(found);
}

}  // namespace ruxi::component
