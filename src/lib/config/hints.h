#pragma once

#include "lib/config/texts.h"

namespace ruxi {

// What a grown-up is told when the disk is nearly full, and when a save failed.
extern const Translations storageHint;
extern const Translations saveHint;

}  // namespace ruxi
