#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "engine/base/error.h"

namespace ruxi {

// Names one listener in one list, for removing it again. 0 names none.
using ListenerId = long;

namespace detail {

struct Listener;
using Listeners = std::vector<std::shared_ptr<Listener>>;

// What a list knows of a listener, whatever the type of its function.
struct Listener {
    ListenerId id = 0;
    const void* owner = nullptr;
    std::weak_ptr<Listeners> list;  // empty once it is no longer listed
    bool isCancelled = false;       // a dispatch that is under way skips it
};

// The half of a ListenerList that needs no template.
class ListenerListBase {
  public:
    ListenerListBase() = default;
    ListenerListBase(ListenerListBase&&) = default;
    ListenerListBase& operator=(ListenerListBase&&) = default;

    void remove(ListenerId id);
    void removeOwner(const void* owner);
    void clear();

    // The listener of an owner, 0 when it has none in here.
    ListenerId idOf(const void* owner) const;
    bool isEmpty() const { return !listeners_ || listeners_->empty(); }
    std::size_t count() const { return listeners_ ? listeners_->size() : 0; }

  protected:
    ListenerId append(const std::shared_ptr<Listener>& listener, const void* owner);
    const Listener* find(ListenerId id) const;
    // A copy, so that the list may change while it is called.
    Listeners snapshot() const;
    // Empties the list, but lets a dispatch that is under way finish.
    void unlistAll();

  private:
    std::shared_ptr<Listeners> listeners_;  // most objects have no listeners
    ListenerId lastId_ = 0;
};

}  // namespace detail

// Keeps a listener in its list, and removes it when it is reset, replaced or destroyed. Keep one as a member
// to listen to a signal that may outlive you. The list may also go first.
class Subscription {
  public:
    Subscription() = default;
    explicit Subscription(std::weak_ptr<detail::Listener> listener) : listener_(std::move(listener)) {}
    Subscription(Subscription&&) = default;
    Subscription& operator=(Subscription&& other) noexcept;
    ~Subscription() { reset(); }

    void reset();
    bool isActive() const;

  private:
    std::weak_ptr<detail::Listener> listener_;
};

// Functions that are called in the order they were added. The list may change
// while it is being called, and even go away with the object that owns it: a
// listener removed before its turn is not called, a new one waits for the next round.
template <class Function>
class ListenerList : public detail::ListenerListBase {
  public:
    // An owner has one listener in a list: adding another keeps the first.
    ListenerId add(Function function, const void* owner = nullptr) {
        if (const ListenerId known = idOf(owner)) return known;
        return append(entryOf(std::move(function)), owner);
    }

    // Adds a listener for as long as the result is kept. A display object that listens
    // to frames names itself as the owner: then its removal ends the listener too.
    [[nodiscard]] Subscription subscribe(Function function, const void* owner = nullptr) {
        const std::shared_ptr<detail::Listener> entry = entryOf(std::move(function));
        append(entry, owner);
        return Subscription(entry);
    }

    // A listener's function, or nothing when it is not in here.
    std::optional<Function> function(ListenerId id) const {
        const detail::Listener* found = find(id);
        return found ? std::optional(static_cast<const Entry*>(found)->function) : std::nullopt;
    }

    // Calls visit(function) for each listener until it returns true.
    // Returns whether it did.
    template <class Visit>
    bool any(Visit visit) const {
        if (isEmpty()) return false;
        for (const std::shared_ptr<detail::Listener>& entry : snapshot())
            if (!entry->isCancelled && visit(static_cast<Entry&>(*entry).function)) return true;
        return false;
    }

  private:
    struct Entry : detail::Listener {
        Function function;
    };
    static std::shared_ptr<detail::Listener> entryOf(Function function) {
        return std::make_shared<Entry>(Entry{{}, std::move(function)});
    }
};

// A typed event: `Signal<int> paged;`, `paged.add([](int page) { … });`,
// `paged.emit(3);`. Dispatching is synchronous. A listener that throws is
// reported, and the others are still called.
template <class... Args>
class Signal : public ListenerList<std::function<void(Args...)>> {
  public:
    void emit(Args... args) const {
        this->any([&](const std::function<void(Args...)>& listener) {
            guarded([&] { listener(args...); });
            return false;
        });
    }

    // The listener is removed just before its first call. remove() of the result cancels it.
    ListenerId registerOnce(std::function<void(Args...)> listener) {
        const auto once = std::make_shared<Subscription>();
        *once = this->subscribe([once, listener = std::move(listener)](Args... args) {
            once->reset();
            listener(args...);
        });
        return this->snapshot().back()->id;
    }

    // Only later emits see the empty list: one that is under way still calls everybody.
    void clear() { this->unlistAll(); }
};

}  // namespace ruxi
