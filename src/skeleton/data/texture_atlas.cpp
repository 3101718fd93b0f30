/*
 * Parses the text of a texture atlas into pages and their regions. AtlasReader consumes the text
 * line by line from a view that shrinks as it goes, so the fields have to be asked for in the
 * order in which they stand in the file. Optional fields are found by peeking at the next line
 * before taking it. Any mismatch ends the reading with an error that gives the number of the line
 * last taken.
 */
#include "skeleton/data/texture_atlas.h"

#include <algorithm>
#include <charconv>

#include "engine/base/error.h"
#include "lib/system/path_info.h"
#include "lib/system/split.h"

namespace ruxi {

namespace {

std::string_view trimmed(std::string_view text) {
    // The line break is left out on purpose: comesNext() trims the whole rest, and must not slip
    // past an empty line to a later one.
    constexpr std::string_view blanks = " \t\r";
    // Text of nothing but blanks becomes empty: the first search finds nothing and is clamped to
    // the size, and the npos of the second wraps to 0.
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

class AtlasReader {
  public:
    explicit AtlasReader(std::string_view text) : rest_(text) {}

    std::vector<AtlasPage> pages() {
        std::vector<AtlasPage> pages;
        bool beginsPage = true;
        while (!rest_.empty()) {
            const std::string name(takeLine());
            if (!name.empty() && beginsPage)
                pages.push_back(page(name));
            else if (!name.empty())
                pages.back().regions.push_back(region(name));
            // An empty line makes the next name a page; names after other lines are regions. As
            // the flag starts out true, a page exists before pages.back() is used.
            beginsPage = name.empty();
        }
        return pages;
    }

  private:
    AtlasPage page(const std::string& name) {
        if (!isBareName(name)) fail("a plain file name");
        AtlasPage page{.name = name};
        if (comesNext("size")) page.size = pair("size", 0);
        page.format = value("format");
        const std::vector<std::string> filters = values("filter", 2);
        page.minFilter = filters[0];
        page.magFilter = filters[1];
        page.wrap = value("repeat");
        return page;
    }

    AtlasRegion region(const std::string& name) {
        // Members in braces are initialised in order, so "rotate" is taken before "xy" below.
        AtlasRegion region{.name = name, .rotate = value("rotate") == "true"};
        region.xy = pair("xy", 0);
        region.size = pair("size", 1);
        if (comesNext("split")) region.splits = numbers("split", 4);
        // A pad is looked for just when splits were there.
        if (!region.splits.empty() && comesNext("pad")) region.pad = numbers("pad", 4);
        region.orig = pair("orig", 1);
        region.offset = pair("offset");
        region.index = numbers("index", 1)[0];
        return region;
    }

    std::string_view takeLine() {
        const std::string_view line = rest_.substr(0, rest_.find('\n'));
        // The last line may lack its break; the clamp then leaves an empty rest.
        rest_.remove_prefix(std::min(line.size() + 1, rest_.size()));
        ++lineNumber_;
        return trimmed(line);
    }

    bool comesNext(const std::string& key) const { return trimmed(rest_).starts_with(key + ":"); }

    std::string value(const std::string& key) {
        const std::string_view line = takeLine();
        if (!line.starts_with(key + ":")) fail("\"" + key + "\"");
        return std::string(trimmed(line.substr(key.size() + 1)));
    }

    std::vector<std::string> values(const std::string& key, std::size_t count) {
        std::vector<std::string> list = splitText(value(key), ',');
        if (list.size() != count) fail(std::to_string(count) + " values");
        for (std::string& each : list) each = std::string(trimmed(each));
        return list;
    }

    std::vector<int> numbers(const std::string& key, std::size_t count) {
        std::vector<int> list;
        for (const std::string& text : values(key, count)) {
            const char* end = text.data() + text.size();
            // Parses straight into the new element. The whole text has to be used up, so "12a"
            // fails, as does a number too large for an int.
            const std::from_chars_result read = std::from_chars(text.data(), end, list.emplace_back());
            if (read.ec != std::errc() || read.ptr != end) fail("whole numbers");
        }
        return list;
    }

    Vec2 pair(const std::string& key, std::optional<int> least = {}) {
        const std::vector<int> list = numbers(key, 2);
        if (least && std::min(list[0], list[1]) < *least) fail("at least " + std::to_string(*least));
        return {static_cast<double>(list[0]), static_cast<double>(list[1])};
    }

    [[noreturn]] void fail(const std::string& expected) const {
        throw ProgramError("line " + std::to_string(lineNumber_) + " of the atlas: " + expected +
                           " expected");
    }

    // A view into the caller's text, which must live as long as the reader.
    std::string_view rest_;
    int lineNumber_ = 0;
};

}  // namespace

std::vector<AtlasPage> readAtlas(std::string_view text) {
    return AtlasReader(text).pages();
}

}  // namespace ruxi
