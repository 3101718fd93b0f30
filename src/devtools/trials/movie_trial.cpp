/*
 * Plays a movie in a frame under five controls, and below it checks that a snapshot survives a
 * suspend. The movie reports its end through a listener, which sets isStopped_ and the caption;
 * "play" reads that flag to know whether a new movie is needed. The snapshot belongs to keeper_,
 * whose suspend hook wipes the texture on purpose, so that the resume has something to restore.
 */
#include "devtools/trials/movie_trial.h"

#include "engine/device/events.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/capture.h"
#include "lib/config/app.h"

namespace ruxi::devtools {

namespace {

constexpr Vec2 moviePlace{768, 790}, movieSize{672, 896}, snapshotPlace{768, 1610}, snapshotSize{1000, 360};

// The frame is 48 larger than its content both ways, which leaves 24 on each side.
void addFrame(Group& group, Vec2 place, Vec2 size) {
    const Ref<Rect> frame = createIn<Rect>(group, place.x, place.y, size.x + 48, size.y + 48, 32);
    frame->strokeWidth = 12;
    frame->strokeColour = house::ink;
}

// Counts alpha too, so an opaque black picture is not empty.
bool isEmpty(CanvasTexture& canvas) {
    return std::ranges::all_of(capturePixels(canvas).value().rgba,
                               [](unsigned char value) { return value == 0; });
}

}  // namespace

void MovieTrial::init(const std::any&) {
    addFrame(layer(), moviePlace, movieSize);
    addFrame(layer(), snapshotPlace, snapshotSize);
    openMovie(false);
    addSnapshot();
    caption_ = createIn<Text>(layer(),
                              {.x = 768, .y = 1320, .size = 60, .font = Font::rounded, .colour = house::ink});
    addControl("play", [this] {
        // A stopped or completed movie is opened anew, while a paused one plays on.
        if (isStopped_) openMovie(false);
        movie_->play();
        caption_->setText("playing");
    });
    addControl("pause", [this] {
        movie_->pause();
        caption_->setText("paused");
    });
    // Sets no caption, as the listener of the movie does that.
    addControl("stop", [this] { movie_->stop(); });
    addControl("loop", [this] {
        openMovie(true);
        movie_->play();
        caption_->setText("looping");
    });
    addControl("suspend", [this] { suspend(); });
}

void MovieTrial::openMovie(bool loop) {
    if (movie_) movie_->removeSelf();
    isStopped_ = false;
    const auto stopped = [this](spare::MovieStopped event) {
        isStopped_ = true;
        caption_->setText(event.completed ? "completed" : "stopped");
    };
    movie_ = createIn<spare::MovieRect>(layer(), {.filename = spare::sampleMovie,
                                                  .x = moviePlace.x,
                                                  .y = moviePlace.y,
                                                  .width = movieSize.x,
                                                  .height = movieSize.y,
                                                  .loop = loop,
                                                  .preserve = true,
                                                  .listener = stopped});
}

void MovieTrial::addSnapshot() {
    // The keeper is built while the app passes for Android. exchange returns the real value, which
    // is put back at once so that the rest of the app doesn't see the change.
    const bool wasAndroid = std::exchange(app().pf.isAndroid, true);
    keeper_.emplace();
    app().pf.isAndroid = wasAndroid;
    // Reads snapshot_ when it is called, so it can be set before the snapshot exists.
    keeper_->whenSuspend = [this] {
        snapshot_->texture()->removeAll();
        snapshot_->invalidate();
    };

    snapshot_ = keeper_->newSnapshot(layer(), snapshotSize.x, snapshotSize.y);
    snapshot_->translate(snapshotPlace.x, snapshotPlace.y);
    double x = -320;
    for (const std::string name : {"hen", "snail", "frog"}) {
        createIn<Image>(snapshot_->canvas(), "assets/images/scene/draw/export/pasters/" + name + ".png", x,
                        0);
        x += 320;
    }
    // The pictures went into the canvas after it was made, so it has to be drawn again.
    snapshot_->invalidateCanvas();
}

void MovieTrial::suspend() {
    systemEvents().emit(SystemEvent::applicationSuspend);
    // Looked at between the two events. Without this a picture that was never lost would pass as
    // restored.
    const bool wasLost = isEmpty(*snapshot_->texture());
    systemEvents().emit(SystemEvent::applicationResume);
    showLine(wasLost && !isEmpty(*snapshot_->texture()) ? "wiped, and back from its file" : "not restored");
}

void MovieTrial::onRemove() {
    TestBase::onRemove();
    // The cache is cleared through the keeper, so this must come before the reset.
    if (keeper_) keeper_->clearCache();
    keeper_.reset();
}

}  // namespace ruxi::devtools
