#pragma once

#include "engine/display/group.h"
#include "services/server/listing.h"

namespace ruxi::services {

// In test mode: three buttons below a cell of the online gallery, with which a reviewer
// recommends, rejects or passes its drawing. The cell's origin is its centre.
void createAuditButtons(Group& cell, double frameHeight, const OnlineItem& item);

}  // namespace ruxi::services
