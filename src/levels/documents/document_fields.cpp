/*
 * Looks up keys in a parsed dictionary and turns what it finds into numbers, texts, points and
 * colours that are fit for use. The typed readers go through require(), which reports a missing
 * key, and then through small converters that replace unusable values. Nothing is copied from the
 * dictionary on construction, so the parsed tree must outlive its readers.
 */
#include "levels/documents/document_fields.h"

#include "engine/base/error.h"
#include "engine/files/property_list.h"
#include "levels/documents/document_limits.h"
#include "lib/game/values.h"

namespace ruxi::levels {

namespace {

// These live as long as the program, because references to them are handed out and kept where a
// document has no value.
const Json nothing;
const Json::object_t noEntries;
const Json::array_t noElements;

std::string_view textOf(const Json& value) {
    return value.is_string() ? std::string_view(value.get_ref<const std::string&>()) : "";
}

double sane(std::optional<double> number) {
    // A missing number or NaN becomes 0 silently. 1000000 is still accepted; 1000001 and infinity
    // are logged and become 0.
    if (!number || std::isnan(*number)) return 0;
    if (std::abs(*number) <= largestNumber) return *number;
    logLine("the number " + Value(*number).toText() + " is too large, and read as 0");
    return 0;
}

double numberOf(const Json& value) {
    return sane(value.is_number() ? value.get<double>() : parseNumber(textOf(value)));
}

// What stands before and after the last separator, between the outermost braces.
std::pair<std::string_view, std::string_view> halves(std::string_view text, std::string_view separator) {
    const std::size_t open = text.find('{'), close = text.rfind('}');
    if (open == text.npos || close == text.npos || close < open) return {};
    text = text.substr(open + 1, close - open - 1);
    const std::size_t at = text.rfind(separator);
    if (at == text.npos) return {};
    // Braces next to the comma stay with their halves, so each half of a rectangle is a point text
    // again: "{{0, 0}, {480, 320}}" gives "{0, 0}" and "{480, 320}". For a point, "{3, 4}" gives
    // "3" and "4".
    const std::size_t comma = at + separator.find(',');
    return {text.substr(0, comma), text.substr(comma + 2)};
}

Vec2 pointOf(std::string_view text) {
    const auto [x, y] = halves(text, ", ");
    // Each coordinate is checked by itself: "{5, 2000000}" gives (5, 0).
    return {sane(parseNumber(x)), sane(parseNumber(y))};
}

}  // namespace

DocumentFields::DocumentFields(const Json& dictionary)
    : entries_(dictionary.is_object() ? dictionary.get_ref<const Json::object_t&>() : noEntries) {}

const Json* DocumentFields::find(std::string_view key) const {
    for (const auto& entry : entries_)
        if (entry.first == key) return &entry.second;
    return nullptr;
}

// The type is just a word for the console line; the kind of the value is left to the caller.
const Json& DocumentFields::require(std::string_view key, const char* type) const {
    if (const Json* value = find(key)) return *value;
    logLine(std::string(type) + " for key " + std::string(key) + " is not available");
    return nothing;
}

std::optional<DocumentFields> DocumentFields::dictForKey(std::string_view key) const {
    const Json* value = find(key);
    if (!value || !value->is_object()) return std::nullopt;
    return DocumentFields(*value);
}

DocumentFields DocumentFields::dictOrEmpty(std::string_view key) const {
    return dictForKey(key).value_or(DocumentFields(nothing));
}

const Json::array_t& DocumentFields::arrayForKey(std::string_view key) const {
    const Json& value = require(key, "Array");
    if (value.is_array()) return value.get_ref<const Json::array_t&>();
    // A missing key has been reported by require() already, so this line is for a value of another
    // kind.
    if (has(key)) logLine("Object for key " + std::string(key) + " is not an array");
    return noElements;
}

std::vector<DocumentFields> DocumentFields::dictsForKey(std::string_view key) const {
    std::vector<DocumentFields> dictionaries;
    for (const Json& element : arrayForKey(key))
        if (element.is_object()) dictionaries.emplace_back(element);
    return dictionaries;
}

std::string DocumentFields::stringForKey(std::string_view key) const {
    const Json& value = require(key, "String");
    // A name written as a bare number in the document still comes out as text.
    return value.is_number() ? encodeJson(value) : std::string(textOf(value));
}

double DocumentFields::floatForKey(std::string_view key) const {
    return numberOf(require(key, "Float"));
}

int DocumentFields::intForKey(std::string_view key) const {
    // The fraction is cut off towards zero: 2.9 gives 2 and -2.9 gives -2. The limit in sane()
    // keeps the number within the range of int, without which the cast would be undefined.
    return static_cast<int>(numberOf(require(key, "Int")));
}

bool DocumentFields::boolForKey(std::string_view key) const {
    const Json& value = require(key, "Bool");
    // The number 1 and the text "true" count as false.
    return value.is_boolean() && value.get<bool>();
}

Vec2 DocumentFields::pointForKey(std::string_view key) const {
    return pointOf(textOf(require(key, "Point")));
}

Vec2 DocumentFields::sizeForKey(std::string_view key) const {
    return pointOf(textOf(require(key, "Size")));
}

Frame DocumentFields::rectForKey(std::string_view key) const {
    const auto [first, second] = halves(textOf(require(key, "Rect")), "}, {");
    const Vec2 origin = pointOf(first), size = pointOf(second);
    return {origin.x, origin.y, size.x, size.y};
}

Colour DocumentFields::colourForKey(std::string_view key) const {
    const Frame rect = rectForKey(key);
    // The height is ignored. "{{0.5, 0.2}, {2, 1}}" gives 0.5, 0.2 and 1, as the 2 is clamped.
    return {std::clamp(rect.x, 0.0, 1.0), std::clamp(rect.y, 0.0, 1.0), std::clamp(rect.width, 0.0, 1.0), 1};
}

std::vector<Vec2> DocumentFields::points(const Json& list) {
    std::vector<Vec2> points;
    // An element that is no text still adds a point, so the later ones keep their positions in the
    // list.
    if (list.is_array())
        for (const Json& element : list) points.push_back(pointOf(textOf(element)));
    return points;
}

std::string pointToString(Vec2 point) {
    return "{" + Value(point.x).toText() + ", " + Value(point.y).toText() + "}";
}

std::string scaleToString(const DisplayObject& object) {
    return pointToString({object.xScale, object.yScale});
}

}  // namespace ruxi::levels
