#pragma once

#include <string>
#include <vector>

#include "engine/base/ref.h"

namespace ruxi::levels {

// Something that an action leaves running in a level: a joint, a motion, a role, a game. Listed in its
// context, it pauses and goes with that.
class LevelPart : public RefCounted {
  public:
    // Ends all that it started. May be called more than once.
    virtual void removeSelf() {}
    virtual void setPaused(bool /*isPaused*/) {}
    // Stands still for good, but stays in the level.
    virtual void stopUpdate() {}
};

// Parts in the order they were added. A key, usually the idText() of an object, names at most one.
class PartList {
  public:
    // A part that has the key is removed first.
    void add(const Ref<LevelPart>& part, const std::string& key = "");
    // Empty when there is none, or it is of another class.
    template <class T = LevelPart>
    Ref<T> find(const std::string& key) const {
        return findPart(key).template as<T>();
    }
    template <class T = LevelPart>
    std::vector<Ref<T>> all() const {
        std::vector<Ref<T>> parts;
        for (const Entry& entry : entries_)
            if (Ref<T> part = entry.part.template as<T>()) parts.push_back(std::move(part));
        return parts;
    }
    bool isEmpty() const { return entries_.empty(); }

    // These take parts off the list and call their removeSelf().
    void remove(const std::string& key);
    void remove(const LevelPart* part);
    void removeAll();

    void setPaused(bool isPaused);

  private:
    struct Entry {
        Ref<LevelPart> part;
        std::string key;
    };
    Ref<LevelPart> findPart(const std::string& key) const;

    std::vector<Entry> entries_;
};

}  // namespace ruxi::levels
