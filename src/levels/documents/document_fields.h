#pragma once

#include "engine/base/colour.h"
#include "engine/display/object.h"
#include "engine/draw/sheet.h"
#include "engine/files/json.h"

namespace ruxi::levels {

// Reads the values of one dictionary of a document. A missing key is a console line and gives the neutral
// value: 0, false, the empty text. So does a number that is none, and with a line one beyond a million.
class DocumentFields {
  public:
    // Anything but a dictionary counts as an empty one.
    explicit DocumentFields(const Json& dictionary);

    bool has(std::string_view key) const { return find(key) != nullptr; }
    bool isEmpty() const { return entries_.empty(); }
    const Json::object_t& entries() const { return entries_; }
    // The first of two keys if it is there, else the second.
    std::string_view either(std::string_view first, std::string_view second) const {
        return has(first) ? first : second;
    }

    const Json* find(std::string_view key) const;
    std::optional<DocumentFields> dictForKey(std::string_view key) const;  // without a line
    DocumentFields dictOrEmpty(std::string_view key) const;
    const Json::array_t& arrayForKey(std::string_view key) const;
    // The dictionaries in an array; other elements are skipped.
    std::vector<DocumentFields> dictsForKey(std::string_view key) const;

    std::string stringForKey(std::string_view key) const;
    double floatForKey(std::string_view key) const;
    int intForKey(std::string_view key) const;
    bool boolForKey(std::string_view key) const;
    Vec2 pointForKey(std::string_view key) const;     // "{x, y}"
    Vec2 sizeForKey(std::string_view key) const;      // "{width, height}"
    Frame rectForKey(std::string_view key) const;     // "{{x, y}, {width, height}}"
    Colour colourForKey(std::string_view key) const;  // the first three numbers of a rectangle

    // From an array of point texts.
    static std::vector<Vec2> points(const Json& list);

  private:
    const Json& require(std::string_view key, const char* type) const;

    const Json::object_t& entries_;
};

// The texts that a document holds for a point, and for an object's scale: "{x, y}".
std::string pointToString(Vec2 point);
std::string scaleToString(const DisplayObject& object);

}  // namespace ruxi::levels
