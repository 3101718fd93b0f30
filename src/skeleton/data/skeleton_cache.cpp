/*
 * Shares skeleton data among all who ask for the same path and scale. Both maps hold weak
 * pointers, so they keep nothing alive themselves. A load looks for finished data first, then for
 * a registered document, and reads the file only when there is neither.
 */
#include "skeleton/data/skeleton_cache.h"

#include <map>

#include "skeleton/data/skeleton_json.h"

namespace ruxi {

namespace {

// What is still held by others, by key.
template <class Key, class Value>
class WeakMap {
  public:
    std::shared_ptr<const Value> find(const Key& key) const {
        const auto found = entries_.find(key);
        return found == entries_.end() ? nullptr : found->second.lock();
    }
    void set(const Key& key, const std::shared_ptr<const Value>& value) {
        // Expired entries are swept out only here, so find() may still meet one and then returns
        // null.
        std::erase_if(entries_, [](const auto& entry) { return entry.second.expired(); });
        entries_[key] = value;
    }
    template <class Test>
    void eraseIf(Test test) {
        std::erase_if(entries_, [&](const auto& entry) { return test(entry.first); });
    }

  private:
    std::map<Key, std::weak_ptr<const Value>> entries_;
};

WeakMap<std::string, Json> documents;
WeakMap<std::pair<std::string, double>, SkeletonData> cache;

}  // namespace

SkeletonFile registerSkeleton(std::string path, Json document) {
    const auto shared = std::make_shared<const Json>(std::move(document));
    documents.set(path, shared);
    // Data made from an earlier document of this path, at any scale, must not be found again.
    clearSkeletonDataCache(path);
    return {std::move(path), shared};
}

std::shared_ptr<const SkeletonData> loadSkeletonData(const std::string& path, double scale) {
    if (const auto known = cache.find({path, scale})) return known;
    SkeletonJson reader;
    reader.scale = scale;
    const std::shared_ptr<const Json> document = documents.find(path);
    const std::shared_ptr<SkeletonData> data =
        document ? reader.readSkeletonData(*document) : reader.readSkeletonDataFile(path);
    // Keeps a registered document alive as long as its data; null when a file was read.
    data->document = document;
    cache.set({path, scale}, data);
    return data;
}

void clearSkeletonDataCache(const std::string& path) {
    cache.eraseIf([&](const auto& key) { return key.first == path; });
}

}  // namespace ruxi
