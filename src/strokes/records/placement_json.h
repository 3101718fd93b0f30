#pragma once

#include "strokes/records/drawing_info.h"

// Placements and stickers as every kind of document holds them. Reading never fails: what is missing
// takes its usual value, and numbers are held within bounds.

namespace ruxi {

Json toJson(const Bounds& bounds);
Json toJson(const Placement& placement);
Placement readPlacement(const Json& value);
Json toJson(const AttachmentRecord& sticker);
AttachmentRecord readAttachment(const Json& value);

}  // namespace ruxi
