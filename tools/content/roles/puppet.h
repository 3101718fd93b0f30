#pragma once

#include <filesystem>
#include <memory>

#include "../drawing.h"
#include "../job.h"

namespace content {

// Figures cut out of paper that move: puppet.svg holds their parts, puppet.json their joints and animations.
bool isPuppet(const std::filesystem::path& folder);

// Makes pictures and skeleton of the puppet in roles/<name>, which may be a path. `target` is its folder in
// the resources. Throws where its drawing cannot be read.
Job puppetJob(const std::filesystem::path& contentDir, const std::string& name,
              const std::filesystem::path& target, const std::shared_ptr<const HouseStyle>& style);

}  // namespace content
