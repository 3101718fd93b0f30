#pragma once

#include <filesystem>
#include <memory>
#include <vector>

#include "../job.h"
#include "role.h"

namespace content {

// Pictures that show a role with its finished characters: its card in the catalogue, where
// content/cards/<role>.svg draws one, and a label for each of its parts. They are late jobs.
std::vector<Job> showcaseJobs(const Role& role, const std::filesystem::path& contentDir,
                              const std::filesystem::path& resourceDir,
                              const std::shared_ptr<const HouseStyle>& style);

}  // namespace content
