#include "app/tools/drawing_sound.h"

#include <algorithm>

namespace ruxi {

void DrawingSound::destroy() {
    stopPaint();
    SoundManager::destroy();
}

void DrawingSound::paint(double way) {
    constexpr double fast = 80;  // nine units between two touches
    drawAudio_.play();
    drawAudio_.setSpeed(std::min(way / fast, 1.0));
}

void DrawingSound::stopPaint() {
    drawAudio_.stop();
}

}  // namespace ruxi
