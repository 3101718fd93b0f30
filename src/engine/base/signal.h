#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "engine/base/error.h"

namespace ruxi {

// Names one listener in one list, for taking it out again. 0 names none.
using ListenerId = long;

// Functions that are called in the order they were added. The list may change
// while it is being called, and even go away with the object that owns it: what
// was removed before its turn is not called, what was added first hears of the
// next round.
//
// Two listeners are the same when they have the same owner; adding one again
// leaves the first in place. Without an owner every listener counts as another.
template <class Function>
class ListenerList {
  public:
    ListenerId add(Function function, const void* owner = nullptr) {
        if (!entries_) entries_ = std::make_unique<Entries>();
        for (const Entry& entry : *entries_)
            if (owner && entry->owner == owner) return entry->id;
        entries_->push_back(std::make_shared<Listener>(++lastId_, owner, std::move(function)));
        return lastId_;
    }

    void remove(ListenerId id) {
        removeIf([&](const Listener& listener) { return listener.id == id; });
    }
    void removeOwner(const void* owner) {
        removeIf([&](const Listener& listener) { return listener.owner == owner; });
    }
    void clear() {
        removeIf([](const Listener&) { return true; });
    }

    // The listener of an owner, 0 when it has none in here.
    ListenerId idOf(const void* owner) const {
        const Listener* found = find([&](const Listener& listener) { return listener.owner == owner; });
        return found && owner ? found->id : 0;
    }
    // A listener's function, or nothing when it is not in here.
    std::optional<Function> function(ListenerId id) const {
        const Listener* found = find([&](const Listener& listener) { return listener.id == id; });
        return found ? std::optional(found->function) : std::nullopt;
    }

    bool isEmpty() const { return !entries_ || entries_->empty(); }
    std::size_t count() const { return entries_ ? entries_->size() : 0; }

    // Calls visit(function) for each listener until it answers true.
    // Answers whether one did.
    template <class Visit>
    bool any(Visit visit) const {
        if (isEmpty()) return false;
        const Entries round = *entries_;
        for (const Entry& entry : round)
            if (!entry->isGone && visit(entry->function)) return true;
        return false;
    }

  private:
    struct Listener {
        Listener(ListenerId id, const void* owner, Function function)
            : id(id), owner(owner), function(std::move(function)) {}
        ListenerId id;
        const void* owner;
        Function function;
        bool isGone = false;
    };
    using Entry = std::shared_ptr<Listener>;
    using Entries = std::vector<Entry>;

    template <class Test>
    const Listener* find(Test test) const {
        if (!entries_) return nullptr;
        for (const Entry& entry : *entries_)
            if (test(*entry)) return entry.get();
        return nullptr;
    }

    template <class Test>
    void removeIf(Test test) {
        if (!entries_) return;
        const auto firstGone = std::stable_partition(entries_->begin(), entries_->end(),
                                                     [&](const Entry& entry) { return !test(*entry); });
        // Let go of them last: what a listener holds may call back into this list.
        const Entries gone(firstGone, entries_->end());
        entries_->erase(firstGone, entries_->end());
        for (const Entry& entry : gone) entry->isGone = true;
    }

    std::unique_ptr<Entries> entries_;  // most objects have no listeners
    ListenerId lastId_ = 0;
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
};

}  // namespace ruxi
