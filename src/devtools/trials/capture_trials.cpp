/*
 * Tries the capture overlay and the frame picker. The capture trial replaces the shown picture
 * with the one the overlay hands back; the frames trial keeps at most one chosen frame on the
 * layer by giving it a fixed name. Both report through the log or the status line.
 */
#include "devtools/trials/capture_trials.h"

#include "engine/display/capture.h"
#include "lib/graphics/display.h"
#include "lib/system/screen.h"
#include "spare/capture/capture.h"
#include "spare/capture/frame_picker.h"

namespace ruxi::devtools {

void CaptureTrial::init(const std::any&) {
    result_ = createIn<Group>(layer());
    zoomObject(*createIn<Image>(*result_, "character.png", screen().CX, screen().CY), {1024, 1024});
    for (const std::string type : {"circle", "rect", "plain"}) addControl(type, [this, type] { open(type); });
    addControl("sample", [this] { saveSample(); });
}

void CaptureTrial::open(const std::string& coverType) {
    const Ref<spare::Capture> capture = create<spare::Capture>(coverType, [this](const Ref<Image>& image) {
        result_->removeChildren();
        result_->insert(image);
        log(image->width(), image->height());
        // Read from the member when the picture arrives, as open() stores the overlay there only
        // after showing its menu.
        capture_->removeSelf();
    });
    capture->showMenu();
    capture_ = capture;
}

void CaptureTrial::saveSample() {
    // This copy is made just for saving and is removed whether or not that worked.
    const Ref<Image> sample = create<Image>("character.png");
    showLine(saveObjectToPhotos(*sample) ? "saved to the photo library" : "not saved");
    sample->removeSelf();
}

void CaptureTrial::onRemove() {
    TestBase::onRemove();
    // The overlay is not created in layer(), so it is taken down here by hand if one was ever
    // opened.
    if (capture_) capture_->removeSelf();
}

void FramesTrial::init(const std::any&) {
    constexpr double rowAboveControls = 400;
    const Screen area = screen();
    createIn<Image>(layer(), Picture(loadTexture("character.png"), {0, 0.12, 1, 0.73}), 600, 600, area.CX,
                    900);
    const auto add = [this](DisplayObject& frame) {
        // The old frame is looked up before the new one takes the name "frame"; the other way
        // round, the lookup could find the new one.
        if (const Ref<DisplayObject> old = layer().child("frame")) old->removeSelf();
        // Logs the name the frame came with and renames it in the same step.
        log("added", std::exchange(frame.name, "frame"));
    };
    const auto remove = [this](DisplayObject& frame) {
        log("removed", frame.name);
        frame.removeSelf();
    };
    const Ref<spare::FramePicker> picker = createIn<spare::FramePicker>(
        layer(), {{"flowers.png", "stars.png", "hearts.png"}, add, remove}, layer());
    picker->translate(area.CX, area.B - rowAboveControls);
    addControl("hide", [picker] {
        picker->hide();
        picker->alpha = 0.4;
    });
    addControl("show", [picker] {
        picker->show();
        picker->alpha = 1;
    });
}

}  // namespace ruxi::devtools
