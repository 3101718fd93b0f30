#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace ruxi {

// An entry in the list of saved drawings.
struct SavedDrawing {
    // The type of a drawing whose pictures lack the last changes.
    static constexpr const char* unfinished = "temp";

    std::string dataDir;  // "data/", its name and "/"; empty: there is none
    std::string type;     // empty for documents without strokes, such as cars
    bool uploaded = false;
    std::string id;  // in the online gallery, if it was downloaded from there

    // With a random name, after `prefix`, that no folder has. Nothing is written yet.
    static SavedDrawing makeNew(std::string type = "", const std::string& prefix = "");

    std::string name() const;
    std::string folder() const;  // without the closing "/"
    bool isUnfinished() const { return type == unfinished; }
    // A car, or a character that was put together: there are no strokes to open, replay or upload,
    // only a thumbnail. May read its document.
    bool isPictureOnly() const;
    // Whether it lies where drawings lie. Names may come from other devices.
    bool isSafe() const;
};

// The one reader and writer of "saved.data". An object shows the list as it was when the
// object was made or last changed it; a change always starts from the stored list, and
// keeps entries and members that this program doesn't know.
//
// A lost list is rebuilt from the folders. Once a run, folders that are neither listed
// nor waiting for deletion are added to it.
class SavedDrawings {
  public:
    SavedDrawings();

    // The newest first.
    const std::vector<SavedDrawing>& all() const { return all_; }
    std::optional<SavedDrawing> findById(const std::string& id) const;

    // These return false, and change nothing, when the list can't be saved.
    bool moveToNewest(const SavedDrawing& drawing);
    bool markUploaded(const SavedDrawing& drawing);
    bool remove(const SavedDrawing& drawing);  // its files go when the program ends

    // For writers of documents. Runs `writeFiles` on a worker thread and makes the entry
    // the newest, in the given order; the second step is left out when the first one fails.
    // `done` comes in a later tick. Until the work is done, readers of the list wait.
    enum class Order { filesFirst, listFirst };
    static void enter(const SavedDrawing& drawing, Order order, std::function<bool()> writeFiles,
                      std::function<void(bool)> done);

  private:
    std::vector<SavedDrawing> all_;
};

}  // namespace ruxi
