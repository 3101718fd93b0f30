/*
 * Puts the bracketed prefixes together in write(), which the public methods share; debug() and
 * dump() heed debugMode, info() and error() do not.
 */
#include "lib/system/logger.h"

#include <sstream>

#include "engine/base/error.h"
#include "engine/files/json.h"

namespace ruxi {

void Logger::write(const char* level, const std::string& message, const SourceName& source) const {
    std::string line = std::string("[") + level + "]";
    if (!name_.empty()) line += "[" + name_ + "]";
    if (showPath_) line += std::string("[") + source.text + "]";
    logLine(line + message);
}

void Logger::info(const std::string& message, const SourceName& source) const {
    write("INFO", message, source);
}
void Logger::error(const std::string& message, const SourceName& source) const {
    write("ERROR", message, source);
}
void Logger::debug(const std::string& message, const SourceName& source) const {
    if (debugMode) write("DEBUG", message, source);
}
void Logger::dump(const std::string& message, const Json& value, const SourceName& source) const {
    if (!debugMode) return;
    // Bytes that are not valid UTF-8 are replaced, as the library would otherwise throw. The
    // message "state " with the value {"a":1} gives "[DUMP]state {" and then two lines without a
    // prefix.
    std::istringstream lines(message + value.dump(2, ' ', false, Json::error_handler_t::replace));
    std::string line;
    std::getline(lines, line);
    write("DUMP", line, source);
    while (std::getline(lines, line)) logLine(line);
}

}  // namespace ruxi
