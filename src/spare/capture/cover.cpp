/*
 * Shows one picture twice with a dark veil between the copies, and masks the upper copy so that it
 * stays clear inside a window. The hidden region_ holds the place and scale of that window;
 * pinching changes the picture group and the handles change the region. Both end in placeWindow(),
 * which fits veil, pane and masks anew. addMaskToPicture() uses the same mask calculation, so a
 * round capture matches what was on the screen.
 */
#include "spare/capture/cover.h"

#include "lib/system/screen.h"
#include "spare/capture/capture_buttons.h"
#include "spare/capture/finger_transform.h"

namespace ruxi::spare {

struct CoverKind {
    std::string_view type;
    const char* mask = nullptr;
    double maskScale = 1;  // at which the white of the mask fills the region
    bool masksResult = false;
};

namespace {

constexpr double regionSide = 1024;
constexpr CoverKind plain,
    windows[] = {{"circle", "cover/circle_mask", 2, true}, {"rect", "cover/rect_mask", 5.12}};

// An unknown type falls back to plain, whose null mask means no window. The reference stays valid
// because both objects are static.
const CoverKind& kindOf(std::string_view type) {
    const auto found = std::ranges::find(windows, type, &CoverKind::type);
    return found == std::end(windows) ? plain : *found;
}

}  // namespace

Cover::Cover(std::string_view coverType, Picture picture, Vec2 size)
    : kind_(kindOf(coverType)), picture_(std::move(picture)), size_(size) {}

void Cover::build() {
    const Screen area = screen();
    // A PinchTracker puts itself and its dots in the parent of what it moves. The outer group
    // takes them, so they do not zoom with the picture and they stay below the handles in
    // tempGroup_.
    pictureGroup_ = createIn<Group>(*createIn<Group>(*this, area.CX, area.CY));
    bottom_ = createIn<Rect>(*pictureGroup_, 0, 0, 1, 1);
    black_ = createIn<Rect>(*pictureGroup_, 0, 0, 4 * area.RW, 4 * area.RW);
    black_->setFillColor(0.2, 0.2, 0.2, 0.8);
    pane_ = createIn<Rect>(*pictureGroup_, 0, 0, regionSide, regionSide);
    pane_->fill = kind_.mask ? Fill(captureBackdrop) : Fill::none();
    front_ = createIn<Rect>(*pictureGroup_, 0, 0, 1, 1);
    tempGroup_ = createIn<Group>(*this);
    region_ = createIn<Rect>(*this, area.CX, area.CY, regionSide, regionSide);
    region_->isVisible = false;
    setPicture(picture_, size_);
    placeWindow();
}

void Cover::setPicture(const Picture& picture, Vec2 size) {
    picture_ = picture;
    size_ = size;
    for (const Ref<Rect>& copy : {bottom_, front_}) {
        copy->fill = picture;
        copy->setSize(size.x, size.y);
    }
}

void Cover::enablePinchZoom() {
    if (!agent_) agent_ = addMultiTouch(*pictureGroup_, [this] { placeWindow(); });
}

void Cover::disablePinchZoom() {
    // agent_ is emptied first, so that pinch zoom can be enabled again with a new tracker.
    if (agent_) std::exchange(agent_, nullptr)->removeSelf();
}

void Cover::enableMaskTransform() {
    if (kind_.mask) createIn<FingerTransform>(*tempGroup_, region_, [this] { placeWindow(); });
}

void Cover::setVisible(bool isShown) {
    black_->isVisible = pane_->isVisible = front_->isVisible = tempGroup_->isVisible = isShown;
}

void Cover::addMaskToPicture(DisplayObject& image) const {
    if (kind_.masksResult) image.setMask(windowMask(image));
}

// Worked out from region and zoom each time, so that the window is always what gets cut.
Mask Cover::windowMask(const DisplayObject& object) const {
    // Needs a kind with a mask; callers check kind_.mask or masksResult first.
    const std::string path = captureImage(kind_.mask);
    const PictureSize size = recordedSize(path).value();
    const Vec2 centre = object.contentToLocal(region_->worldPlace());
    // Dividing by the world scale cancels the zoom of the object. For "rect" with the region at 1
    // and the object at 2, the mask scale is 5.12 * 1 / 2 = 2.56.
    return {.texture = loadTexture(path),
            .width = size.width,
            .height = size.height,
            .x = centre.x,
            .y = centre.y,
            .xScale = kind_.maskScale * region_->xScale / object.worldXScale(),
            .yScale = kind_.maskScale * region_->yScale / object.worldYScale()};
}

// Veil, pane and window keep their place and size on the screen, whatever the picture does.
void Cover::placeWindow() {
    const double zoom = pictureGroup_->xScale;
    placeOnScreen(*black_, region_->worldPlace());
    // The veil is inside the zoomed group, so the inverse scale keeps it 4 screen widths wide.
    black_->xScale = black_->yScale = 1 / zoom;
    if (!kind_.mask) return;
    placeOnScreen(*pane_, region_->worldPlace());
    // At zoom 2 and region scale 1.25 the side is 1024 * 1.25 / 2 = 640, which shows as 1280.
    pane_->setSize(regionSide * region_->xScale / zoom, regionSide * region_->yScale / zoom);
    pane_->setMask(windowMask(*pane_));
    front_->setMask(windowMask(*front_));
}

}  // namespace ruxi::spare
