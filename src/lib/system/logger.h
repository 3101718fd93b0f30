#pragma once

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

  private:
    void write(const char* level, const std::string& message) const;

    std::string name_;
};

// The program's own. Start-up turns its debug lines off unless the configuration
// says `debug`.
inline Logger Log;

}  // namespace ruxi
