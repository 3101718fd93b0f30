/*
 * Lets the cargo be dragged at once and waits for a single signal, which sends the lorry off.
 */
#include "levels/games/transport_objects.h"

#include "levels/games/departure.h"
#include "levels/runtime/helper.h"

namespace ruxi::levels {

void TransportObjects::init(const GameObjects& objects, const Values&) {
    const DepartureOptions lorry{
        .tail = objects.find("truck_tail"), .endObject = objects.endObject, .cargo = objects.all("object")};
    for (const Ref<DisplayObject>& object : lorry.cargo) runAction(*ctx, "draggable", object);
    SIG_DEFAULT = "start_transport_objects";
    // The handler copies the options, as the local ones are gone once init() returns.
    signals()[SIG_DEFAULT].registerOnce([this, lorry](const Values&) { Departure(*this, lorry).start(); });
}

}  // namespace ruxi::levels
