/*
 * Holds a text's options and measured size, and a picture of it that is made only when it is
 * painted. New wording or another font size is measured at once and drops the picture's texture.
 * draw() first has prepare() keep or renew the picture for the scale on screen, then places and
 * tints it; it may read drawn_ only after that call, which fills it.
 */
#include "engine/display/text.h"

#include <algorithm>
#include <cmath>

#include "engine/device/viewport.h"
#include "engine/display/text_layout.h"
#include "engine/draw/painter.h"
#include "engine/time/clock.h"

namespace ruxi {

namespace {

// Two different scales within this time, in ms, are a text that grows or shrinks.
constexpr double motionTime = 100;
constexpr double mostTextPixels = 4096;

bool isNearly(double a, double b) {
    return std::abs(a - b) <= 1e-4 * b;
}

}  // namespace

Text::Text(TextOptions options) : options_(std::move(options)) {
    x = options_.x;
    y = options_.y;
    measure();
}

void Text::measure() {
    const TextLayout layout(options_);
    width_ = layout.width();
    height_ = layout.height();
    // Only the texture goes: prepare() then draws anew at the scale asked for, not at the raised
    // scale that a first picture gets.
    if (drawn_) drawn_->texture = nullptr;
}

void Text::setText(std::string text) {
    if (text == options_.text) return;
    options_.text = std::move(text);
    measure();
}

void Text::setFontSize(double size) {
    if (size == options_.size) return;
    options_.size = size;
    measure();
}

void Text::setFillColor(const Colour& colour) {
    // Alpha is left out, as it is applied in painting; so is the colour itself unless emoji forced
    // it into the picture.
    const bool isSameTint =
        colour.r == options_.colour.r && colour.g == options_.colour.g && colour.b == options_.colour.b;
    options_.colour = colour;
    if (!isSameTint && drawn_ && drawn_->hasEmoji) drawn_->texture = nullptr;
}

// Sees to a picture of the text that looks good at this scale. While the scale
// is changing an older one serves; a text that first appears small will mostly
// grow.
void Text::prepare(double scale) {
    const double now = engineTime();
    if (drawn_) {
        const bool isMoving = now - drawn_->shownTime < motionTime && !isNearly(drawn_->shownScale, scale);
        drawn_->shownScale = scale;
        drawn_->shownTime = now;
        // A picture made for scale 1 serves a growing text up to 1.25 and a shrinking one all the
        // way down. Once the scale rests, isMoving is false and a sharp picture follows.
        const bool isGood = isNearly(drawn_->scale, scale) || (isMoving && scale < drawn_->scale * 1.25);
        if (drawn_->texture && isGood) return;
    }
    const double shownScale = scale;
    if (!drawn_) scale = std::max(scale, viewport().scale);
    const TextLayout layout(options_);
    const double possible =
        std::min(scale, mostTextPixels / std::max({layout.width(), layout.height(), 1.0}));
    TextPixels pixels = layout.draw(possible, Colour());
    if (pixels.hasEmoji) {
        pixels = layout.draw(possible, {options_.colour.r, options_.colour.g, options_.colour.b, 1});
        pixels.hasEmoji = true;
    }
    // Keeps the scale asked for, not the possible one: a text held back by mostTextPixels would
    // otherwise never look good and be drawn anew every frame.
    drawn_ = Drawn{textureFromPixels(pixels.width, pixels.height, std::move(pixels.rgba)),
                   pixels.area,
                   scale,
                   pixels.hasEmoji,
                   shownScale,
                   now};
}

void Text::draw(Painter& painter) {
    const Transform& frame = painter.frame();
    if (options_.text.empty() || options_.colour.a * painter.alpha() <= 0 || frame.determinant() == 0) return;
    prepare(std::max(std::hypot(frame.a, frame.b), std::hypot(frame.c, frame.d)));

    const Bounds lines = anchoredBox(width_, height_);
    Vec2 corner{lines.xMin + drawn_->area.xMin, lines.yMin + drawn_->area.yMin};
    const bool isUpright =
        frame.b == 0 && frame.c == 0 && isNearly(frame.a, drawn_->scale) && isNearly(frame.d, drawn_->scale);
    if (isUpright) {
        // On whole pixels, or every letter would be blurred.
        const Vec2 place = frame.apply(corner);
        // At scale 2 a corner at pixel 10.6 goes to 11, which is 0.2 units further.
        corner = frame.inverse().apply(Vec2{roundHalfUp(place.x), roundHalfUp(place.y)});
    }
    Colour tint = options_.colour;
    if (drawn_->hasEmoji) tint = {1, 1, 1, tint.a};
    painter.box(Picture(drawn_->texture), tint,
                {corner.x, corner.y, corner.x + drawn_->area.width(), corner.y + drawn_->area.height()});
}

}  // namespace ruxi
