#pragma once

#include <functional>
#include <optional>

#include "lib/config/hints.h"

namespace ruxi {

// Shows a hint in the user's language with one button, and calls `then`
// when it is gone.
void showHint(const Translations& hint, std::function<void()> then = {});

using StorageAnswer = std::function<void(std::optional<double> megabytes)>;

// Shows the storage hint when the disk is nearly full, and calls `then`: at
// once with enough space, else when the hint is gone. It never waits for long: an
// answer that does not come counts as enough. `ask` is for tests.
void checkStorage(std::function<void()> then = {}, std::function<void(StorageAnswer)> ask = {});
// The same check with a continuation for each outcome.
void checkStorageThen(std::function<void()> afterHint, std::function<void()> whenEnough,
                      std::function<void(StorageAnswer)> ask = {});
// Says that something could not be saved: for want of space if the disk is nearly full, else without a
// reason.
void showSaveFailure(std::function<void()> then = {}, std::function<void(StorageAnswer)> ask = {});

}  // namespace ruxi
