#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace ruxi {

// A wrong call: the program's own fault, with a message that names the thing.
// Expected failures (a missing file, a full disk) are return values instead.
class ProgramError : public std::runtime_error {
  public:
    using std::runtime_error::runtime_error;
};

struct ErrorEvent {
    std::string message;
    std::string stack;  // where it was thrown, see errorPlace()
};

// Runs a callback on behalf of someone else. What escapes it is reported as an
// unhandled error, and the caller goes on with the next callback.
// Returns whether the callback came to its end.
template <class F>
bool guarded(F&& callback);

// Hands an error to the program's error listeners, the same text from the same place once per run.
void reportError(const std::string& message);

// How many errors were reported since the program began, repeated ones too. Tests and
// played files fail when it grows.
long unhandledErrorCount();

// The listener for unhandled errors. It lives here so that reporting one needs no window.
// An error inside a listener is only logged.
using ErrorListener = std::function<void(const ErrorEvent&)>;
void setErrorListener(ErrorListener listener);

// Writes a line to the error stream, for developers. It may hold text from other devices, servers and
// files: what would break the line or reach into the terminal is written as "\n" or "\x1b", and what is
// very long is cut.
void logLine(std::string_view text);

namespace detail {
// How many callbacks were run. While it stays as it is nothing on the screen can
// have changed.
inline long callbackCount = 0;
}  // namespace detail

template <class F>
bool guarded(F&& callback) {
    ++detail::callbackCount;
    try {
        callback();
        return true;
    } catch (const std::exception& error) {
        reportError(error.what());
    } catch (...) {
        reportError("unknown error");
    }
    return false;
}

}  // namespace ruxi
