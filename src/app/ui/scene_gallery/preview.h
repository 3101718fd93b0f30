#pragma once

#include <string>

#include "lib/scenes/context.h"
#include "strokes/replay/multitouch_record_preview.h"

namespace ruxi::gallery {

// Plays a saved drawing again, stroke by stroke, over the whole screen; then its
// stickers come back. For drawings without a course beside them.
class Preview : public Group {
  public:
    // By the path of the drawing's "data.json".
    explicit Preview(std::string path, Folder folder = Folder::documents)
        : path_(std::move(path)), folder_(folder) {}

    void popup(Callback<> done = {}) { fadeIn(this, context_.transMgr, std::move(done)); }
    void play() { preview_->play(); }

  protected:
    void build() override;

  private:
    void close();

    std::string path_;
    Folder folder_;
    Ref<MultitouchRecordPreview> preview_;
    Context context_;
};

}  // namespace ruxi::gallery
