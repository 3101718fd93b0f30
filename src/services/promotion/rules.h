#pragma once

#include <algorithm>

#include "engine/base/random.h"
#include "lib/config/app.h"
#include "services/json_fields.h"

// What all promotion pieces decide by.

namespace ruxi::services {

inline bool arePromotionsEnabled() {
    return wallTimeMs() / 1000 > secondsSince1970(app().config.enableTime);
}

// True with this chance, from 0 to 1, in whole per cent.
inline bool isLucky(double chance) {
    return random().whole(1, 100) > (1 - chance) * 100;
}

// A counter of a saved record.
inline int countOf(const Json& record, const char* key, int otherwise = 0) {
    return static_cast<int>(std::clamp(numberOf(record, key, otherwise), 0.0, 1e9));
}

}  // namespace ruxi::services
