#pragma once

#include <memory>
#include <string>

namespace ruxi::services {

// What a crash-reporting service would do. There is none: this stub can always be called,
// and does nothing.
class CrashReporter {
  public:
    virtual ~CrashReporter() = default;

    virtual void init() {}
    virtual void addLog(const std::string& /*text*/) {}
    virtual void setUserIdentifier(const std::string& /*id*/) {}
    virtual void setUserName(const std::string& /*name*/) {}
    virtual void setUserEmail(const std::string& /*address*/) {}
    virtual void sendCrash() {}
    virtual void setStringValue(const std::string& /*key*/, const std::string& /*value*/) {}
    virtual void setIntValue(const std::string& /*key*/, int /*value*/) {}
    virtual void setBoolValue(const std::string& /*key*/, bool /*value*/) {}
    virtual void recordError(const std::string& /*text*/) {}
    virtual void reportError(const std::string& /*text*/) {}
};

// A platform that has a service puts its own here before the start.
inline std::unique_ptr<CrashReporter> crashReporter = std::make_unique<CrashReporter>();

}  // namespace ruxi::services
