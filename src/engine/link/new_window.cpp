#include "engine/link/new_window.h"

#include <signal.h>
#include <spawn.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "engine/link/device_link.h"

namespace ruxi {

namespace {

std::vector<int> copies;

bool spawn(std::vector<std::string> arguments, int input) {
    std::error_code error;
    const std::string program = std::filesystem::read_symlink("/proc/self/exe", error);
    arguments.insert(arguments.begin(), program);
    std::vector<char*> words;
    for (std::string& argument : arguments) words.push_back(argument.data());
    words.push_back(nullptr);

    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, input, STDIN_FILENO);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    pid_t child = 0;
    const bool isStarted =
        posix_spawn(&child, program.c_str(), &actions, nullptr, words.data(), environ) == 0;
    posix_spawn_file_actions_destroy(&actions);
    if (isStarted) copies.push_back(child);
    return isStarted;
}

}  // namespace

// A file in memory, since a pipe would block until the copy reads.
bool startCopy(const std::vector<std::string>& arguments, const std::string& bytes) {
    const int file = memfd_create("continuation", MFD_CLOEXEC);
    if (file < 0) return false;
    const bool isStarted =
        pwrite(file, bytes.data(), bytes.size(), 0) == std::ssize(bytes) && spawn(arguments, file);
    close(file);
    return isStarted;
}

std::vector<int> runningCopies() {
    std::erase_if(copies, [](int copy) {
        const pid_t ended = waitpid(copy, nullptr, WNOHANG);  // -1 for one that isn't this one's child
        return ended > 0 || (ended < 0 && kill(copy, 0) != 0);
    });
    return copies;
}

void adoptCopies(const std::vector<int>& processes) {
    copies.insert(copies.end(), processes.begin(), processes.end());
}

std::string readHandedBytes() {
    struct stat input {};
    if (fstat(STDIN_FILENO, &input) != 0 || !S_ISREG(input.st_mode)) return {};
    const auto size = static_cast<std::size_t>(input.st_size);
    if (size > LinkMessage::longestText + LinkMessage::mostBytes) return {};
    std::string bytes(size, '\0');
    return pread(STDIN_FILENO, bytes.data(), size, 0) == input.st_size ? bytes : std::string();
}

}  // namespace ruxi
