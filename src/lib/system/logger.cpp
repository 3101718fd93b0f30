#include "lib/system/logger.h"

#include <sstream>

#include "engine/base/error.h"
#include "engine/files/json.h"

namespace ruxi {

void Logger::write(const char* level, const std::string& message) const {
    logLine(std::string("[") + level + "]" + (name_.empty() ? "" : "[" + name_ + "]") + message);
}

void Logger::info(const std::string& message) const {
    write("INFO", message);
}
void Logger::error(const std::string& message) const {
    write("ERROR", message);
}
void Logger::debug(const std::string& message) const {
    if (debugMode) write("DEBUG", message);
}
void Logger::dump(const std::string& message, const Json& value) const {
    if (!debugMode) return;
    std::istringstream lines(message + value.dump(2, ' ', false, Json::error_handler_t::replace));
    std::string line;
    std::getline(lines, line);
    write("DUMP", line);
    while (std::getline(lines, line)) logLine(line);
}

}  // namespace ruxi
