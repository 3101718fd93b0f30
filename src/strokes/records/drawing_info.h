#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/display/object.h"
#include "engine/files/folders.h"
#include "engine/files/json.h"
#include "strokes/records/draw_data_pack.h"

// What the documents of a drawing hold beside its stream. They may come from
// other devices and from downloads: all of it is checked here.

namespace ruxi {

// How something lies on a drawing, whose middle is (0, 0).
struct Placement {
    Vec2 position;
    Vec2 scale{1, 1};  // never 0
    double rotation = 0;

    static Placement of(const DisplayObject& object);
    void applyTo(DisplayObject& object) const;
};

struct AttachmentRecord {
    std::string name, filename;
    Vec2 size;
    Placement transform;
    bool isSprite = false, isSpine = false, isParticle = false, isAlarm = false;
};

struct PhotoRecord {
    std::string filename;  // of a picture, or of a layout whose body is shown
    Vec2 size;
    Placement transform;
};

// The `info` of a "data.json".
struct DrawingInfo {
    Vec2 canvasSize{1536, 2048};
    Placement canvasTransform;
    bool hasCourseSize = true;                  // drawn on the course screen
    std::vector<AttachmentRecord> attachments;  // back to front
    std::vector<PhotoRecord> photos;            // front to back
    // Content coordinates: of all, and of what was painted.
    std::optional<Bounds> bounds, paintBounds;
    std::string drawFile = streamFile;  // a plain name beside the document
    std::string courseFile;             // the same, or empty
    std::string version = "2.0";
    std::string type = "tutorial_draw";
    // How much of the stream the saved pictures show. Set only for an older drawing that has lost strokes:
    // its pictures show more than the stream could paint, so they must be kept. Else 0.
    std::size_t picturedBytes = 0;

    bool isRemote() const { return type.starts_with("remote"); }  // drawn by two
};

Json toJson(const DrawingInfo& info);
// Invalid entries are left out, or take their default values.
DrawingInfo readDrawingInfo(const Json& info);

// A whole "data.json".
struct DrawingDocument {
    DrawingInfo info;
    std::string fromTpl;  // the role of its course, or empty
    int editTimes = 0;
};
Json toJson(const DrawingDocument& document);
// Nothing when there is no such document, or it is damaged.
std::optional<DrawingDocument> loadDrawing(const std::string& path, Folder folder = Folder::documents);
// The path of a file beside another.
std::string besides(std::string_view path, std::string_view filename);

// The strokes of a course, or of an old drawing: the outline and the colours. No layers
// when there is nothing to read.
std::vector<RecordList> loadRecording(const std::string& path, Folder folder = Folder::documents);

// The strokes that a part of a character is drawn with, in the part's own frame.
struct PartRecording {
    RecordList outline, color;
    Vec2 offset;  // the part lies so far left and up
    Bounds bounds;
};
PartRecording readPartRecording(const Json& value);
// The offset alone, without parsing the strokes. (0, 0) when there is no such recording.
Vec2 loadPartOffset(const std::string& path, Folder folder = Folder::resource);

}  // namespace ruxi
