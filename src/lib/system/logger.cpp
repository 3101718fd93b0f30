#include "lib/system/logger.h"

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
    if (debugMode) write("DUMP", message + value.dump(2, ' ', false, Json::error_handler_t::replace));
}

}  // namespace ruxi
