#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>

#include "engine/draw/capture.h"
#include "strokes/records/drawing_info.h"

namespace ruxi {

// A saved drawing, as its entry in the list of saved drawings tells.
struct SavedDrawing {
    std::string dataDir;  // "data/", its name and "/"; empty: there is none
    std::string type;     // "temp" while it has no pictures of its last strokes

    // Whether it lies where drawings lie. Names may come from other devices.
    bool isSafe() const;
};

// Keeps a drawing while it is made: the strokes that its packer() writes, and what lies
// around them. Nobody waits for the disk meanwhile. A crash at any moment leaves a
// whole drawing; a failure leaves everything as it was, and the next time all is
// written again.
class DrawingSaver {
  public:
    // A new drawing, or one that goes on. That one stays as it is until something is
    // changed; finished without a change it is saved as a copy.
    explicit DrawingSaver(SavedDrawing reopened = {});
    ~DrawingSaver();  // once all is written
    DrawingSaver(const DrawingSaver&) = delete;

    const Ref<DrawDataPacker>& packer() const { return packer_; }
    // Begins with the strokes of the reopened drawing. So many bytes of them show in
    // its pictures only (see DrawingInfo).
    void load(const std::string& stream, std::size_t picturedBytes);
    // The lesson that the drawing follows.
    void setCourse(const Json& course) { course_ = encodeJson(course); }

    // After every change: writes what is new, a moment later.
    void quickSave(const DrawingDocument& document);
    bool hasQuickSaved() const { return hasQuickSaved_; }
    std::function<void()> onFailure;  // of a quick save

    // All of it, with pictures of the outline, of the colours, and a small one of both.
    // Answers whether it is safe.
    using Pictures = std::array<std::optional<Pixels>, 3>;
    void save(const DrawingDocument& document, Pictures pictures, std::function<void(bool)> done);

  private:
    std::string documentText(DrawingDocument document, std::size_t picturedBytes) const;
    std::function<bool()> prepareEntry(const char* type) const;
    void writeChanges();
    void doWork(std::function<bool()> work, std::function<void(bool)> done);
    void finishWork();

    Ref<DrawDataPacker> packer_ = packStream();
    std::string reopened_;  // the folder to return to with the first change, or empty
    std::string folder_;    // of the document
    std::string course_;    // JSON, or empty
    std::size_t picturedBytes_ = 0;

    // What the folder holds already.
    struct Kept {
        std::size_t bytes = 0;  // of the stream
        std::string document;   // JSON
        bool isListed = false;  // as a drawing without pictures
    };
    Kept kept_;

    bool hasQuickSaved_ = false;
    std::optional<DrawingDocument> waiting_;  // to be written after the work that is under way
    bool isWorking_ = false, isLeaving_ = false;
};

}  // namespace ruxi
