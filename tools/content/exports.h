#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "job.h"

namespace content {

// Scene exports: content/exports/<name>.json, in the short form that the README there tells, becomes
// assets/levels/export/<name>.json. Files whose names begin with "_" are only used by others.
std::vector<Job> exportJobs(const std::filesystem::path& contentDir,
                            const std::filesystem::path& resourceDir);

// The text of one export. A fault names the file and the record.
std::string compileExport(const std::filesystem::path& source, const std::filesystem::path& contentDir);

}  // namespace content
