#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/display/object.h"

namespace ruxi {

// A small value whose type comes from data: nothing, a flag, a number or a text. Code may also pass an
// object or a function.
class Value {
  public:
    using Function = std::function<void()>;

    Value() = default;
    Value(bool flag) : value_(flag) {}
    Value(int number) : value_(static_cast<double>(number)) {}
    Value(double number) : value_(number) {}
    Value(const char* text) : value_(std::string(text)) {}
    Value(std::string text) : value_(std::move(text)) {}
    template <class T>
    Value(const Ref<T>& object) : value_(Ref<DisplayObject>(object)) {}
    Value(Function function) : value_(std::move(function)) {}
    Value(const void*) = delete;  // a pointer would pass as a flag

    bool isNone() const { return value_.index() == 0; }
    // Each is null, or empty, for a value of another type.
    const bool* flag() const { return std::get_if<bool>(&value_); }
    const double* number() const { return std::get_if<double>(&value_); }
    const std::string* text() const { return std::get_if<std::string>(&value_); }
    const Function* function() const { return std::get_if<Function>(&value_); }
    Ref<DisplayObject> object() const;

    std::optional<double> toNumber() const;  // also of a text that is a finite number
    std::optional<bool> toFlag() const;      // also of the texts "true" and "false"
    std::string toText() const;              // of a text, number or flag; empty for the others

  private:
    std::variant<std::monostate, bool, double, std::string, Ref<DisplayObject>, Function> value_;
};

// Values by name, in the order in which the names were first set.
class Values {
  public:
    using Entry = std::pair<std::string, Value>;

    Values() = default;
    Values(std::initializer_list<Entry> entries) : entries_(entries) {}

    const Value& operator[](std::string_view name) const;  // none for an unknown name
    void set(std::string_view name, Value value);
    void merge(const Values& others);  // theirs win

    bool isEmpty() const { return entries_.empty(); }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }

  private:
    std::vector<Entry> entries_;
};

}  // namespace ruxi
