/*
 * Holds the three pages of the capture overlay: the choice of a source, the live camera and the
 * editor. Each acts by calling the overlay, which replaces the page. The camera page feeds its
 * cover a fresh picture every frame. Shooting and cutting both work by hiding the controls and
 * copying the screen, so what is visible at that moment is what ends up in the picture.
 */
#include "spare/capture/capture_pages.h"

#include "engine/device/events.h"
#include "engine/display/capture.h"
#include "engine/time/frames.h"
#include "lib/config/app.h"
#include "lib/graphics/display.h"
#include "lib/popups/popup_motion.h"
#include "lib/system/screen.h"
#include "spare/capture/capture.h"
#include "spare/capture/capture_buttons.h"

namespace ruxi::spare {

namespace {

constexpr double topInset = 0.45, bottomInset = 0.55, choiceOffset = 0.7, choiceScale = 1.6;
constexpr Vec2 backCameraSize{1536, 2731};

// The middle part of a texture that has the shape of `size`, so that no face is stretched.
Picture croppedTo(const Ref<Texture>& texture, Vec2 size) {
    // A blind camera gives no texture, and the cover then gets an empty picture.
    if (!texture) return {};
    const Vec2 pixels(texture->pixelWidth(), texture->pixelHeight());
    const double zoom = getObjectScaleValue(pixels, size, ZoomMode::zoomEven).x;
    // These are shares of the texture. For 1000 by 1000 pixels and a size of 500 by 1000 the zoom
    // is 1, so the width is 0.5 and the height 1, and the part starts at 0.25 across.
    const double width = size.x / (pixels.x * zoom), height = size.y / (pixels.y * zoom);
    return {texture, {(1 - width) / 2, (1 - height) / 2, width, height}};
}

}  // namespace

void CaptureSelectMenu::build() {
    name = "capture_menu";
    addDimmer(*this);
    const Ref<Group> card = createIn<Group>(*this, screen().CX, screen().CY);
    const Ref<Image> panel = createIn<Image>(*card, captureImage("completeBase"));
    const Ref<ui::Button> close = widget::newEasyButton(
        *card, capture_,
        {.image = "assets/images/scene/common/close.png", .onRelease = [this] { capture_.removeSelf(); }});
    close->name = "close";
    close->translate(panel->width() / 2 - 0.1 * close->width(), 0.1 * close->height() - panel->height() / 2);

    const auto addChoice = [&](const std::string& choice, double side, Callback<> open) {
        const Ref<Group> holder = createIn<Group>(*card);
        holder->scale(choiceScale, choiceScale);
        const Ref<ui::Button> button = addCaptureButton(*holder, capture_, choice, std::move(open));
        // The offset lies inside the scaled holder, so it grows with the button. Centres 0.7
        // widths to either side leave a gap of 0.4 widths between pictures of equal size. A
        // picture without a recorded size throws here.
        button->x = side * choiceOffset * recordedSize(captureImage(choice)).value().width;
    };
    addChoice("camera", -1, [this] { capture_.callCamera(); });
    addChoice("album", 1, [this] { capture_.callAlbum(); });
}

void CameraUI::build() {
    name = "camera_page";
    // Starts empty and is filled by the next line, so the page doesn't wait for its first frame
    // event. The cover must exist before showCamera() runs.
    cover_ = createIn<Cover>(*this, capture_.coverType, Picture(), Vec2());
    showCamera();
    buttons_ = createIn<Group>(*this);
    putInCorner(*addCaptureButton(*buttons_, capture_, "changCamera", [this] { turnCamera(); }), {-1, 1},
                bottomInset);
    putInCorner(*addCaptureButton(*buttons_, capture_, "capClose", [this] { capture_.removeSelf(); }),
                {-1, -1}, topInset);
    const Ref<ui::Button> ok = createIn<ui::Button>(
        *buttons_, {.image = captureImage("captureOk"), .overScale = 0.95, .onRelease = [this] { shoot(); }});
    ok->name = "captureOk";
    putInCorner(*ok, {1, 1}, bottomInset);
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { showCamera(); }, this);
    turns_ = programEvents("orientation").subscribe([this](const ProgramEvent& event) {
        orientation(event.text);
    });
}

void CameraUI::onRemove() {
    // The listener uses this page, so it must not outlive the page's time on the screen.
    turns_.reset();
}

void CameraUI::turnCamera() {
    dir_ = dir_ == CameraSide::front ? CameraSide::back : CameraSide::front;
    showCamera();
}

// Other orientations leave the picture turned as it was.
void CameraUI::orientation(std::string_view type) {
    if (type == "portraitUpsideDown") cover_->pictureGroup().rotation = -180;
    if (type == "portrait") cover_->pictureGroup().rotation = 0;
}

void CameraUI::showCamera() {
    // The back camera has a fixed size of its own, while the front one fills the usable area. The
    // same size goes to the crop and to the cover, which keeps the shape right.
    const Vec2 size = dir_ == CameraSide::back ? backCameraSize : Vec2{screen().RW, screen().RH};
    cover_->setPicture(croppedTo(capture_.camera().picture(dir_), size), size);
}

void CameraUI::shoot() {
    // Leaves before anything is hidden, since no screen is copied on the simulator.
    if (app().pf.isSimulator) return capture_.editStandIn(false);
    buttons_->isVisible = false;
    cover_->setVisible(false);
    const Ref<Image> shot = createImageOfScreen(screen().bounds());
    // Without a copy there is nothing to edit, and this page has already hidden its buttons, so
    // the menu takes over.
    if (!shot) return capture_.showMenu();
    // Only the picture is needed. The image that carried it is removed, or it would stay on the
    // screen beside the editor.
    const Picture photo = shot->fill.picture;
    shot->removeSelf();
    // The size is that of the copied area, so the photo appears as large as it was seen. This
    // comes last because it removes the page.
    capture_.editPicture(photo, {screen().RW, screen().RH}, false);
}

void EditUI::build() {
    name = "edit_page";
    cover_ = createIn<Cover>(*this, capture_.coverType, photo_, size_);
    cover_->enablePinchZoom();
    cover_->enableMaskTransform();
    buttons_ = createIn<Group>(*this);
    putInCorner(*addCaptureButton(*buttons_, capture_, "captureOk", [this] { cut(); }), {0, 1}, bottomInset);
    putInCorner(*addCaptureButton(*buttons_, capture_, "capClose", [this] { capture_.removeSelf(); }),
                {1, -1}, topInset);
    // A photo from the album has no camera page to go back to.
    if (!fromAlbum_)
        putInCorner(*addCaptureButton(*buttons_, capture_, "back2", [this] { capture_.callCamera(); }),
                    {-1, -1}, topInset);
}

void EditUI::cut() {
    // Nothing but the photo may be on the screen, not even the dots of fingers.
    buttons_->isVisible = false;
    cover_->disablePinchZoom();
    cover_->setVisible(false);
    // Copies only the part that the cover names, after the pinch zoom and the cover's own marks
    // are gone.
    const Ref<Image> image = createImageOfScreen(cover_->getCaptureBounds());
    placeOnScreen(*image, {screen().CX, screen().CY});
    // The mask comes from the cover, so it has to be applied before the page is removed.
    cover_->addMaskToPicture(*image);
    // Held in a local Ref because the page goes first and a callback may then remove the overlay
    // too. After removeSelf() no member of this page is used.
    const Ref<Capture> capture = &capture_;
    removeSelf();
    capture->onComplete(image);
}

}  // namespace ruxi::spare
