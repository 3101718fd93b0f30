/*
 * Keeps the running parts of a level in a flat list, searched from the front, and ends each part
 * as it leaves. A part goes off the list before its removeSelf() runs, so that call finds the list
 * already without it.
 */
#include "levels/runtime/level_part.h"

#include <algorithm>

namespace ruxi::levels {

void PartList::add(const Ref<LevelPart>& part, const std::string& key) {
    remove(key);
    entries_.push_back({part, key});
}

Ref<LevelPart> PartList::findPart(const std::string& key) const {
    const auto found = key.empty() ? entries_.end() : std::ranges::find(entries_, key, &Entry::key);
    return found == entries_.end() ? nullptr : found->part;
}

void PartList::remove(const std::string& key) {
    if (const Ref<LevelPart> part = findPart(key)) remove(part.get());
}

void PartList::remove(const LevelPart* part) {
    const auto isIt = [part](const Entry& entry) { return entry.part == part; };
    const auto found = std::ranges::find_if(entries_, isIt);
    if (found == entries_.end()) return;
    // Keeps the part alive once its entry is gone.
    const Ref<LevelPart> leaving = found->part;
    std::erase_if(entries_, isIt);
    leaving->removeSelf();
}

void PartList::removeAll() {
    // Ending a part may add others, hence the repeated passes until the list stays empty.
    while (!entries_.empty())
        for (const Entry& entry : std::exchange(entries_, {})) entry.part->removeSelf();
}

void PartList::setPaused(bool isPaused) {
    for (const Ref<LevelPart>& part : all()) part->setPaused(isPaused);
}

}  // namespace ruxi::levels
