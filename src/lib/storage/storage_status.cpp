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
    // The first answer empties it; what comes later finds nothing to do.
    const auto waiting = std::make_shared<std::function<void()>>(then ? std::move(then) : [] {});
    const StorageAnswer hear = [waiting](std::optional<double> megabytes) {
        std::function<void()> next = std::exchange(*waiting, nullptr);
        if (!next) return;
        if (megabytes && *megabytes <= lowStorage)
            showHint(storageHint, std::move(next));
        else
            next();
    };
    timers().start(longestWait, [hear] { hear({}); });
    ask ? ask(hear) : askFreeStorage(hear);
}

}  // namespace ruxi
