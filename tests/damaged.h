/*
 * Spoils a string at random, for tests of code that must survive broken input. One to five rounds
 * each pick a place and change, cut, repeat or replace what is there, working on the result of the
 * round before.
 */
#pragma once

#include <string>

#include "engine/base/random.h"

namespace ruxi {

// Bytes as they may come back from a bad disk or a bad neighbour.
inline std::string damaged(std::string bytes, Random& random) {
    constexpr const char* odd[] = {"[]",   "{}",          "null", "-1",   "1e308", "0",
                                   "\"\"", "99999999999", "\x81", "\x8d", "\x8e"};
    // An erase can leave nothing, and then there is no valid place to pick, so emptiness is
    // checked before every round.
    for (int i = random.whole(1, 5); i > 0 && !bytes.empty(); --i) {
        const auto place = static_cast<std::size_t>(random.whole(0, static_cast<int>(bytes.size()) - 1));
        const auto length = static_cast<std::size_t>(random.whole(1, 12));
        switch (random.whole(0, 4)) {
            case 0:
                bytes[place] = static_cast<char>(random.whole(0, 255));
                break;
            case 1:
                bytes.erase(place, length);
                break;
            case 2:
                bytes.insert(place, bytes.substr(place / 2, length * 4));
                break;
            case 3: {  // a value of a document
                // In {"a":1,"b":2} with place 3 this finds the colon and the comma, and the 1
                // between them is replaced. If no mark follows, start is npos and start + 1 wraps
                // to 0, so the bytes before the first closing mark of the whole string go instead.
                const std::size_t start = bytes.find_first_of(":,[", place),
                                  end = bytes.find_first_of(",]}", start + 1);
                if (end != std::string::npos) bytes.replace(start + 1, end - start - 1, random.pick(odd));
                break;
            }
            default:
                bytes.replace(place, length, random.pick(odd));
                break;
        }
    }
    return bytes;
}

}  // namespace ruxi
