#pragma once

#include <map>

#include "level_checks.h"
#include "level_kit.h"

namespace content {

using Kits = std::map<std::string, Kit>;

struct CompiledLevel {
    Json document;
    std::vector<PlacedSprite> sprites;
};

// From the short form that content/levels/README.md tells. A fault names the record.
CompiledLevel compileLevel(Json source, const Kits& kits);

}  // namespace content
