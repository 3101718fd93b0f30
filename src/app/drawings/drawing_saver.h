#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/drawings/document_writer.h"
#include "strokes/records/drawing_info.h"

namespace ruxi {

// Saves a drawing while it is made: the strokes that its packer() writes, and its
// document, on a worker thread. A crash at any moment leaves a
// whole drawing; a failure leaves everything as it was, and the next time all is
// written again.
class DrawingSaver {
  public:
    // Begins a new drawing, or goes on with a saved one. A saved one stays as it is until something is
    // changed; finished without a change, it is saved as a copy.
    explicit DrawingSaver(SavedDrawing reopened = {});
    ~DrawingSaver();  // flushes
    DrawingSaver(const DrawingSaver&) = delete;

    const Ref<DrawDataPacker>& packer() const { return packer_; }
    // Begins with the strokes of the reopened drawing; for `picturedBytes` see DrawingInfo.
    // A damaged or unreadable file is kept as ".bad" before it is written over.
    void load(const std::string& stream, std::size_t picturedBytes);
    // The lesson that the drawing follows.
    void setCourse(const Json& course) { course_ = encodeJson(course); }

    // After every change: writes what is new, a moment later.
    void quickSave(const DrawingDocument& document);
    bool hasQuickSaved() const { return hasQuickSaved_; }
    std::function<void()> onFailure;  // of a quick save
    // Tries a failed quick save again, and returns when nothing is left to write.
    void flush();

    // All of it, with these pictures, listed under the type of its `info`. `done` tells
    // whether it is safe.
    void save(const DrawingDocument& document, std::vector<DocumentFile> pictures,
              std::function<void(bool)> done);
    // Whether a save has moved the drawing to the front of the gallery. Saving a copy of an unchanged drawing
    // does not: the drawing itself stays where it was.
    bool hasMovedToNewest() const { return hasMovedToNewest_; }

  private:
    const std::string& sourceDir() const { return reopenedDir_.empty() ? dataDir_ : reopenedDir_; }
    bool keepDamagedFiles();
    void writeChanges();
    void finishWork();

    Ref<DrawDataPacker> packer_ = packStream();
    std::string dataDir_;      // where it is written
    std::string reopenedDir_;  // the folder to return to with the first change, or empty
    std::string course_;       // JSON, or empty
    std::size_t picturedBytes_ = 0;
    std::vector<std::string> damagedFiles_;  // not set aside yet

    // What the folder holds already.
    struct Kept {
        std::size_t bytes = 0;  // of the stream
        std::string document;   // JSON
        bool isListed = false;  // as a drawing without pictures
    };
    Kept kept_;

    std::optional<DrawingDocument> unsaved_;  // waits for the work under way, or its quick save failed
    bool hasNewChanges_ = false;              // since the last quick save began
    bool hasQuickSaved_ = false, hasMovedToNewest_ = false;
    bool isWorking_ = false, isLeaving_ = false;
};

}  // namespace ruxi
