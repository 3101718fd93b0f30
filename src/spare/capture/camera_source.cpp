/*
 * Plays a movie in place of a camera's view: each picture() moves it on by the time since the last
 * call, and a finished movie starts again.
 */
#include "spare/capture/camera_source.h"

#include "engine/files/file.h"
#include "engine/time/clock.h"
#include "spare/movie/movie_rect.h"

namespace ruxi::spare {

MovieCamera::MovieCamera()
    : movie_(readFile(sampleMovie, Folder::resource).value_or(""), MovieOptions().fps),
      lastTime_(engineTime()) {}

Ref<Texture> MovieCamera::picture(CameraSide) {
    const double now = engineTime();
    movie_.advance(now - std::exchange(lastTime_, now));
    if (movie_.state() == Movie::State::completed) movie_.rewind();
    return movie_.picture();
}

}  // namespace ruxi::spare
