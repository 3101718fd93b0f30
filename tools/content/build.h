#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "job.h"

namespace content {

// Endings of the files that remember what each stage made.
constexpr const char* kPictureStamps = ".stamps";
constexpr const char* kRoleStamps = ".roles.stamps";

struct BuildResult {
    bool changed = false;             // anything written or removed
    std::vector<std::string> faults;  // reasons, each naming its file
};

// Brings the outputs of the jobs up to date, on all cores. What each job read is remembered in the file
// `stamps`; a job with faults is not, so that it reports them again next time. `whole`: these are all jobs
// there are, so outputs of earlier runs that nobody makes any more are removed.
BuildResult build(const std::vector<Job>& jobs, const std::filesystem::path& stamps, bool whole);

// The files that the runs with these stamps left and that are still there.
std::vector<std::filesystem::path> madeFiles(const std::filesystem::path& stamps);

// Holds the lock file while it lives: a second build waits for the first.
class Lock {
  public:
    explicit Lock(const std::filesystem::path& file);
    ~Lock();
    Lock(const Lock&) = delete;
    Lock& operator=(const Lock&) = delete;

  private:
    int handle;
};

}  // namespace content
