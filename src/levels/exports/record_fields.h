#pragma once

#include <stdexcept>

#include "engine/files/json.h"
#include "levels/exports/records.h"

namespace ruxi::levels {

// What is wrong with a record. The reader adds where.
struct RecordFault : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Reads the fields of one JSON object. A missing field has its default; one of the
// wrong kind, or out of bounds, is a RecordFault.
class RecordFields {
  public:
    explicit RecordFields(const Json& object);

    bool has(const char* key) const { return find(key) != nullptr; }
    const Json* find(const char* key) const;
    RecordFields object(const char* key) const;
    const Json& list(const char* key) const;
    std::string text(const char* key, const std::string& otherwise = "") const;
    bool flag(const char* key, bool otherwise = false) const;
    double number(const char* key, double otherwise = 0) const;
    double length(const char* key, double otherwise = 0) const;  // a number that can be a coordinate
    int whole(const char* key, int otherwise = 0) const;
    Vec2 pair(const char* key) const;  // [x, y]
    Colour colour(const char* key, const Colour& otherwise = {}) const;

    // From [x, y, x, y …].
    static std::vector<Vec2> points(const Json& flat);
    // Positions in a list of `count`, which the file counts from `first`.
    static std::vector<std::uint32_t> positions(const Json& list, std::size_t count, int first);
    static std::vector<std::uint32_t> triangles(const Json& list, std::size_t count, int first);

  private:
    const Json* find(const char* key, bool (Json::*isOfKind)() const noexcept, const char* kind) const;

    const Json& object_;
};

}  // namespace ruxi::levels
