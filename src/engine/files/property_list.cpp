#include "engine/files/property_list.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/base/error.h"

namespace ruxi {

namespace {

constexpr int mostLevels = 64;

// In the order in which a line is searched for them.
enum class Tag {
    key,
    string,
    real,
    integer,
    yes,
    no,
    dict,
    dictEnd,
    noDict,
    array,
    arrayEnd,
    noArray,
    other
};
constexpr std::string_view tagTexts[] = {"<key>",   "<string>", "<real>",   "<integer>",
                                         "<true/>", "<false/>", "<dict>",   "</dict>",
                                         "<dict/>", "<array>",  "</array>", "<array/>"};

std::optional<std::string_view> valueOf(std::string_view line) {
    const std::size_t start = line.find('>') + 1, end = line.rfind("</");
    if (end == line.npos || end < start) return std::nullopt;
    return line.substr(start, end - start);
}

class Reader {
  public:
    explicit Reader(std::string_view text) : rest_(text) {}

    Json document() {
        while (nextLine())
            if (line_.find("<dict>") != line_.npos) return dictionary(1);
        return Json::object();
    }

  private:
    bool nextLine() {
        if (rest_.empty()) return false;
        line_ = rest_.substr(0, rest_.find('\n'));
        rest_.remove_prefix(std::min(rest_.size(), line_.size() + 1));
        line_.remove_prefix(std::min(line_.size(), line_.find('<')));
        return true;
    }

    Tag classify(Tag first) const {
        int tag = static_cast<int>(first);
        while (Tag(tag) != Tag::other && line_.find(tagTexts[tag]) == line_.npos) ++tag;
        return Tag(tag);
    }

    Json dictionary(int level) {
        // Gathered apart, since a growing Json object copies all that it holds.
        std::vector<std::pair<std::string_view, Json>> entries;
        std::string_view key;
        for (Tag tag; nextLine() && (tag = classify(Tag::key)) != Tag::dictEnd;) {
            if (tag == Tag::key) key = valueOf(line_).value_or("");
            if (tag == Tag::arrayEnd) logLine("ERROR: End of array cannot be in a dictionary");
            std::optional<Json> value = element(tag, level, true);
            if (!value) continue;
            std::erase_if(entries, [&](const auto& entry) { return entry.first == key; });
            entries.emplace_back(key, std::move(*value));
        }
        Json::object_t object;
        object.reserve(entries.size());
        for (auto& [name, value] : entries) object.emplace_back(name, std::move(value));
        return object;
    }

    Json array(int level) {
        Json::array_t list;
        for (Tag tag; nextLine() && (tag = classify(Tag::string)) != Tag::arrayEnd;) {
            if (tag == Tag::dictEnd) logLine("ERROR: Can't have end of dict in an array.");
            if (std::optional<Json> value = element(tag, level, false)) list.push_back(std::move(*value));
        }
        return list;
    }

    std::optional<Json> element(Tag tag, int level, bool keepsZeros) {
        if (tag == Tag::yes || tag == Tag::no) return Json(tag == Tag::yes);
        if (tag == Tag::noDict) return Json::object();
        if (tag == Tag::noArray) return Json::array();
        if (tag == Tag::dict || tag == Tag::array) {
            if (level < mostLevels) return tag == Tag::dict ? dictionary(level + 1) : array(level + 1);
            skipContainer();
        }
        if (tag != Tag::string && tag != Tag::real && tag != Tag::integer) return std::nullopt;
        const std::optional<std::string_view> text = valueOf(line_);
        if (!text) return Json();
        const bool isPadded = tag == Tag::integer && text->size() > 1 && text->front() == '0';
        if (tag == Tag::string || (isPadded && keepsZeros)) return Json(std::string(*text));
        const std::optional<double> number = parseNumber(*text);
        return number ? Json(*number) : Json();
    }

    void skipContainer() {
        logLine("ERROR: Containers are nested too deeply");
        for (long open = 1; open > 0 && nextLine();) {
            const Tag tag = classify(Tag::key);
            open += (tag == Tag::dict || tag == Tag::array) - (tag == Tag::dictEnd || tag == Tag::arrayEnd);
        }
    }

    std::string_view rest_, line_;
};

void write(const Json& value, const std::string& indent, std::string& out) {
    const auto line = [&](const std::string& tag, const std::string& text) {
        out += indent + "<" + tag + ">" + text + "</" + tag + ">\n";
    };
    if (value.is_null()) return line("data", "");
    if (value.is_string()) return line("string", value.get<std::string>());
    if (value.is_number_float()) return line("real", value == 0 ? "0.0" : encodeJson(value));
    if (value.is_number()) return line("integer", value.dump());

    const std::string tag = value.is_boolean() ? value.dump() : value.is_array() ? "array" : "dict";
    const bool isBare = value.is_boolean() || value.empty();
    out += indent + "<" + tag + (isBare ? "/>\n" : ">\n");
    if (isBare) return;
    for (const auto& [key, inner] : value.items()) {
        if (value.is_object()) out += indent + "\t<key>" + key + "</key>\n";
        write(inner, indent + "\t", out);
    }
    out += indent + "</" + tag + ">\n";
}

}  // namespace

Json readPropertyList(std::string_view text) {
    return Reader(text).document();
}

std::string writePropertyList(const Json& dictionary) {
    std::string out =
        "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n"
        "<!DOCTYPE plist SYSTEM \"PropertyList-1.0.dtd\">\n"
        "<plist version=\"1.0\">\n";
    write(dictionary, "", out);
    return out + "</plist>\n";
}

std::optional<double> parseNumber(std::string_view text) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    if (text.starts_with('+')) text.remove_prefix(1);
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number))
        return std::nullopt;
    return number;
}

}  // namespace ruxi
