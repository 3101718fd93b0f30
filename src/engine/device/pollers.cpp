/*
 * Calls the pollers in order; one that throws a std::exception is reported and the next still
 * runs.
 */
#include "engine/device/pollers.h"

namespace ruxi {

ListenerList<Poller>& pollers() {
    static ListenerList<Poller> list;
    return list;
}

void runPollers(Poll when) {
    pollers().any([when](const Poller& poller) {
        try {
            poller(when);
        } catch (const std::exception& error) {
            reportError(error.what());
        }
        // True would end the round early.
        return false;
    });
}

}  // namespace ruxi
