#pragma once

#include <optional>
#include <string>
#include <vector>

#include "devtools/recorder/upload_helper.h"

namespace ruxi::recorder {

// The folder of a recorded course, in the documents folder.
struct SavedItem {
    std::string id;  // the last part of `dir`
    std::string dir;

    std::string dataPath() const { return dir + "/data.json"; }
    std::string thumbPath() const { return dir + "/thumb.png"; }
    std::string bodyPath() const { return dir + "/body.png"; }
};

// The recorded courses of a role, at most one for each character: a list, and a folder for each. Names
// become paths and addresses, so only letters, digits, "-" and "_" pass, and "." in a character's name.
class SavedDataManager {
  public:
    explicit SavedDataManager(std::string typeName);  // throws for a name that does not pass

    // Neither made nor listed yet.
    SavedItem createSavedItem() const;
    // Lists a folder as a character's course. The one it replaces goes when the program ends. When the list
    // can't be saved, nothing changes.
    bool add(const std::string& id, const std::string& target);
    std::optional<SavedItem> getTargetItemInfo(const std::string& target) const;

    std::vector<upload_helper::UploadFile> getFiles() const;
    // Fetches the characters' courses from the course server. Only one that came whole and can be read
    // replaces the own one; `done` tells how many did. This manager keeps its old list, and may go.
    void copyCourseToDocuments(const std::vector<std::string>& targets, Callback<int> done) const;
    // Takes stray dots out of every course.
    void cleanDrawData() const;

  private:
    struct Entry {
        std::string name, target;
    };
    SavedItem itemOf(const std::string& id) const { return {id, savedDir_ + "/" + id}; }
    bool list(const Entry& entry);
    bool adoptDownload(const std::string& target);

    std::string typeName_, savedListName_, savedDir_;
    std::vector<Entry> list_;
};

}  // namespace ruxi::recorder
