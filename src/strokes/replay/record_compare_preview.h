#pragma once

#include "strokes/replay/multitouch_record_preview.h"
#include "strokes/replay/record_preview.h"

namespace ruxi {

// A course above, and below it what the child drew after it; on a wide screen beside it. The two take turns,
// step by step; who has more steps plays the rest alone. Then the stickers come.
class RecordComparePreview : public Group {
  public:
    // By the path of the drawing's "data.json"; "course.json" lies beside it.
    explicit RecordComparePreview(std::string path, Folder folder = Folder::documents)
        : path_(std::move(path)), folder_(folder) {}

    void play() { course_->play(); }
    void stop();
    void popup(Callback<> done = {}) { fadeIn(this, context_.transMgr, std::move(done)); }
    void onClose(Callback<> done = {});

  protected:
    void build() override;

  private:
    void takeTurns();
    void letDrawingGo();
    void finish(bool& isDone, const std::function<void()>& letOtherGo);

    std::string path_;
    Folder folder_;
    Ref<RecordPreview> course_;
    Ref<MultitouchRecordPreview> drawing_;
    bool isCourseDone_ = false, isDrawingDone_ = false;
    bool hasDrawingBegun_ = false;
    Context context_;
};

}  // namespace ruxi
