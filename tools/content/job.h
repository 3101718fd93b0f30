#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <set>
#include <stdexcept>
#include <string>
#include <vector>

namespace content {

// One piece of the content build: what it reads, what it writes, and how.
// A job runs again only when one of its sources, its settings or the tool
// itself changed, or when an output is missing. Jobs run in parallel and share
// nothing but files. A job that finds a fault throws std::runtime_error naming the file.
struct Job {
    std::string name;                            // shown when it runs or fails
    std::vector<std::filesystem::path> sources;  // files it reads
    std::string settings;                        // whatever else decides the result
    std::vector<std::filesystem::path> outputs;  // files it writes
    std::function<void()> run;
    std::map<std::filesystem::path, std::set<std::string>> marks;  // how to show outputs on a contact sheet
    bool isLate = false;  // reads what other jobs write, so it waits for all that are not late
};

// Stands for a source that cannot be read: says why in every run. It has no outputs, and while
// there is such a job the build removes nothing, so that a half-written source deletes no
// pictures.
inline Job unreadable(std::string name, std::string reason) {
    return {.name = std::move(name),
            .run = [reason = std::move(reason)] { throw std::runtime_error(reason); }};
}

// Several faults at once, thrown after the outputs were written: bad art can still be looked at.
struct Faults : std::runtime_error {
    explicit Faults(std::vector<std::string> list)
        : std::runtime_error(list.front()), list(std::move(list)) {}
    std::vector<std::string> list;
};

}  // namespace content
