#pragma once

#include <typeinfo>
#include <utility>

#include "engine/display/object.h"

// Ready-made touch behaviours, attached to display objects:
//
//     component::add<component::Button>(*panel, {.onRelease = [this] { close(); }});
//
// An object carries at most one behaviour of each class. A behaviour belongs to
// its object and goes with it, so its callbacks may capture the `this` of whoever
// owns the object.
namespace ruxi::component {

class Behaviour : public RefCounted {
  public:
    DisplayObject& target() const { return *target_; }

    // Starts listening, with no finger held.
    virtual void enable() { listenTo(*target_); }
    // Stops listening. It stays attached and keeps its callbacks.
    virtual void disable() { ignore(*target_); }

  protected:
    explicit Behaviour(DisplayObject& target) : target_(&target) {}

    virtual bool touch(TouchEvent&) { return false; }
    void listenTo(DisplayObject& object);
    void ignore(DisplayObject& object) { object.removeTouchListener(this); }

  private:
    const Ref<DisplayObject> target_;
};

// By class; add(), get() and the others below are what programs call.
Ref<Behaviour> find(const DisplayObject& target, const std::type_info& kind);
void attach(const Ref<Behaviour>& behaviour);
void detach(const Ref<Behaviour>& behaviour);

// Nothing when the object has no such behaviour.
template <class B>
Ref<B> get(const DisplayObject& target) {
    return find(target, typeid(B)).template as<B>();
}

// An object that has such a behaviour keeps it as it is.
template <class B>
Ref<B> add(DisplayObject& target, typename B::Options options = {}) {
    if (const Ref<B> attached = get<B>(target)) return attached;
    const Ref<B> behaviour = new B(target, std::move(options));
    attach(behaviour);
    return behaviour;
}

// Nothing happens without one.
template <class B>
void enable(DisplayObject& target) {
    if (const Ref<B> attached = get<B>(target)) attached->enable();
}
template <class B>
void disable(DisplayObject& target) {
    if (const Ref<B> attached = get<B>(target)) attached->disable();
}
template <class B>
void remove(DisplayObject& target) {
    if (const Ref<B> attached = get<B>(target)) detach(attached);
}

}  // namespace ruxi::component
