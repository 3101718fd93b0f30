// What playing a movie costs beside decoding its pictures.

#include <unistd.h>

#include <filesystem>

#include "engine/app/engine.h"
#include "engine/draw/picture_codec.h"
#include "engine/files/file.h"
#include "measure.h"
#include "spare/movie/movie_rect.h"

using namespace ruxi;
using namespace ruxi::spare;

namespace {

void measurePlaying(Engine& engine) {
    constexpr int ticks = 121, rounds = 9;  // once through the movie, and its first picture again
    const std::string bytes = readFile(sampleMovie, Folder::resource).value();
    std::vector<std::string_view> pictures;
    for (std::string_view rest = bytes; !rest.empty(); rest.remove_prefix(pictures.back().size()))
        pictures.push_back(rest.substr(0, jpegLength(rest).value()));

    std::vector<double> playing, decoding;
    for (int round = 0; round < rounds; ++round) {
        const Ref<MovieRect> movie =
            create<MovieRect>({.filename = sampleMovie, .width = 576, .height = 768, .loop = true});
        const double start = processorTime();
        for (const std::string_view picture : pictures) decodeRaw(picture).value();
        const double decoded = processorTime();
        movie->play();
        for (int i = 0; i < ticks; ++i) engine.tick();
        playing.push_back((processorTime() - decoded) / ticks);
        decoding.push_back((decoded - start) / ticks);
        movie->removeSelf();
    }
    report("a tick of a playing movie / bare decoding", median(playing), median(decoding), "ms",
           "at most 1.30");
}

}  // namespace

int main() {
    const std::filesystem::path home =
        std::filesystem::temp_directory_path() / ("ruxi-movie-bench-" + std::to_string(getpid()));
    {
        Engine engine({.headless = true, .home = home, .seed = 1});
        measurePlaying(engine);
    }
    std::filesystem::remove_all(home);
}
