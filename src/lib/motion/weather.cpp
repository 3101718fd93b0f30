/*
 * Draws rain with lightning, and snow, as pictures that are moved a little on every frame. build()
 * makes the pictures, and setState() subscribes step() only while the weather is shown and not
 * frozen. Neither kind makes new drops while it runs: a raindrop goes back to its own start, and a
 * flake that leaves the field comes in at the other end. Rain also fades a flash and fires bolts
 * by chance.
 */
#include "lib/motion/weather.h"

#include "engine/base/random.h"
#include "engine/time/frames.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

const std::string scenePictures = "assets/images/scene/";

constexpr Vec2 rainStep{-8.75, 50.4};
constexpr int ticksPerBolt = 500, ticksPerFlash = 180;  // on average
// A bolt's flash is gone after about 10 ticks, 0.3 / 0.03, and the brightest one after 25.
constexpr double boltFlash = 0.3, brightestFlash = 0.75, flashDecay = 0.03;
constexpr double margin = 100;  // drops begin this far outside the screen

double wholeBetween(double low, double high) {
    // The casts cut off fractions towards 0, so the limits are whole numbers as well.
    return random().whole(static_cast<int>(low), static_cast<int>(high));
}

bool oneIn(int count) {
    return random().whole(1, count) == 1;
}

ParticleType boltType() {
    return {
        .imagePath = {scenePictures + "particle/lightning3.png", scenePictures + "particle/lightning1.png",
                      scenePictures + "particle/lightning2.png"},
        .imageWidth = 64,
        .imageHeight = 128,
        .yReference = 0,
        .colorStart = {0.86, 0.86, 1},
        .blendMode = BlendMode::add,
        .directionVariation = 45,
        .useEmitterRotation = false,
        .scaleStart = 1.5,
        .scaleInSpeed = 0.5,
        .alphaStart = 0.5,
        .alphaVariation = 0.25,
        .fadeInSpeed = 6,
        .fadeOutSpeed = -1.25,
        .lifeTime = 3000};
}

Bounds aroundScreen() {
    const Screen area = screen();
    return {area.L - margin, area.T - margin, area.R + margin, area.B + margin};
}

// A flake that lies wholly outside low..high goes to the other end, a little inside.
double wrapped(double middle, double radius, double low, double high) {
    // The 4 sets the flake's edge just inside the other end, so that it is not sent back at once.
    // In a field from 0 to 100, a flake of radius 5 at 106 goes to 10, and one at -6 goes to 90.
    const double way = high - low - 4;
    if (middle - radius > high) return middle - way;
    return middle + radius < low ? middle + way : middle;
}

}  // namespace

void Weather::build() {
    // Must come first: Rain's step() and onRunning() use the flash and the emitter that are made
    // here.
    createDrops();
    resume();
}

void Weather::setState(bool isShown, bool isFrozen) {
    if (isRemoved()) return;
    isVisible = isShown;
    isFrozen_ = isFrozen;
    const bool isRunning = isShown && !isFrozen;
    // Only a real change goes on, so repeated calls neither subscribe twice nor call onRunning()
    // again. Weather that is shown but frozen stays visible and stands still.
    if (isRunning == everyTick_.isActive()) return;
    everyTick_.reset();
    if (isRunning) everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { step(); }, this);
    onRunning(isRunning);
}

// --- Rain

void Rain::createDrops() {
    name = "rain";
    const Screen area = screen();
    for (int i = 0; i < options_.count; ++i) {
        const Vec2 start{wholeBetween(area.L, area.RW), wholeBetween(area.T - margin, area.B - margin)};
        const Ref<Image> streak =
            createIn<Image>(*this, scenePictures + "game/raindrop.png", start.x, start.y);
        streak->name = "rainDrop";
        streak->setSize(options_.width, options_.length);
        streak->alpha = options_.alpha;
        streak->rotation = radians(options_.angle) + 4;
        // The start is kept because step() sends the drop back to exactly this place, which keeps
        // the drops as spread out as they are now.
        streaks_.push_back({streak, start});
    }
    createLightning();
}

void Rain::createLightning() {
    const Screen area = screen();
    flash_ = createIn<Image>(*this, scenePictures + "particle/flash2.png", area.L, area.T);
    flash_->name = "flash";
    flash_->anchorX = flash_->anchorY = 0;
    // Reaches as far beyond the right and bottom as beyond the left and top. With L at -50 and W
    // at 1000 the width is 1100, from -50 to 1050.
    flash_->setSize(area.W - 2 * area.L, area.H - 2 * area.T);
    flash_->fill.blendMode = BlendMode::add;
    flash_->alpha = 0;

    bolts_ = createIn<Emitter>(*this, {.x = area.W * 0.5, .y = area.H * 0.1, .rotation = 180});
    bolts_->name = "lightning";
    // Points at the type that the emitter uses, so that stepLightning() can change the size of the
    // next bolt. It must not be used once the emitter is gone.
    bolt_ = &bolts_->attach({.type = boltType(), .rate = 1, .duration = 1000}).type;
}

void Rain::step() {
    const double floor = screen().RH - options_.floor;
    for (const auto& [image, start] : streaks_) {
        // The test comes before the move, so a drop may pass the floor for one tick: with the
        // floor at 768, one at 750 is drawn at 800.4 and then returns to its start.
        const Vec2 place = image->y < floor ? Vec2{image->x, image->y} + rainStep : start;
        image->x = place.x;
        image->y = place.y;
    }
    stepLightning();
}

void Rain::stepLightning() {
    if (oneIn(ticksPerBolt)) {
        // Place and size are set before startOnce(), so that they hold for this bolt.
        bolts_->x = wholeBetween(1, screen().W);
        bolts_->y = wholeBetween(0, 30);
        bolt_->scaleStart = random().between(1, 1.5);
        bolts_->startOnce();
        flash_->alpha = boltFlash;
    }
    // A flash without a bolt. If both fall on one tick, this brightness replaces the bolt's.
    if (oneIn(ticksPerFlash)) flash_->alpha = random().between(0, brightestFlash);
    // All the way to 0, where the screen-wide picture costs nothing.
    flash_->alpha = std::max(0.0, flash_->alpha - flashDecay);
}

void Rain::onRunning(bool isRunning) {
    // step() does the fading and does not run while the weather is stopped, so a flash left on
    // would stay.
    flash_->alpha = 0;
    isRunning ? bolts_->start() : bolts_->stop();
}

// --- Snow

Snow::Snow(SnowOptions options) : options_(options), field_(options.field.value_or(aroundScreen())) {}

void Snow::createDrops() {
    name = "snow";
    // From 0.01 to 1, in steps of a hundredth.
    const auto share = [] { return random().whole(1, 100) * 0.01; };
    for (int i = 0; i < options_.count; ++i) {
        // The field is given in screen coordinates, but a picture's place is in those of this
        // group.
        const Vec2 place =
            contentToLocal({field_.xMin + share() * field_.width(), field_.yMin + share() * field_.height()});
        const Ref<Image> flake =
            createIn<Image>(*this, scenePictures + "game/snowflake.png", place.x, place.y);
        const double size = random().whole(4, 20);
        flake->setSize(size, size);
        flake->alpha = options_.alpha;
        // The speed is from 2 to 4 units a tick.
        flakes_.push_back({flake, random().whole(50, 100) * 0.04});
    }
}

void Snow::step() {
    // Flakes fall and wrap in screen coordinates and are then put back into the group's, so they
    // fall straight down however the group is turned or scaled. That needs an inverse, so the
    // group's scale must not be 0.
    const Transform toScreen = contentTransform(), fromScreen = toScreen.inverse();
    // The determinant is the factor for areas, so its root is the one for lengths. A group scaled
    // by 2 has 4 and a zoom of 2, and a flake 10 wide gets a radius of 10. Mirroring makes it
    // negative, hence the abs.
    const double zoom = std::sqrt(std::abs(toScreen.determinant()));
    for (const auto& [image, speed] : flakes_) {
        const Vec2 fallen = toScreen.apply(Vec2{image->x, image->y}) + Vec2{0, speed};
        const double radius = image->width() * zoom / 2;
        const Vec2 place = fromScreen.apply(Vec2{wrapped(fallen.x, radius, field_.xMin, field_.xMax),
                                                 wrapped(fallen.y, radius, field_.yMin, field_.yMax)});
        image->x = place.x;
        image->y = place.y;
    }
}

}  // namespace ruxi
