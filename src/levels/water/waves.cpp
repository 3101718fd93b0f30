/*
 * Lays two rows of equal strips side by side and slides them each tick, carrying the strip that
 * passes the row's end over to the other side. build() fixes the end positions that shift()
 * compares with, so it must run before flow().
 */
#include "levels/water/waves.h"

#include "engine/display/image.h"
#include "lib/system/screen.h"

namespace ruxi::levels {

namespace {

constexpr double pictureWidth = 993;
constexpr double backSpeed = 3, frontSpeed = 6;  // units a tick

}  // namespace

void Waves::build() {
    stripWidth_ = pictureWidth * std::abs(options_.scale.x);
    back_ = addRow("assets/images/scene/game/road-31.png");
    front_ = addRow("assets/images/scene/game/road-30.png");
    // With three strips these are 1.5 strip widths either side of place.x. At least one strip is
    // needed, as an empty deque has no front or back.
    left_ = back_.front()->x - stripWidth_ / 2;
    right_ = back_.back()->x + stripWidth_ / 2;
    // The row may trail by up to a strip upstream, so the area grows on that side.
    area_ = *localBounds();
    (options_.direction > 0 ? area_.xMin : area_.xMax) -= options_.direction * stripWidth_;
}

Waves::Row Waves::addRow(const char* picture) {
    Row row;
    for (int i = 0; i < options_.count; ++i) {
        row.push_back(
            createIn<Image>(*this, picture, options_.place.x + (i - 1) * stripWidth_, options_.place.y));
        row.back()->scale(options_.scale.x, options_.scale.y);
    }
    return row;
}

void Waves::flow() {
    if (options_.direction == 0 || !contentTransform().apply(area_).meets(screen().bounds())) return;
    shift(back_, backSpeed);
    shift(front_, frontSpeed);
}

void Waves::shift(Row& row, double speed) {
    for (const Ref<DisplayObject>& strip : row) strip->x += speed * options_.direction;
    if (options_.direction < 0 && row.front()->x - stripWidth_ / 2 < left_) {
        row.front()->x = row.back()->x + stripWidth_;
        std::ranges::rotate(row, row.begin() + 1);
    } else if (options_.direction > 0 && row.back()->x + stripWidth_ / 2 > right_) {
        row.back()->x = row.front()->x - stripWidth_;
        std::ranges::rotate(row, row.end() - 1);
    }
}

}  // namespace ruxi::levels
