#pragma once

#include <vector>

#include "engine/base/random.h"

namespace ruxi {

// All combinations of one element from each list; the first list changes fastest.
template <class T>
std::vector<std::vector<T>> cartesianProduct(const std::vector<std::vector<T>>& lists) {
    std::vector<std::vector<T>> product = {{}};
    for (auto list = lists.rbegin(); list != lists.rend(); ++list) {
        std::vector<std::vector<T>> longer;
        for (const std::vector<T>& rest : product)
            for (const T& element : *list) {
                longer.push_back({element});
                longer.back().insert(longer.back().end(), rest.begin(), rest.end());
            }
        product = std::move(longer);
    }
    return product;
}

// A random one of these combinations. No list may be empty.
template <class T>
std::vector<T> randomCombination(const std::vector<std::vector<T>>& lists) {
    std::vector<T> combination;
    for (const std::vector<T>& list : lists) combination.push_back(random().pick(list));
    return combination;
}

}  // namespace ruxi
