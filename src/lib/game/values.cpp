#include "lib/game/values.h"

#include <charconv>

namespace ruxi {

namespace {

std::optional<double> readNumber(std::string_view text) {
    const std::size_t first = text.find_first_not_of(" \t+");
    if (first == std::string_view::npos) return {};
    const char* end = text.data() + text.find_last_not_of(" \t") + 1;
    double number = 0;
    const auto [stop, error] = std::from_chars(text.data() + first, end, number);
    return stop == end && error == std::errc() ? std::optional(number) : std::nullopt;
}

}  // namespace

Ref<DisplayObject> Value::object() const {
    const auto* object = std::get_if<Ref<DisplayObject>>(&value_);
    return object ? *object : nullptr;
}

std::optional<double> Value::toNumber() const {
    const std::optional<double> found = number() ? *number() : text() ? readNumber(*text()) : std::nullopt;
    return found && std::isfinite(*found) ? found : std::nullopt;
}

std::optional<bool> Value::toFlag() const {
    if (flag()) return *flag();
    if (text() && (*text() == "true" || *text() == "false")) return *text() == "true";
    return {};
}

std::string Value::toText() const {
    if (text()) return *text();
    if (flag()) return *flag() ? "true" : "false";
    if (!number()) return {};
    char digits[32];
    return {digits, std::to_chars(digits, std::end(digits), *number(), std::chars_format::general, 14).ptr};
}

const Value& Values::operator[](std::string_view name) const {
    static const Value none;
    for (const Entry& entry : entries_)
        if (entry.first == name) return entry.second;
    return none;
}

void Values::set(std::string_view name, Value value) {
    for (Entry& entry : entries_) {
        if (entry.first != name) continue;
        entry.second = std::move(value);
        return;
    }
    entries_.emplace_back(name, std::move(value));
}

void Values::merge(const Values& others) {
    for (const auto& [name, value] : others) set(name, value);
}

}  // namespace ruxi
