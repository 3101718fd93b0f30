/*
 * Keeps one sound going while play() is called again and again. Each call sets unasked_ back to 0;
 * step(), subscribed to the frames while the sound runs, counts it up, pauses the sound when the
 * calls cease, and otherwise rewinds it in time.
 */
#include "lib/media/audio_player.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "lib/media/sound_list.h"

namespace ruxi {

void AudioPlayer::play() {
    unasked_ = 0;
    if (!isPlaying_) {
        isPlaying_ = true;
        // Carries on where step() paused it; only if no play is active does the line below start a
        // new one.
        play_.resume();
        everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { step(); });
    }
    if (!play_.isActive()) play_ = SoundLoader.play(id_);
}

void AudioPlayer::setSpeed(double volume) {
    if (!play_.isActive()) return;
    constexpr double share = 0.2;
    const double now = play_.volume();
    // From 1 towards 0, the calls give 0.8, then 0.64, and so on.
    play_.setVolume(std::clamp(now + (volume - now) * share, 0.0, SoundLoader.getInfo(id_)->volume));
}

void AudioPlayer::stop() {
    rest();
    play_.stop();
    play_ = {};
}

void AudioPlayer::step() {
    // It rewinds after 0.75 * 1437 = 1077.75 ms, before the sound runs out, and to 200 ms, so the
    // opening is not repeated.
    constexpr double patience = 150, round = 0.75 * 1437, start = 200;
    unasked_ += tickTime;
    if (unasked_ >= patience) {
        rest();
        play_.pause();
        return;
    }
    played_ += tickTime;
    if (played_ < round) return;
    played_ = 0;
    play_.seek(start);
}

void AudioPlayer::rest() {
    isPlaying_ = false;
    everyTick_.reset();
}

}  // namespace ruxi
