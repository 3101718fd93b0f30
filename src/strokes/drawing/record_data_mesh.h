#pragma once

#include <string>

#include "engine/display/canvas_texture.h"
#include "engine/display/group.h"
#include "strokes/records/drawing_info.h"
#include "strokes/replay/player_canvas.h"

namespace ruxi {

// A part of a character that is drawn with recorded strokes. It shows the picture
// that they make; courses read the strokes and find their places through it.
// Without a recording it shows nothing.
class RecordDataMesh : public Group {
  public:
    // By the path of the recording, in a folder "record_data". With a brush, fingers paint over the picture.
    explicit RecordDataMesh(std::string path, Folder folder = Folder::resource,
                            std::optional<BaseBrush> brush = {})
        : path_(std::move(path)), folder_(folder), brush_(std::move(brush)) {}

    const PartRecording& data() const { return data_; }
    double drawScale = 1;  // of the character; courses read it

    // Paints the strokes with their own brushes, in place of the picture.
    void showStrokes();
    // Sketches strokes over the picture with one plain pen, in their own colours: all of
    // the recording, outlines over colours, or a single one.
    void createMesh();
    void drawOneSubStep(const StrokeStep& step);

  protected:
    void build() override;

  private:
    std::string path_;
    Folder folder_;
    std::optional<BaseBrush> brush_;
    PartRecording data_;
    Ref<PlayerCanvas> sketch_;  // once something was sketched, or may be
};

// The picture that a part recording makes, one pixel a unit, a little larger than
// its bounds. Its middle is the recording's origin.
Ref<CanvasTexture> drawPart(const PartRecording& recording);
Vec2 partPictureSize(const PartRecording& recording);
// Its strokes for a player: the colours, then the outlines, moved from the recording's
// origin to the content's centre.
RecordList partRecords(const PartRecording& recording);

}  // namespace ruxi
