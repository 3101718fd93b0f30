#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/lower_case.h"

// Positions count from 0.
namespace ruxi::spare {

// `count` elements from `start` on, going on at the front after the last.
template <class T>
std::vector<T> wraprange(const std::vector<T>& list, std::size_t start, std::size_t count) {
    std::vector<T> range;
    for (std::size_t i = 0; i < count && !list.empty(); ++i) range.push_back(list[(start + i) % list.size()]);
    return range;
}

// Groups a flat list into records with these fields. An incomplete last one is dropped.
template <class T>
std::vector<std::map<std::string, T>> packRecords(const std::vector<T>& flat,
                                                  const std::vector<std::string>& names) {
    std::vector<std::map<std::string, T>> records(names.empty() ? 0 : flat.size() / names.size());
    for (std::size_t i = 0; i < records.size() * names.size(); ++i)
        records[i / names.size()][names[i % names.size()]] = flat[i];
    return records;
}

// The names of numbered tags, in small letters, by their numbers. "NUMBER_OF_TAGS" is no tag itself: tag 0 is
// found under that number.
inline std::map<int, std::string> getTagArray(const std::map<std::string, int>& tags) {
    const std::string count = "NUMBER_OF_TAGS";
    std::map<int, std::string> names;
    for (const auto& [name, number] : tags)
        if (name != count) names[number == 0 ? tags.at(count) : number] = lowerCase(name);
    return names;
}

// Gives its two values by turns, `first` first.
template <class T>
struct Toggler {
    T first, second;
    bool on = true;

    const T& toggle() {
        on = !on;
        return on ? second : first;
    }
};

}  // namespace ruxi::spare
