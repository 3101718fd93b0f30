#pragma once

#include <string>

namespace ruxi {

// Deletes what the saved list "delete.data" names: folders and files that a child threw away, by their paths
// in the documents folder. For the end of the program, and for its next start if it broke off. What could not
// be deleted stays on the list. Only what lies in a folder of its own is ever deleted, so that no damaged
// list can take all drawings.
void deleteDeferred();

// Put a path on that list, and take it off again. They return whether the list is saved.
bool deferDeletion(const std::string& path);
bool cancelDeletion(const std::string& path);

}  // namespace ruxi
