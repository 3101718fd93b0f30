/*
 * Keeps listeners in a shared vector that is made with the first one. A dispatch walks a snapshot
 * of it, so taking a listener out of the vector does not stop a call that is still to come; the
 * flag isCancelled does. Removal therefore unlists and cancels, while unlistAll() only unlists. A
 * Subscription holds its listener weakly and finds the list through it, so either may go first.
 */
#include "engine/base/signal.h"

#include <algorithm>

namespace ruxi {

namespace {

using detail::Listener;
using detail::Listeners;

// Returns what was taken out. The caller releases it last, because what a listener has
// captured may call back into the list when it is destroyed.
template <class Test>
Listeners unlistIf(Listeners& list, Test test) {
    // Stable, because listeners are called in the order of the list.
    const auto first =
        std::stable_partition(list.begin(), list.end(), [&](auto& one) { return !test(*one); });
    Listeners unlisted(first, list.end());
    list.erase(first, list.end());
    // From here on isActive() is false for their subscriptions.
    for (const auto& listener : unlisted) listener->list.reset();
    return unlisted;
}

template <class Test>
void cancelIf(const std::shared_ptr<Listeners>& list, Test test) {
    if (!list) return;
    // The returned vector lives until the loop ends, so captures are destroyed only after every
    // flag is set.
    for (const auto& listener : unlistIf(*list, test)) listener->isCancelled = true;
}

}  // namespace

namespace detail {

void ListenerListBase::remove(ListenerId id) {
    cancelIf(listeners_, [&](const Listener& listener) { return listener.id == id; });
}

void ListenerListBase::removeOwner(const void* owner) {
    cancelIf(listeners_, [&](const Listener& listener) { return listener.owner == owner; });
}

void ListenerListBase::clear() {
    cancelIf(listeners_, [](const Listener&) { return true; });
}

void ListenerListBase::unlistAll() {
    // No flag is set, so a running dispatch still calls its whole snapshot.
    if (listeners_) unlistIf(*listeners_, [](const Listener&) { return true; });
}

ListenerId ListenerListBase::idOf(const void* owner) const {
    // Without an owner nothing counts as known, so such listeners can be added any number of
    // times.
    if (!owner || !listeners_) return 0;
    for (const auto& listener : *listeners_)
        if (listener->owner == owner) return listener->id;
    return 0;
}

ListenerId ListenerListBase::append(const std::shared_ptr<Listener>& listener, const void* owner) {
    if (!listeners_) listeners_ = std::make_shared<Listeners>();
    // Counts from 1, since 0 names none, and an id is not used again after a removal.
    listener->id = ++lastId_;
    listener->owner = owner;
    listener->list = listeners_;
    listeners_->push_back(listener);
    return lastId_;
}

const Listener* ListenerListBase::find(ListenerId id) const {
    if (!listeners_) return nullptr;
    for (const auto& listener : *listeners_)
        if (listener->id == id) return listener.get();
    return nullptr;
}

Listeners ListenerListBase::snapshot() const {
    return listeners_ ? *listeners_ : Listeners();
}

}  // namespace detail

Subscription& Subscription::operator=(Subscription&& other) noexcept {
    // The old listener moves into a local Subscription, whose destructor removes it.
    const Subscription replaced(std::exchange(listener_, std::move(other.listener_)));
    return *this;
}

void Subscription::reset() {
    // Emptied first, so a nested reset() finds nothing to do. The local pointer keeps the listener
    // alive to the end, even when it resets itself during its own call.
    const std::shared_ptr<Listener> listener = std::exchange(listener_, {}).lock();
    if (!listener) return;
    listener->isCancelled = true;  // also when the list was cleared during a dispatch
    cancelIf(listener->list.lock(), [&](const Listener& other) { return &other == listener.get(); });
}

bool Subscription::isActive() const {
    const std::shared_ptr<Listener> listener = listener_.lock();
    return listener && !listener->list.expired();
}

}  // namespace ruxi
