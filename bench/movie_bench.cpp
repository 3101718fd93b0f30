// What playing a movie costs beside decoding its pictures.

#include "engine/app/engine.h"
#include "engine/draw/picture_codec.h"
#include "engine/files/file.h"
#include "measure.h"
#include "shown_stage.h"
#include "spare/movie/movie_rect.h"

namespace ruxi::movie_bench {

namespace {

const Bench bench("movie", [](const Options& options) {
    constexpr int ticks = 121;  // once through the movie, and its first picture again
    Engine engine(options);
    ShownStage window;
    const std::string bytes = readFile(spare::sampleMovie, Folder::resource).value();
    std::vector<std::string_view> pictures;
    // Cuts the file into its pictures: the body appends the one at the front of rest, then the
    // loop header drops as many bytes. The views point into bytes, which has to live as long as
    // they are decoded.
    for (std::string_view rest = bytes; !rest.empty(); rest.remove_prefix(pictures.back().size()))
        pictures.push_back(rest.substr(0, spare::jpegLength(rest).value()));

    // Each round has a movie of its own, made and first painted before the clock starts. It is
    // removed afterwards, so that it doesn't add to a later round.
    const auto play = [&] {
        const Ref<spare::MovieRect> movie = create<spare::MovieRect>(
            {.filename = spare::sampleMovie, .width = 576, .height = 768, .loop = true});
        window.paint();
        const double time = cost([&] {
            movie->play();
            for (int i = 0; i < ticks; ++i) {
                engine.tick();
                window.paint();
            }
        });
        movie->removeSelf();
        return time / ticks;
    };
    // Divided by ticks like play, not by the number of pictures, so that both figures are for one
    // tick and their ratio holds.
    const auto decode = [&] {
        return cost([&] {
                   for (const std::string_view picture : pictures) decodeRaw(picture).value();
               }) /
               ticks;
    };
    report("tick and picture of a playing movie / bare decoding", takeTurns(9, play, decode), "ms",
           atMost(3.5));
});

}  // namespace

}  // namespace ruxi::movie_bench
