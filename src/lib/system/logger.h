#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>

namespace ruxi {

// Writes lines such as "[DEBUG][name]message" for developers.
class Logger {
  public:
    explicit Logger(std::string name = "", bool debugMode = true)
        : debugMode(debugMode), name_(std::move(name)) {}

    bool debugMode;  // whether debug() writes anything

    void info(const std::string& message) const;
    void error(const std::string& message) const;
    void debug(const std::string& message) const;
    // In debug mode: the message, and directly behind it the value with line breaks and
    // indentation.
    void dump(const std::string& message, const nlohmann::ordered_json& value) const;

  private:
    void write(const char* level, const std::string& message) const;

    std::string name_;
};

// The program's own. Start-up turns its debug lines off unless the configuration
// says `debug`.
inline Logger Log;

}  // namespace ruxi
