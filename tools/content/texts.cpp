/*
 * Makes one copy job for each regular file at any depth below the texts folder; without that
 * folder the list is empty.
 */
#include "texts.h"

#include "picture.h"

namespace fs = std::filesystem;

namespace content {

std::vector<Job> textJobs(const fs::path& contentDir, const fs::path& resourceDir) {
    std::vector<Job> jobs;
    const fs::path folder = contentDir / "texts";
    if (!fs::exists(folder)) return jobs;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        // texts/a/b.txt is written to a/b.txt in the resource folder, while the job's name keeps
        // "texts/".
        const fs::path from = entry.path(), to = resourceDir / from.lexically_relative(folder);
        jobs.push_back({.name = from.lexically_relative(contentDir),
                        .sources = {from},
                        .outputs = {to},
                        .run = [from, to] { writeFile(to, readFile(from)); }});
    }
    return jobs;
}

}  // namespace content
