/*
 * Finds the first place where a pattern fits a text, by backtracking. The parser turns the pattern
 * into a flat list of items: byte sets with repeat counts, capture marks and a mark for the text's
 * end. The matcher walks this list recursively from one start after the other, so the recursion
 * deepens with the pattern, not with the text. A broken pattern throws before matching begins, and
 * the matcher relies on the balanced parentheses this ensures.
 */
#include "engine/files/text_pattern.h"

#include <bitset>

#include "engine/base/error.h"

namespace ruxi {

namespace {

using CharacterSet = std::bitset<256>;

// The set and the repeat counts matter only for the kind `character`. Without a repeat sign a set
// takes exactly one byte.
struct Item {
    enum Kind { character, captureStart, captureEnd, textEnd } kind = character;
    CharacterSet set;
    std::size_t least = 1;
    std::size_t most = 1;
    bool isShortest = false;
};

// Means "no upper limit" for repeats, and for a capture's end that it is still open.
constexpr std::size_t endless = static_cast<std::size_t>(-1);

// Where char is signed, bytes from 128 on would be negative and index outside the set.
unsigned char code(char c) {
    return static_cast<unsigned char>(c);
}

CharacterSet range(char first, char last) {
    CharacterSet set;
    // Counting in int lets the loop end at 255, where an unsigned char would wrap to 0.
    for (int c = code(first); c <= code(last); ++c) set.set(static_cast<std::size_t>(c));
    return set;
}

// What a character after "%" stands for.
CharacterSet classOf(char name) {
    const CharacterSet letters = range('a', 'z') | range('A', 'Z');
    const CharacterSet digits = range('0', '9');
    switch (name) {
        case 'a':
            return letters;
        case 'd':
            return digits;
        case 's':
            return range('\t', '\r') | range(' ', ' ');
        case 'w':
            return letters | digits;
        case 'p':
            return range('!', '~') & ~(letters | digits);
        case 'A':
        case 'D':
        case 'S':
        case 'W':
        case 'P':
            // The complement covers all 256 values, so %A also takes control characters and bytes
            // above 127.
            return ~classOf(static_cast<char>(name - 'A' + 'a'));
        default:
            return range(name, name);
    }
}

class Parser {
  public:
    explicit Parser(std::string_view pattern) : pattern_(pattern) {}

    std::vector<Item> items() {
        std::vector<Item> items;
        int open = 0;
        while (place_ < pattern_.size()) {
            const char c = next();
            if (c == '(') {
                items.push_back({Item::captureStart});
                ++open;
            } else if (c == ')') {
                items.push_back({Item::captureEnd});
                // Must fail here: matchCaptureEnd looks for an open capture and has no stop of its
                // own.
                if (--open < 0) fail();
            } else if (c == '$' && place_ == pattern_.size()) {
                items.push_back({Item::textEnd});
            } else {
                // A sign counts only right after a set, so the "*" in "(a)*" is a plain character.
                items.push_back(repeated(setFrom(c)));
            }
        }
        if (open != 0) fail();
        return items;
    }

  private:
    [[noreturn]] void fail() const { throw ProgramError("broken text pattern: " + std::string(pattern_)); }

    bool isNext(char c) const { return place_ < pattern_.size() && pattern_[place_] == c; }
    char next() {
        if (place_ == pattern_.size()) fail();
        return pattern_[place_++];
    }

    CharacterSet setFrom(char c) {
        if (c == '.') return ~CharacterSet();
        if (c == '%') return classOf(next());
        if (c == '[') return bracketSet();
        return range(c, c);
    }

    CharacterSet bracketSet() {
        const bool isInverse = isNext('^');
        if (isInverse) next();
        CharacterSet set;
        char c = next();  // a "]" right at the start is a plain one
        do {
            if (c == '%') {
                set |= classOf(next());
            } else if (isNext('-') && place_ + 1 < pattern_.size() && pattern_[place_ + 1] != ']') {
                // In "[a-f]" this skips the "-" between the ends. In "[a-]" a "]" follows it, so
                // "a" and "-" are both plain.
                next();
                set |= range(c, next());
            } else {
                set |= range(c, c);
            }
            c = next();
        } while (c != ']');
        return isInverse ? ~set : set;
    }

    Item repeated(const CharacterSet& set) {
        Item item{.set = set};
        if (!isNext('*') && !isNext('+') && !isNext('-') && !isNext('?')) return item;
        const char sign = next();
        if (sign != '+') item.least = 0;
        if (sign != '?') item.most = endless;
        item.isShortest = sign == '-';
        return item;
    }

    std::string_view pattern_;
    std::size_t place_ = 0;
};

class Matcher {
  public:
    Matcher(std::string_view text, const std::vector<Item>& items) : text_(text), items_(items) {}

    std::optional<PatternMatch> matchAt(std::size_t start) {
        captures_.clear();
        if (!match(0, start)) return std::nullopt;
        PatternMatch result{start, end_, {}};
        for (const Capture& capture : captures_) {
            result.captures.emplace_back(text_.substr(capture.start, capture.end - capture.start));
        }
        return result;
    }

  private:
    struct Capture {
        std::size_t start;
        std::size_t end = endless;
    };

    // Whether the items from `index` on match the text from `place` on.
    bool match(std::size_t index, std::size_t place) {
        if (index == items_.size()) {
            end_ = place;
            return true;
        }
        const Item& item = items_[index];
        switch (item.kind) {
            case Item::textEnd:
                return place == text_.size() && match(index + 1, place);
            case Item::captureStart:
                // Taken back when the rest fails, so that the next try finds the captures as they
                // were.
                captures_.push_back({place});
                if (match(index + 1, place)) return true;
                captures_.pop_back();
                return false;
            case Item::captureEnd:
                return matchCaptureEnd(index, place);
            case Item::character:
                break;
        }
        return item.isShortest ? matchShortest(index, place) : matchLongest(index, place);
    }

    // Goes back over captures that are closed already: in "((a)b)" the first ")" ends the second
    // capture, the last ")" the first. If the rest fails, the capture is opened again.
    bool matchCaptureEnd(std::size_t index, std::size_t place) {
        std::size_t innermost = captures_.size() - 1;
        while (captures_[innermost].end != endless) --innermost;
        captures_[innermost].end = place;
        if (match(index + 1, place)) return true;
        captures_[innermost].end = endless;
        return false;
    }

    // Tries the rest first and takes one more byte only when that fails.
    bool matchShortest(std::size_t index, std::size_t place) {
        while (!match(index + 1, place)) {
            if (!fits(items_[index], place++)) return false;
        }
        return true;
    }

    bool matchLongest(std::size_t index, std::size_t place) {
        const Item& item = items_[index];
        std::size_t count = 0;
        while (count < item.most && fits(item, place + count)) ++count;
        // Starts one higher because the test also counts down: with 3 fitting bytes and least 1,
        // the rest is tried after 3, 2 and 1 bytes. With no fitting byte, 1 > 1 ends the loop at
        // once.
        for (++count; count-- > item.least;) {
            if (match(index + 1, place + count)) return true;
        }
        return false;
    }

    bool fits(const Item& item, std::size_t place) const {
        return place < text_.size() && item.set[code(text_[place])];
    }

    std::string_view text_;
    const std::vector<Item>& items_;
    std::vector<Capture> captures_;
    std::size_t end_ = 0;
};

}  // namespace

std::optional<PatternMatch> findPattern(std::string_view text, std::string_view pattern) {
    const bool isAnchored = pattern.starts_with('^');
    const std::vector<Item> items = Parser(pattern.substr(isAnchored ? 1 : 0)).items();
    Matcher matcher(text, items);
    // The text's size is a valid start too: "$" matches the empty piece there.
    for (std::size_t start = 0; start <= (isAnchored ? 0 : text.size()); ++start) {
        if (auto match = matcher.matchAt(start)) return match;
    }
    return std::nullopt;
}

}  // namespace ruxi
