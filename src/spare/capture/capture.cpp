/*
 * Leads from a menu through the camera or the album to the editor, whose image goes to the
 * registered callbacks. The pages hold a reference to this overlay and call its methods to move
 * on, and turnTo() puts the new page in place of the old.
 */
#include "spare/capture/capture.h"

#include "engine/dialogs/alert.h"
#include "lib/config/app.h"
#include "lib/graphics/display.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"
#include "spare/capture/album.h"
#include "spare/capture/capture_pages.h"
#include "spare/capture/cover.h"
#include "spare/capture/photo_library.h"

namespace ruxi::spare {

Capture::Capture(std::string coverType, OnComplete onComplete, std::unique_ptr<CameraSource> camera)
    : coverType(std::move(coverType)), onCompleteCalls_{std::move(onComplete)}, camera_(std::move(camera)) {}

void Capture::build() {
    name = "capture";
    blockTouches(*addFullScreenColorBackground(*this, captureBackdrop));
}

void Capture::onRemove() {
    onCompleteCalls_.clear();
    camera_.reset();
    page_ = nullptr;
}

void Capture::turnTo(Ref<Group> page) {
    // The new page exists and is already noted when the old one goes. `old` keeps that page alive
    // meanwhile, as the call often comes from one of its own buttons.
    if (const Ref<Group> old = std::exchange(page_, std::move(page))) old->removeSelf();
}

void Capture::showMenu() {
    turnTo(createIn<CaptureSelectMenu>(*this, *this));
}

void Capture::callCamera() {
    turnTo(createIn<CameraUI>(*this, *this));
}

void Capture::callAlbum() {
    const auto picked = [this](Ref<Texture> photo) {
        if (!photo) return showMenu();
        const Vec2 pixels(photo->pixelWidth(), photo->pixelHeight());
        // One factor for both axes, so the photo keeps its shape.
        editPicture(photo, pixels * getObjectScaleValue(pixels, {screen().RW, screen().RH}).x, true);
    };
    // An empty library still opens an empty album; only a missing one goes on to the lines below.
    if (const auto paths = listPhotos()) return turnTo(createIn<Album>(*this, *this, *paths, picked));
    if (app().pf.isSimulator) return editStandIn(true);
    removeSelf();
    showAlert({.message = "This device does not have a photo library."});
}

void Capture::editPicture(const Picture& photo, Vec2 size, bool fromAlbum) {
    turnTo(createIn<EditUI>(*this, *this, photo, size, fromAlbum));
}

void Capture::editStandIn(bool fromAlbum) {
    editPicture("character.png", {screen().RW, screen().RH}, fromAlbum);
}

void Capture::onComplete(const Ref<Image>& image) {
    // A copy: a callback may close the overlay.
    for (const OnComplete& callback : std::vector(onCompleteCalls_)) callback(image);
}

// Created at the first request, so an overlay used only for the album never loads the movie.
CameraSource& Capture::camera() {
    if (!camera_) camera_ = std::make_unique<MovieCamera>();
    return *camera_;
}

}  // namespace ruxi::spare
