#include "devtools/trials/movie_trial.h"

#include "engine/device/events.h"
#include "engine/dialogs/house_look.h"
#include "engine/draw/capture.h"
#include "lib/config/app.h"

namespace ruxi::devtools {

namespace {

constexpr Vec2 moviePlace{768, 720}, movieSize{768, 1024}, snapshotPlace{768, 1540}, snapshotSize{1000, 360};

void addFrame(Group& group, Vec2 place, Vec2 size) {
    const Ref<Rect> frame = createIn<Rect>(group, place.x, place.y, size.x + 48, size.y + 48, 32);
    frame->strokeWidth = 12;
    frame->strokeColour = house::ink;
}

bool isEmpty(CanvasTexture& canvas) {
    return std::ranges::all_of(capturePixels(canvas).value().rgba, [](unsigned char value) { return value == 0; });
}

}  // namespace

void MovieTrial::fill() {
    addFrame(view(), moviePlace, movieSize);
    addFrame(view(), snapshotPlace, snapshotSize);
    openMovie(false);
    addSnapshot();
    const auto play = [this](const std::string& words) {
        movie_->play();
        say(words);
    };
    addButtonRow({
        {"play",
         [=, this] {
             if (isStopped_) openMovie(false);
             play("playing");
         }},
        {"pause",
         [this] {
             movie_->pause();
             say("paused");
         }},
        {"stop", [this] { movie_->stop(); }},
        {"loop",
         [=, this] {
             openMovie(true);
             play("looping");
         }},
        {"suspend", [this] { suspend(); }},
    });
}

void MovieTrial::openMovie(bool loop) {
    if (movie_) movie_->removeSelf();
    isStopped_ = false;
    const auto stopped = [this](spare::MovieStopped event) {
        isStopped_ = true;
        say(event.completed ? "completed" : "stopped");
    };
    movie_ = createIn<spare::MovieRect>(view(), {.filename = spare::sampleMovie,
                                                 .x = moviePlace.x,
                                                 .y = moviePlace.y,
                                                 .width = movieSize.x,
                                                 .height = movieSize.y,
                                                 .loop = loop,
                                                 .preserve = true,
                                                 .listener = stopped});
}

void MovieTrial::addSnapshot() {
    const bool wasAndroid = std::exchange(app().pf.isAndroid, true);
    keeper_.emplace();
    app().pf.isAndroid = wasAndroid;
    keeper_->whenSuspend = [this] {
        snapshot_->texture()->removeAll();
        snapshot_->invalidate();
    };

    snapshot_ = keeper_->newSnapshot(view(), snapshotSize.x, snapshotSize.y);
    snapshot_->translate(snapshotPlace.x, snapshotPlace.y);
    double x = -320;
    for (const std::string name : {"hen", "snail", "frog"}) {
        createIn<Image>(snapshot_->canvas(), "assets/images/scene/draw/export/pasters/" + name + ".png", x, 0);
        x += 320;
    }
    snapshot_->invalidateCanvas();
}

void MovieTrial::suspend() {
    systemEvents().emit(SystemEvent::applicationSuspend);
    const bool wasLost = isEmpty(*snapshot_->texture());
    systemEvents().emit(SystemEvent::applicationResume);
    say(wasLost && !isEmpty(*snapshot_->texture()) ? "wiped, and back from its file" : "not restored");
}

void MovieTrial::onHide(ScenePhase phase) {
    if (phase != ScenePhase::will) return;
    movie_->pause();
    keeper_->clearCache();
    keeper_.reset();
}

}  // namespace ruxi::devtools
