#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ruxi {

// Where files live. Everything is named relative to one of these, with "/"
// between folders.
enum class Folder {
    resource,   // what the program ships; never written
    documents,  // the child's drawings and all saved data
    temporary,  // emptied at every start
    caches,     // may be lost at any time
};

// Which folders a copy of the program may take.
enum class CopyKind {
    any,  // the usual ones, or numbered ones when those are in use
    // The usual ones or none: a child must not get another gallery by starting twice. The copy that has them
    // is called to the front.
    only,
    further,  // numbered ones, which leave the usual ones to the child's own copy
};

// Called once at start: makes the base folders and empties the temporary one.
// With a `home` everything the program writes lies in it. Without one it lies in
// the desktop user's usual places. No two running copies share their
// folders, and a `home` that is in use is refused. Returns false, with the reason
// in startFailure(), when the folders can't be had.
bool setBaseFolders(const std::string& home, const std::string& resourceDir, CopyKind kind = CopyKind::any);

// The resources of the program at this path: "resources" beside it, the one beside its
// build folder, or "../share/ruxi-pintamo" once it is installed. Nothing, with the
// places in startFailure(), when there are none.
std::optional<std::string> findResources(const std::string& programPath);

// Why setBaseFolders() failed for CopyKind::only, if the folders were taken: the copy that has them was
// called to the front, or it did not hear.
enum class OtherCopy { none, called, silent };
OtherCopy otherCopy();

// Whether a later start has found these folders taken since the last call: this copy is wanted in front.
bool hearCallToFront();
// This copy is in front. The later start, which waits for that, ends without a word. Returns whether there
// was one.
bool answerCallToFront();

// A second window leaves its process with its folders, where a later run of the first one finds it:
void signFolders();
// those that still have the numbered folders beside these.
std::vector<int> copiesBeside();

// Whether a name from outside may be joined to a folder at all: it is relative
// and holds neither a ".." nor a zero byte.
bool isSafeName(std::string_view name);

// The full path of a name, for libraries that open files themselves. The empty
// name is the base folder. Nothing when the name is not safe or a link on its
// way leads out of the base folder. The file itself need not exist.
std::optional<std::string> fullPath(std::string_view name, Folder folder = Folder::documents);

// The same, but a link at the very end stands for itself: for removing, renaming
// and looking at it.
std::optional<std::string> entryPath(std::string_view name, Folder folder = Folder::documents);

}  // namespace ruxi
