/*
 * Makes its three showers of ribbons ahead and, at a start, lets timers release them at delays of
 * 0, 200 and 400, each with its sound.
 */
#include "app/animations/color_salute.h"

#include "lib/media/sound_list.h"

namespace ruxi::animations {

namespace {

constexpr int ribbonsOfShower = 100;
constexpr double showerInterval = 200;

}  // namespace

void ColorSalute::build() {
    name = "color_salute";
    for (Ref<Floating>& shower : showers_)
        shower = createIn<Floating>(*this, "assets/images/scene/game/win/ribbon", ribbonsOfShower);
}

void ColorSalute::onStart() {
    double delay = 0;
    for (const Ref<Floating>& shower : showers_) {
        // The callback's own copy of the reference keeps the shower alive until then.
        addTimer(delay, [shower] {
            SoundLoader.play("fruit_machine_salute");
            shower->start();
        });
        delay += showerInterval;
    }
}

}  // namespace ruxi::animations
