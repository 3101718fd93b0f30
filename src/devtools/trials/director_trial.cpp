/*
 * Runs one director at a time on the stage skeleton and steers it from controls. begin() replaces
 * the director, so the controls reach it through the member at each tap and keep no reference of
 * their own.
 */
#include "devtools/trials/director_trial.h"

#include "lib/system/screen.h"

namespace ruxi::devtools {

void DirectorTrial::init(const std::any&) {
    backdrop().fill = Colour::fromHex("#9BD6F2");
    begin({});
    addControl("again", [this] { begin({}); });
    addControl("cut out", [this] {
        const Cutout fir{.isAcurrateCut = true, .textureFile = "large/img_400", .wh = {400, 640}};
        begin(CutoutData{.dict = {{"fir", fir}}});
    });
    addControl("rain", [this] {
        // Before the first rain there may be no such weather, which counts as off: the first tap
        // starts it, the next stops it.
        const Ref<Weather> rain = director_->weather("rain");
        director_->direct({rain && rain->isVisible ? "weather_rain,off" : "weather_rain"});
    });
    addControl("pause", [this] { director_->pause(); });
    addControl("resume", [this] { director_->resume(); });
}

void DirectorTrial::begin(std::optional<CutoutData> cutouts) {
    // On the first call there is no director to remove.
    if (director_) director_->removeSelf();
    director_ = create<spare::SpineDirector>(
        "stage",
        spare::DirectorOptions{.cameraView = createIn<Group>(layer()), .cutoffData = std::move(cutouts)});
    director_->camera().setPosition({screen().CX, screen().B - 900});
    director_->play(0, "stroll",
                    {.onEvent = [this](TrackEntry&, const Event& event) { showLine(event.name); }});
}

}  // namespace ruxi::devtools
