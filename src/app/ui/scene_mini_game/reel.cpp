#include "app/ui/scene_mini_game/reel.h"

#include <cmath>

#include "engine/display/shape.h"

namespace ruxi::mini_game {

namespace {
constexpr double scrollSpeedMax = 50;  // units a tick
}

void Reel::build() {
    name = "reel";
    const double cellHeight = options_.cellSize.y, halfWindow = visibleCells * cellHeight / 2;
    // A short list is repeated: a strip has to fill the window, or a gap would pass by.
    const int variantCount = static_cast<int>(options_.variants.size());
    const int cellCount = (visibleCells + variantCount - 1) / variantCount * variantCount;
    addStrip(-halfWindow, cellCount);
    addStrip(-halfWindow + cellCount * cellHeight, cellCount);

    const Span window{localToContent({0, -halfWindow}).y, localToContent({0, halfWindow}).y};
    scroller_ = component::add<component::EndlessMoving>(
        *this, {.direction = Direction::vertical, .offset = 0, .limit = window});
    scroller_->disable();
}

void Reel::addStrip(double top, int cellCount) {
    const Vec2 size = options_.cellSize;
    const Ref<Group> strip = createIn<Group>(*this, 0, top);
    for (int i = 0; i < cellCount; ++i) {
        const Ref<Group> cell = createIn<Group>(*strip, 0, (i + 0.5) * size.y);
        cell->name = options_.variants[i % options_.variants.size()];
        // Strips are joined by their bounds, so every cell needs its full size.
        createIn<Rect>(*cell, 0, 0, size.x, size.y)->isVisible = false;
        options_.cellRender(*cell, cell->name);
    }
}

void Reel::spin(double spinUpTime) {
    scroller_->enable();
    transMgr_.add(this, {.time = spinUpTime, .values = {{&scroller_->speed, scrollSpeedMax, scroller_}}});
}

void Reel::stop(Callback<> onSettled) {
    scroller_->speed = 0;
    transMgr_.add(this, {.time = 500,
                         .delay = 10,
                         .transition = Easing::outElastic,
                         .y = y - offsetOf(middleCell()),
                         .onComplete = [this, onSettled = std::move(onSettled)] {
                             scroller_->disable();
                             onSettled();
                         }});
}

const DisplayObject& Reel::middleCell() const {
    const DisplayObject* nearest = nullptr;
    for (const Ref<DisplayObject>& strip : children())
        for (const Ref<DisplayObject>& cell : strip.as<Group>()->children())
            if (!nearest || std::abs(offsetOf(*cell)) < std::abs(offsetOf(*nearest))) nearest = cell.get();
    return *nearest;
}

// How far a cell lies below the middle of the window.
double Reel::offsetOf(const DisplayObject& cell) const {
    return y + cell.parent()->y + cell.y;
}

}  // namespace ruxi::mini_game
