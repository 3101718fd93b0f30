#pragma once

#include <array>
#include <bitset>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/ref.h"
#include "engine/files/file_stream.h"
#include "strokes/brush/base_brush.h"
#include "strokes/records/stroke_step.h"

namespace ruxi {

// Writes the strokes of a drawing into a stream as they happen. All canvases of
// a page share one, and one set of finger ids. Without a file it writes nothing.
// Numbers that have no room in the stream are held within its bounds.
class DrawDataPacker : public RefCounted {
  public:
    // Begins a new stream in a file.
    bool begin(std::string_view name, Folder folder);
    // The lowest free id of 1 to 64; 0 when all are taken.
    int takeFingerId();
    void freeFingerId(int id);

    void packBrush(const BrushLook& brush, int layer, int fingerId);
    void packPointWithId(Vec2 place, int fingerId);
    void packFingerEnd(int fingerId);  // what was written so far can then be read by others
    void packStepEnd();
    void packUndo(int layer, bool wasPending);

    // Goes on with the records of another stream.
    bool load(std::string_view stream);
    // Closes the file. True when it holds all that was written.
    bool save();
    // Goes on at the end of a saved stream.
    bool setFile(std::string_view name, Folder folder);
    bool hasFile() const { return file_.isOpen(); }

  private:
    FileStream file_;
    std::bitset<65> takenIds_;
};

// A packer that begins a new stream in a file, and one that writes nothing.
Ref<DrawDataPacker> packFileStream(std::string_view name, Folder folder = Folder::temporary);
Ref<DrawDataPacker> packNull();

// The older form of a whole drawing: a record list for the outline and one for
// the colours.
using DrawingLayers = std::array<RecordList, 2>;
std::string pack(const DrawingLayers& layers);
// Nothing when the bytes are no such stream.
std::optional<DrawingLayers> unpack(std::string_view stream);

}  // namespace ruxi
