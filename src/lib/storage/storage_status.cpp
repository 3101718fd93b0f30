/*
 * Asks for the free storage and goes one of two ways on the answer: through the storage hint, or
 * straight on. The answer and a timer race for one shared continuation, and the first to come
 * takes it. A failed save runs the same check, with the save hint in place of going straight on.
 */
#include "lib/storage/storage_status.h"

#include <memory>
#include <utility>

#include "engine/app/facts.h"
#include "engine/dialogs/alert.h"
#include "engine/time/timers.h"

namespace ruxi {

namespace {
constexpr double lowStorage = 200;  // MB
constexpr double longestWait = 3000;
}  // namespace

void showHint(const Translations& hint, std::function<void()> then) {
    showAlert({.message = translated(hint), .onAnswer = [then = std::move(then)](std::optional<int>) {
                   if (then) then();
               }});
}

void checkStorage(std::function<void()> then, std::function<void(StorageAnswer)> ask) {
    // Both ways can be given `then`, since no more than one of them is taken.
    checkStorageThen(then, then, std::move(ask));
}

void checkStorageThen(std::function<void()> afterHint, std::function<void()> whenEnough,
                      std::function<void(StorageAnswer)> ask) {
    // The first answer empties it; what comes later finds nothing to do.
    const auto waiting = std::make_shared<std::function<void(bool)>>(
        [afterHint = std::move(afterHint), whenEnough = std::move(whenEnough)](bool isLow) {
            if (isLow)
                showHint(storageHint, afterHint);
            else if (whenEnough)
                whenEnough();
        });
    const StorageAnswer hear = [waiting](std::optional<double> megabytes) {
        // The exchange empties the shared function before the call, not after it, so even an
        // answer that arrives during the call does nothing. An answer of 200 counts as low; 201,
        // or none, does not.
        if (const auto next = std::exchange(*waiting, nullptr)) next(megabytes && *megabytes <= lowStorage);
    };
    timers().start(longestWait, [hear] { hear({}); });
    ask ? ask(hear) : askFreeStorage(hear);
}

void showSaveFailure(std::function<void()> then, std::function<void(StorageAnswer)> ask) {
    checkStorageThen(
        then, [then] { showHint(saveHint, then); }, std::move(ask));
}

}  // namespace ruxi
