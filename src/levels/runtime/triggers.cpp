/*
 * Maps an object's address, kind and side to a signal. listen() creates the entry when it is
 * missing, while emit() only looks it up.
 */
#include "levels/runtime/triggers.h"

namespace ruxi::levels {

void TriggerHub::listen(const Trigger& trigger, Callback<const Painting&> listener) {
    Entry& entry = entries_[keyOf(trigger)];
    entry.object = trigger.object;
    listener.listenTo(entry.signal);
}

void TriggerHub::emit(const Trigger& trigger, const Painting& painting) const {
    if (const auto found = entries_.find(keyOf(trigger)); found != entries_.end())
        found->second.signal.emit(painting);
}

bool TriggerHub::hasListener(const Trigger& trigger) const {
    return entries_.contains(keyOf(trigger));
}

void TriggerHub::clear(const Trigger& trigger) {
    entries_.erase(keyOf(trigger));
}

void TriggerHub::clearAll() {
    // The member is already empty while the old entries are destroyed, so whatever their
    // destruction runs finds no entries.
    std::exchange(entries_, {}).clear();
}

}  // namespace ruxi::levels
