#pragma once

#include <optional>
#include <string>

#include "engine/display/shape.h"
#include "lib/system/callback.h"
#include "lib/system/timer_manager.h"
#include "spare/movie/movie.h"

namespace ruxi::spare {

// The movie that comes with the program: a waving bear, 576 by 768, two seconds, made to loop.
inline constexpr const char* sampleMovie = "assets/movies/hello.mjpeg";

struct MovieStopped {
    bool completed = false;  // it reached its end
};

struct MovieOptions {
    std::string filename;  // a Motion JPEG file
    Folder baseDir = Folder::resource;
    double fps = 25;
    double x = 0, y = 0, width = 0, height = 0;
    bool loop = false;
    bool preserve = false;  // the last picture stays when it stops
    Callback<MovieStopped> listener;
};

// A rectangle filled with a movie. It shows the first picture until it is played, and stops once:
// when told to, or at the end. A missing or damaged movie stops where the damage is, not
// completed, also when it should loop. What it shows now is `fill.picture`.
class MovieRect : public Rect {
  public:
    using Options = MovieOptions;
    explicit MovieRect(MovieOptions options);

    void play();  // does nothing after a stop
    void pause() { isPlaying_ = false; }
    void stop();
    // Starts again from the first picture. Only while it plays.
    void reset();
    // Lets go of the movie and its picture in the next tick. Not while it plays.
    void dispose();

    bool isPlaying() const { return isPlaying_; }
    const char* kind() const override { return "movie"; }

  protected:
    void onRemove() override;

  private:
    void step(double time);
    void showPicture();
    void release();

    MovieOptions options_;
    std::optional<Movie> movie_;      // until it is released
    std::optional<double> lastTime_;  // of the last tick that it saw
    bool isPlaying_ = false, isStopped_ = false;
    Subscription everyTick_;
    TimerManager timerMgr;
};

}  // namespace ruxi::spare
