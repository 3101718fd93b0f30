/*
 * Plays a movie in a rectangle by turning frame ticks into elapsed time and putting the movie's
 * current picture into the fill. play() subscribes step(), which goes on receiving ticks during a
 * pause. stop() takes effect once and reports to the listener, while release() lets go of the
 * movie.
 */
#include "spare/movie/movie_rect.h"

#include "engine/files/file.h"
#include "engine/time/frames.h"
#include "lib/system/logger.h"

namespace ruxi::spare {

MovieRect::MovieRect(MovieOptions options)
    : Rect(options.x, options.y, options.width, options.height), options_(std::move(options)) {
    movie_.emplace(readFile(options_.filename, options_.baseDir).value_or(""), options_.fps);
    showPicture();
}

void MovieRect::play() {
    if (isStopped_ || !movie_) return;
    isPlaying_ = true;
    if (everyTick_.isActive()) return;
    everyTick_ = enterFrame().subscribe([this](const FrameEvent& event) { step(event.time); }, this);
}

void MovieRect::stop() {
    if (std::exchange(isStopped_, true)) return;
    const Ref<MovieRect> alive = this;  // the listener may remove it
    everyTick_.reset();
    isPlaying_ = false;
    // Playing must be off by now, or dispose() would do nothing. It releases only later, so the
    // movie's state can still be read below.
    if (!options_.preserve) dispose();
    const Callback<MovieStopped> listener = std::exchange(options_.listener, nullptr);
    listener({.completed = movie_ && movie_->state() == Movie::State::completed});
}

void MovieRect::reset() {
    if (!isPlaying_) return;
    movie_->rewind();
    // The next tick then counts as 0 elapsed, and the first picture gets its full time.
    lastTime_.reset();
    showPicture();
}

void MovieRect::dispose() {
    if (!isPlaying_) timerMgr.setTimeout(1, [this] { release(); });
}

void MovieRect::onRemove() {
    // A release still waiting on the timer is not needed, as it happens here at once.
    timerMgr.cancelAll();
    options_.listener = nullptr;
    release();
}

void MovieRect::step(double time) {
    // Noted even while paused, so resuming does not jump ahead. Ticks at 1000 and 1040 give 40;
    // the first gives 0.
    const double elapsed = time - std::exchange(lastTime_, time).value_or(time);
    if (!isPlaying_) return;
    movie_->advance(elapsed);
    showPicture();
    if (movie_->state() == Movie::State::active) return;
    // Damage comes before looping, since a rewind would only run into it again.
    if (movie_->state() == Movie::State::damaged)
        Log.error("the movie " + options_.filename + " is missing or damaged");
    else if (options_.loop)
        return reset();
    stop();
}

void MovieRect::showPicture() {
    fill.picture = movie_ ? Picture(movie_->picture()) : Picture();
    // Without a picture the rectangle turns transparent instead of showing its plain colour.
    fill.colour.a = fill.picture ? 1 : 0;
}

void MovieRect::release() {
    everyTick_.reset();
    isPlaying_ = false;
    movie_.reset();
    showPicture();
}

}  // namespace ruxi::spare
