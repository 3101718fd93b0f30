/*
 * Reads typed values out of one JSON object of an export. A field that is absent or null gives a
 * default, while one of the wrong kind or out of range throws a RecordFault, so a broken file
 * stops the reading instead of giving odd values. The getters go through the two find methods, and
 * the static helpers check whole lists of points and indices.
 */
#include "levels/exports/record_fields.h"

namespace ruxi::levels {

namespace {

constexpr double largestField = 1e6;

double coordinate(const Json& value) {
    // Written as a negation so that a NaN, which fails every comparison, is refused too.
    if (!value.is_number() || !(std::abs(value.get<double>()) <= largestField))
        throw RecordFault("a coordinate is no number, or too large");
    return value;
}

}  // namespace

RecordFields::RecordFields(const Json& object) : object_(object) {
    if (!object.is_object()) throw RecordFault("an object is expected");
}

const Json* RecordFields::find(const char* key) const {
    const auto found = object_.find(key);
    return found == object_.end() || found->is_null() ? nullptr : &*found;
}

// Null means absent here, not wrong: a value of another kind throws.
const Json* RecordFields::find(const char* key, bool (Json::*isOfKind)() const noexcept,
                               const char* kind) const {
    const Json* value = find(key);
    if (value && !(value->*isOfKind)()) throw RecordFault(std::string(key) + " is no " + kind);
    return value;
}

RecordFields RecordFields::object(const char* key) const {
    static const Json empty = Json::object();
    const Json* value = find(key, &Json::is_object, "object");
    return RecordFields(value ? *value : empty);
}

const Json& RecordFields::list(const char* key) const {
    // Static, because a reference to it is returned and has to outlive the call.
    static const Json empty = Json::array();
    const Json* value = find(key, &Json::is_array, "list");
    return value ? *value : empty;
}

std::string RecordFields::text(const char* key, const std::string& otherwise) const {
    const Json* value = find(key, &Json::is_string, "text");
    return value ? value->get<std::string>() : otherwise;
}

bool RecordFields::flag(const char* key, bool otherwise) const {
    const Json* value = find(key, &Json::is_boolean, "boolean");
    return value ? value->get<bool>() : otherwise;
}

double RecordFields::number(const char* key, double otherwise) const {
    const Json* value = find(key, &Json::is_number, "number");
    return value ? value->get<double>() : otherwise;
}

// The default is held to the same limit as a value from the file.
double RecordFields::length(const char* key, double otherwise) const {
    const double value = number(key, otherwise);
    if (!(std::abs(value) <= largestField)) throw RecordFault(std::string(key) + " is too large");
    return value;
}

int RecordFields::whole(const char* key, int otherwise) const {
    // Fractions are cut towards zero, 2.9 to 2 and -2.9 to -2. The limit in length keeps the value
    // within an int.
    return static_cast<int>(length(key, otherwise));
}

Vec2 RecordFields::pair(const char* key) const {
    // An absent pair gives a default Vec2, but a list that is there needs exactly two numbers, so
    // front() has a point to return.
    if (!has(key)) return {};
    if (list(key).size() != 2) throw RecordFault(std::string(key) + " needs two numbers");
    return points(list(key)).front();
}

Colour RecordFields::colour(const char* key, const Colour& otherwise) const {
    return has(key) ? Colour::fromHex(text(key)) : otherwise;
}

// The list [1, 2, 3, 4] gives (1, 2) and (3, 4); an empty one gives no points.
std::vector<Vec2> RecordFields::points(const Json& flat) {
    if (!flat.is_array() || flat.size() % 2 != 0)
        throw RecordFault("a list of points needs pairs of numbers");
    std::vector<Vec2> all;
    for (std::size_t i = 0; i < flat.size(); i += 2)
        all.push_back({coordinate(flat[i]), coordinate(flat[i + 1])});
    return all;
}

std::vector<std::uint32_t> RecordFields::positions(const Json& list, std::size_t count, int first) {
    if (!list.is_array()) throw RecordFault("a list of indices is expected");
    std::vector<std::uint32_t> all;
    for (const Json& entry : list) {
        // `first` is the number that the file gives to the first entry. With first 1 and count 4,
        // an entry of 4 becomes 3 and 5 is refused. What is no number becomes -1, which the next
        // line refuses.
        const double index = entry.is_number() ? entry.get<double>() - first : -1;
        if (!(index >= 0 && index < count)) throw RecordFault("an index lies outside its list");
        all.push_back(static_cast<std::uint32_t>(index));
    }
    return all;
}

std::vector<std::uint32_t> RecordFields::triangles(const Json& list, std::size_t count, int first) {
    // Only the grouping is checked here; positions checks that it is a list and that the indices
    // are in range.
    if (list.size() % 3 != 0) throw RecordFault("triangles need three indices each");
    return positions(list, count, first);
}

}  // namespace ruxi::levels
