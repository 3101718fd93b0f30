#include "lib/system/logger.h"

#include "engine/base/error.h"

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

}  // namespace ruxi
