/*
 * Runs the jobs whose inputs changed and remembers the results in a stamp file. Each job gets a
 * key from its settings and sources; if the old stamp has the same key and outputs, and the files
 * exist, the job is skipped. The others run on several threads in two passes, first the normal
 * jobs and then the late ones. Afterwards, outputs that no job makes any more are removed or kept
 * on record, and the stamps are written. A lock on a file keeps two builds apart.
 */
#include "build.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstdint>
#include <iostream>
#include <map>
#include <mutex>
#include <set>
#include <sstream>
#include <thread>

#include "picture.h"

namespace fs = std::filesystem;

namespace content {

namespace {

struct Stamp {
    // Empty after a failed run. keyOf never returns an empty text, so such a job runs again.
    std::string key;                // everything that decided the result, as a number
    std::vector<fs::path> outputs;  // files it left
};
using Stamps = std::map<std::string, Stamp>;

// The length goes in after the bytes, so that "ab" and "c" give another hash than "a" and "bc".
uint64_t mix(uint64_t hash, std::string_view bytes) {
    for (const unsigned char c : bytes) hash = (hash ^ c) * 0x100000001B3ull;
    return (hash ^ bytes.size()) * 0x100000001B3ull;
}

// Contents count, not times: a fresh checkout does not redo everything. Each file is read once for all jobs.
class Sources {
  public:
    uint64_t hash(const fs::path& file) {
        const auto [entry, isNew] = known.try_emplace(file.string(), 0);
        // A missing file counts as 0, so its appearance changes the key.
        if (isNew) entry->second = fs::exists(file) ? mix(0xCBF29CE484222325ull, readFile(file)) : 0;
        return entry->second;
    }

  private:
    std::map<std::string, uint64_t> known;
};

// Only the file name goes in, not the folder, so the same project in another place has the same
// keys.
std::string keyOf(const Job& job, Sources& sources) {
    uint64_t hash = mix(0xCBF29CE484222325ull, job.settings);
    for (const fs::path& source : job.sources)
        hash = mix(hash, source.filename().string()) ^ sources.hash(source);
    return std::to_string(hash);
}

// One line for each job: name, key and outputs, separated by tabs. Outputs are named from the folder of the
// stamps, so that a copied project never touches the files of the first one.
Stamps readStamps(const fs::path& file) {
    Stamps stamps;
    if (!fs::exists(file)) return stamps;
    std::istringstream in(readFile(file));
    for (std::string line; std::getline(in, line);) {
        std::istringstream items(line);
        std::string name, output;
        std::getline(items, name, '\t');
        Stamp& stamp = stamps[name];
        std::getline(items, stamp.key, '\t');
        while (std::getline(items, output, '\t'))
            stamp.outputs.push_back((file.parent_path() / output).lexically_normal());
    }
    return stamps;
}

void writeStamps(const fs::path& file, const Stamps& stamps) {
    std::string text;
    for (const auto& [name, stamp] : stamps) {
        text += name + '\t' + stamp.key;
        for (const fs::path& output : stamp.outputs)
            text += '\t' + output.lexically_relative(file.parent_path()).string();
        text += '\n';
    }
    writeFile(file, text);
}

bool allExist(const std::vector<fs::path>& files) {
    for (const fs::path& file : files)
        if (!fs::exists(file)) return false;
    return true;
}

// Climbs from the file until a folder still holds something or an error occurs. A file that is
// already gone is no error.
void removeWithEmptyFolders(fs::path file) {
    std::error_code error;
    fs::remove(file, error);
    while (!error && fs::is_empty(file = file.parent_path(), error)) fs::remove(file, error);
}

}  // namespace

BuildResult build(const std::vector<Job>& jobs, const fs::path& stampFile, bool whole) {
    const Stamps before = readStamps(stampFile);
    Stamps after;
    std::set<fs::path> made;
    std::vector<const Job*> todo;
    std::vector<std::string> keys;
    Sources sources;
    for (const Job& job : jobs) {
        const std::string key = keyOf(job, sources);
        // Creates the entry for every job before any thread starts. The key is filled in only when
        // the outputs are known to be good.
        Stamp& stamp = after[job.name];
        for (const fs::path& output : job.outputs) {
            stamp.outputs.push_back(output);
            if (!made.insert(output).second)
                throw std::runtime_error(job.name + ": " + output.string() + " is made twice");
        }
        const auto old = before.find(job.name);
        if (old != before.end() && old->second.key == key && old->second.outputs == job.outputs &&
            allExist(job.outputs)) {
            stamp.key = key;
        } else {
            todo.push_back(&job);
            keys.push_back(key);
        }
    }

    BuildResult result{.changed = !todo.empty()};
    std::mutex mutex;
    std::atomic<size_t> next = 0;
    const auto work = [&](bool late) {
        // Both passes go through the whole list and skip the jobs of the other pass, so `next`
        // starts again at 0 each time.
        for (size_t i; (i = next++) < todo.size();) {
            if (todo[i]->isLate != late) continue;
            std::vector<std::string> faults;
            try {
                todo[i]->run();
                for (const fs::path& output : todo[i]->outputs)
                    if (!fs::exists(output))
                        faults.push_back(todo[i]->name + ": did not write " + output.string());
            } catch (const Faults& error) {
                faults = error.list;
            } catch (const std::exception& error) {
                faults = {error.what()};
            }
            // Guards `after` and the faults; the job itself runs without the lock.
            const std::lock_guard lock(mutex);
            if (faults.empty()) after[todo[i]->name].key = keys[i];
            result.faults.insert(result.faults.end(), faults.begin(), faults.end());
        }
    };
    for (const bool late : {false, true}) {
        next = 0;
        // The threads join at the end of each pass, so no late job starts before all the others
        // are done.
        std::vector<std::jthread> threads;
        // hardware_concurrency may return 0, hence at least 1. With nothing to do no thread
        // starts.
        const size_t count = std::min<size_t>(std::max(1u, std::thread::hardware_concurrency()), todo.size());
        for (size_t i = 0; i < count; ++i) threads.emplace_back(work, late);
    }

    // Threads finish in any order: sorting makes the report the same each time, and a fault that
    // several jobs found appears once.
    std::ranges::sort(result.faults);
    result.faults.erase(std::ranges::unique(result.faults).begin(), result.faults.end());

    // A job without outputs does not tell which old files belong to it, so nothing is removed in
    // such a run.
    const bool keepAll = std::ranges::any_of(jobs, [](const Job& job) { return job.outputs.empty(); });
    for (const auto& [name, stamp] : before) {
        const bool gone = !after.contains(name);
        if (gone && (!whole || keepAll)) {
            // The old stamp stays, so a later whole run can still find these files and remove
            // them.
            after[name] = stamp;
            continue;
        }
        for (const fs::path& output : stamp.outputs) {
            // The file has moved to another job, which has it in its own stamp.
            if (made.contains(output)) continue;
            if (keepAll) {
                after[name].outputs.push_back(output);
                continue;
            }
            removeWithEmptyFolders(output);
            result.changed = true;
        }
    }
    if (result.changed) writeStamps(stampFile, after);
    return result;
}

std::vector<fs::path> madeFiles(const fs::path& stamps) {
    std::vector<fs::path> files;
    for (const auto& [name, stamp] : readStamps(stamps))
        for (const fs::path& output : stamp.outputs)
            if (fs::exists(output)) files.push_back(output);
    return files;
}

Lock::Lock(const fs::path& file) {
    fs::create_directories(file.parent_path());
    handle = open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0666);
    if (handle < 0) throw std::runtime_error(file.string() + ": cannot be opened");
    // The first try does not wait, just so that the message appears before the second one blocks.
    // O_CLOEXEC above keeps started programs from inheriting the handle and with it the lock.
    if (flock(handle, LOCK_EX | LOCK_NB) == 0) return;
    std::cerr << "content: waiting for another build\n";
    flock(handle, LOCK_EX);
}

Lock::~Lock() {
    // Closing the handle gives up the lock; the file stays.
    close(handle);
}

}  // namespace content
