#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>

namespace ruxi {

// The name of a source file, without folders. As a default argument: that of the caller.
struct SourceName {
    consteval SourceName(const char* path = __builtin_FILE()) {
        const char* start = path;
        for (const char* letter = path; *letter; ++letter)
            if (*letter == '/') start = letter + 1;
        for (std::size_t i = 0; i + 1 < sizeof text && start[i] && start[i] != '.'; ++i) text[i] = start[i];
    }
    char text[32]{};
};

// Writes lines such as "[DEBUG][name]message" for developers, on demand with the source file that asks for
// them: "[DEBUG][name][my_scene]message".
class Logger {
  public:
    explicit Logger(std::string name = "", bool debugMode = true)
        : debugMode(debugMode), name_(std::move(name)) {}

    bool debugMode;  // whether debug() writes anything
    void setShowPath(bool isShown) { showPath_ = isShown; }

    void info(const std::string& message, const SourceName& source = {}) const;
    void error(const std::string& message, const SourceName& source = {}) const;
    void debug(const std::string& message, const SourceName& source = {}) const;
    // In debug mode: the message, and directly behind it the value with line breaks and
    // indentation.
    void dump(const std::string& message, const nlohmann::ordered_json& value,
              const SourceName& source = {}) const;

  private:
    void write(const char* level, const std::string& message, const SourceName& source) const;

    std::string name_;
    bool showPath_ = false;
};

// The program's own. Start-up turns its debug lines off unless the configuration
// says `debug`.
inline Logger Log;

}  // namespace ruxi
