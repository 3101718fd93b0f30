#include "engine/base/error.h"

#include <algorithm>
#include <cstdio>
#include <set>
#include <utility>

#include "engine/base/error_place.h"

namespace ruxi {

namespace {
ErrorListener errorListener;
std::set<std::string> reportedErrors;
bool isReporting = false;
long errorCount = 0;

// The length of the character at the front, in UTF-8; 0 when a terminal would not merely show it.
std::size_t shownBytes(std::string_view text) {
    const auto first = static_cast<unsigned char>(text[0]);
    if (first < 0x80) return first >= ' ' && first != 0x7f;
    const std::size_t length = first >= 0xf0 ? 4 : first >= 0xe0 ? 3 : 2;
    if (first < 0xc2 || first > 0xf4 || text.size() < length) return 0;
    const auto isNext = [](char byte) { return (byte & 0xc0) == 0x80; };
    if (!std::ranges::all_of(text.substr(1, length - 1), isNext)) return 0;
    const bool isControl = first == 0xc2 && static_cast<unsigned char>(text[1]) < 0xa0;
    return isControl ? 0 : length;
}

std::string escaped(char byte) {
    if (byte == '\n') return "\\n";
    char text[5];
    std::snprintf(text, sizeof text, "\\x%02x", static_cast<unsigned char>(byte));
    return text;
}

}  // namespace

void setErrorListener(ErrorListener listener) {
    errorListener = std::move(listener);
    reportedErrors.clear();
}

long unhandledErrorCount() {
    return errorCount;
}

void reportError(const std::string& message) {
    ++errorCount;
    if (isReporting) {
        logLine("error while reporting an error: " + message);
        return;
    }
    const std::string stack = errorPlace();
    if (!reportedErrors.insert(message + stack).second) return;
    logLine("unhandled error: " + message);
    if (!stack.empty()) logLine(stack.substr(1));  // a line of its own
    if (!errorListener) return;
    isReporting = true;
    try {
        errorListener({message, stack});
    } catch (const std::exception& error) {
        logLine(std::string("error while reporting an error: ") + error.what());
    } catch (...) {
        logLine("error while reporting an error");
    }
    isReporting = false;
}

void logLine(std::string_view text) {
    constexpr std::size_t longest = 4000;
    std::string line;
    while (!text.empty() && line.size() < longest) {
        const std::size_t length = shownBytes(text);
        line += length > 0 ? std::string(text.substr(0, length)) : escaped(text[0]);
        text.remove_prefix(std::max<std::size_t>(length, 1));
    }
    if (!text.empty()) line += " ...";
    std::fprintf(stderr, "%s\n", line.c_str());
}

}  // namespace ruxi
