#include "engine/files/json.h"

#include <charconv>
#include <cmath>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "engine/base/error.h"

namespace ruxi {

namespace {

constexpr std::size_t maxLevels = 64;

// Of a key met twice the later value holds, at the first one's place.
void mergeTwins(Json::object_t& object) {
    std::unordered_map<std::string, std::size_t> places;
    Json::object_t merged;
    for (auto& [name, value] : object) {
        const auto [place, isNew] = places.emplace(name, merged.size());
        if (isNew) {
            merged.emplace_back(name, std::move(value));
        } else {
            merged.begin()[static_cast<std::ptrdiff_t>(place->second)].second = std::move(value);
        }
    }
    object = std::move(merged);
}

// Builds a value from the parser's events. The library's own builder knows no
// limit of levels, and looks through all keys of an object for each new one.
class Builder : public nlohmann::json_sax<Json> {
  public:
    Json root;
    std::size_t errorPlace = 0;
    std::string message;

    bool null() override { return add(nullptr); }
    bool boolean(bool value) override { return add(value); }
    bool number_integer(number_integer_t value) override { return add(value); }
    bool number_unsigned(number_unsigned_t value) override { return add(value); }
    bool number_float(number_float_t value, const string_t&) override {
        return std::isfinite(value) ? add(value) : fail("a number is not finite");
    }
    bool string(string_t& value) override { return add(std::move(value)); }
    bool binary(binary_t& value) override { return add(std::string(value.begin(), value.end())); }

    bool start_object(std::size_t) override { return open(Json::object()); }
    bool key(string_t& name) override {
        key_ = std::move(name);
        return true;
    }
    bool end_object() override {
        auto& object = open_.back()->get_ref<Json::object_t&>();
        if (hasTwins(object)) mergeTwins(object);
        open_.pop_back();
        return true;
    }
    bool start_array(std::size_t) override { return open(Json::array()); }
    bool end_array() override {
        open_.pop_back();
        return true;
    }
    bool parse_error(std::size_t place, const std::string&, const nlohmann::json::exception& error) override {
        errorPlace = place;
        const std::string text = error.what();
        return fail(text.substr(text.find("] ") + 2));
    }

  private:
    static bool hasTwins(const Json::object_t& object) {
        if (object.size() > 16) {
            std::unordered_set<std::string_view> names;
            for (const auto& entry : object) names.insert(entry.first);
            return names.size() < object.size();
        }
        for (auto a = object.begin(); a != object.end(); ++a) {
            for (auto b = object.begin(); b != a; ++b) {
                if (a->first == b->first) return true;
            }
        }
        return false;
    }

    bool fail(const std::string& what) {
        message = what;
        return false;
    }

    Json& put(Json value) {
        if (open_.empty()) return root = std::move(value);
        if (open_.back()->is_array()) {
            return open_.back()->get_ref<Json::array_t&>().emplace_back(std::move(value));
        }
        return open_.back()
            ->get_ref<Json::object_t&>()
            .emplace_back(std::move(key_), std::move(value))
            .second;
    }
    bool add(Json value) {
        put(std::move(value));
        return true;
    }
    bool open(Json value) {
        if (open_.size() == maxLevels) return fail("more than 64 levels");
        open_.push_back(&put(std::move(value)));
        return true;
    }

    std::vector<Json*> open_;  // objects and lists not ended yet, outermost first
    std::string key_;
};

// Where the object or list that a text begins with ends. The whole text when it
// begins with something else or never ends: the parser will tell.
std::size_t endOfValue(std::string_view text) {
    const std::size_t start = text.find_first_not_of(" \t\r\n", text.starts_with("\xEF\xBB\xBF") ? 3 : 0);
    if (start == std::string_view::npos || (text[start] != '{' && text[start] != '[')) return text.size();
    std::size_t level = 0;
    for (std::size_t i = start; i < text.size(); ++i) {
        const char c = text[i];
        if (c == '"') {
            for (++i; i < text.size() && text[i] != '"'; ++i) {
                if (text[i] == '\\') ++i;
            }
        } else if (c == '{' || c == '[') {
            ++level;
        } else if ((c == '}' || c == ']') && --level == 0) {
            return i + 1;
        }
    }
    return text.size();
}

void check(const Json& value, std::size_t level = 0) {
    if (value.is_number_float() && !std::isfinite(value.get<double>())) {
        throw ProgramError("a number to be saved is not finite");
    }
    if (!value.is_structured()) return;
    if (level == maxLevels) throw ProgramError("a value to be saved has more than 64 levels");
    for (const Json& child : value) check(child, level + 1);
}

void writeText(const std::string& text, std::string& out) {
    for (const char c : text) {
        // The library escapes and checks what is not plain.
        if (c < ' ' || c > '~' || c == '"' || c == '\\') {
            out += Json(text).dump();
            return;
        }
    }
    out.append(1, '"').append(text).append(1, '"');
}

void writeNumber(double value, std::string& out) {
    if (value == 0 && std::signbit(value)) {
        out += "-0.0";  // "-0" would come back as a plain 0
        return;
    }
    char digits[32];
    out.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}

void write(const Json& value, std::string& out) {
    if (value.is_number_float()) {
        writeNumber(value.get<double>(), out);
    } else if (value.is_string()) {
        writeText(value.get_ref<const std::string&>(), out);
    } else if (value.is_array()) {
        out += '[';
        for (const Json& child : value) {
            if (out.back() != '[') out += ',';
            write(child, out);
        }
        out += ']';
    } else if (value.is_object()) {
        out += '{';
        for (const auto& [name, child] : value.get_ref<const Json::object_t&>()) {
            if (out.back() != '{') out += ',';
            writeText(name, out);
            out += ':';
            write(child, out);
        }
        out += '}';
    } else {
        out += value.dump();
    }
}

}  // namespace

JsonResult decodeJson(std::string_view text) {
    const std::size_t end = endOfValue(text);
    Builder builder;
    if (!Json::sax_parse(text.begin(), text.begin() + end, &builder)) {
        return {std::nullopt, std::min(builder.errorPlace, text.size()), builder.message};
    }
    return {std::move(builder.root), end, ""};
}

std::string encodeJson(const Json& value) {
    check(value);
    std::string text;
    try {
        write(value, text);
    } catch (const Json::exception&) {
        throw ProgramError("a text to be saved is not UTF-8");
    }
    return text;
}

std::optional<Json> decodeMessagePack(std::string_view bytes) {
    Builder builder;
    if (!Json::sax_parse(bytes.begin(), bytes.end(), &builder, Json::input_format_t::msgpack)) {
        return std::nullopt;
    }
    return std::move(builder.root);
}

std::string encodeMessagePack(const Json& value) {
    check(value);
    std::string bytes;
    Json::to_msgpack(value, bytes);
    return bytes;
}

}  // namespace ruxi
