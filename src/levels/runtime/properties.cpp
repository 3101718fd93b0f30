/*
 * Turns the loosely typed values given to actions into what their keys expect. parseProperty()
 * goes by the declared type and limits, and an empty result tells the caller to use the default.
 * extensionValue() has no declaration to go by and reads the type from the text itself.
 */
#include "levels/runtime/properties.h"

namespace ruxi::levels {

namespace {

// `measure` is "value" or "len".
void checkLimits(const Property& property, const char* measure, std::optional<double> found,
                 const DisplayObject& target) {
    // A missing number counts as above the maximum and is reported as "nil". Both limits are
    // themselves allowed.
    const bool isAbove = !found || *found > property.max;
    if (!isAbove && *found >= property.min) return;
    throw ProgramError("property " + std::string(property.name) + (isAbove ? " max " : " min ") + measure +
                       " is " + Value(isAbove ? property.max : property.min).toText() + ", and now is" +
                       (found ? Value(*found).toText() : "nil") + ", target=" + target.name);
}

}  // namespace

Value parseProperty(const Property& property, const Value& given, const DisplayObject& target) {
    switch (property.type) {
        case PropertyType::number:
            checkLimits(property, "value", given.toNumber(), target);
            // checkLimits() has thrown if there was no number.
            return *given.toNumber();
        case PropertyType::text:
            if (given.function()) return given;
            if (!given.text() && !given.number()) return {};
            // A number is measured by the length of its text, but returned as given.
            checkLimits(property, "len", given.toText().size(), target);
            return given;
        case PropertyType::flag:
            return given.toFlag() ? Value(*given.toFlag()) : Value();
    }
    return {};
}

Value extensionValue(const std::string& text, const Values& variables) {
    if (text.starts_with('{') && text.ends_with('}'))
        return text;  // orders for later, with types of their own
    // The search starts at 1, so a type has at least one character. For an empty text, size() - 1
    // wraps to the value of npos, and the loop does not run.
    for (std::size_t mark = text.find('#', 1); mark < text.size() - 1; mark = text.find('#', mark + 1)) {
        // A doubled "#" is no mark: "a##b" comes back whole.
        if (text[mark - 1] == '#' || text[mark + 1] == '#') continue;
        const std::size_t start = text.rfind('#', mark - 1) + 1;  // 0 when there is none
        const std::string type = text.substr(start, mark - start);
        // The value ends at the next "#" or at the end. A type not known below is dropped, so
        // "foo#bar" gives the text "bar".
        const Value value = text.substr(mark + 1, text.find('#', mark + 1) - mark - 1);
        if (type == "bool") return *value.text() != "false";
        if (type != "int" && type != "float") return value;
        return value.toNumber() ? Value(*value.toNumber()) : Value();
    }
    return text.starts_with('$') ? variables[text.substr(1)] : Value(text);
}

}  // namespace ruxi::levels
