#include "strokes/replay/multitouch_canvas_player.h"

namespace ruxi {

namespace {

using Kind = DrawRecord::Kind;

std::size_t endOfLastUndo(const std::string& stream) {
    std::size_t end = 0;
    DrawDataReader reader(stream);
    for (Kind kind = reader.read().kind; kind != Kind::end && kind != Kind::error; kind = reader.read().kind)
        if (kind == Kind::undo) end = reader.position();
    return end;
}

}  // namespace

MultitouchCanvasPlayer::MultitouchCanvasPlayer(ReplayOptions options, std::string stream)
    : StrokePlayer(std::move(options)), lastUndo_(endOfLastUndo(stream)), reader_(std::move(stream)) {}

DrawRecord MultitouchCanvasPlayer::next() {
    // A long drawing would keep all its dabs for an undo that never comes.
    if (reader_.position() >= lastUndo_)
        for (const Ref<PlayerCanvas>& canvas : canvasList())
            if (canvas->texture()->hasUndo()) canvas->endUndo();
    return reader_.read();
}

}  // namespace ruxi
