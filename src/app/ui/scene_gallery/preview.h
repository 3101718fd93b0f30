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

    void popup(Callback<> done = {}, double time = 250, Easing curve = Easing::linear) {
        fadeIn(this, context_.transMgr, std::move(done), time, curve);
    }
    void play() { preview_->play(); }
    // Also keeps the stickers from coming.
    void stop();
    // Fades it out; it stays until it is removed.
    void onClose(Callback<> done) { fadeOut(this, context_.transMgr, std::move(done)); }

  protected:
    void build() override;

  private:
    std::string path_;
    Folder folder_;
    Ref<MultitouchRecordPreview> preview_;
    Context context_;
};

}  // namespace ruxi::gallery
