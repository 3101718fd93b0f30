#pragma once

#include "../compile.h"

namespace content {

// The second stage: characters of content/roles/.
extern const Stage roleStage;

}  // namespace content
