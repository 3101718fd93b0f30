/*
 * Shows the available textures as a row of round swatches, in one version for paints and one for
 * papers. The base class builds the bar and the cells, and a tap on a cell ends in the subclass's
 * select(). Paints report a choice on every tap and once while building; papers report only a
 * change, so their owner asks for the first one. Indexes refer to the filtered names_, not to
 * morphing::fillColors.
 */
#include "spare/free_morphing/texture_pickers.h"

#include <algorithm>

#include "app/courses/morphing_config.h"
#include "engine/display/text.h"
#include "lib/config/app.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/component/tap.h"

namespace ruxi::spare {

namespace {

constexpr double paintPitch = 200, paperPitch = 150, padding = 20;
constexpr double swatchSize = 132, rowHeight = 200, listY = 10;

// Names whose large texture is missing are left out, and the rest come without the "large/"
// prefix.
std::vector<std::string> availableTextures() {
    std::vector<std::string> names;
    for (const std::string_view name : morphing::fillColors)
        if (morphing::findTexture("large/" + std::string(name))) names.emplace_back(name);
    return names;
}

// A row that fits the screen stands still in its middle.
PickerViewOptions stripFor(double pitch) {
    // Ten papers need 10 * 150 + 40 = 1540. A screen 2000 wide shows them all without scrolling;
    // one 1200 wide gets a strip of 1200 that scrolls.
    const double length = availableTextures().size() * pitch + 2 * padding;
    return {.width = std::min(length, screen().RW),
            .height = rowHeight,
            .padding = {padding, padding},
            .scrollDisabled = length <= screen().RW,
            .dragDisabled = true};
}

}  // namespace

// The base class needs the number of cells before names_ exists, so the list is computed
// separately for each; both must agree, as cells look up their name by index.
TexturePicker::TexturePicker(double pitch, Callback<const std::string&> onPick)
    : PickerView(static_cast<int>(availableTextures().size()), stripFor(pitch)),
      names_(availableTextures()),
      onPick_(std::move(onPick)),
      pitch_(pitch) {}

void TexturePicker::build() {
    // The bar is created before the cells so that it lies behind them.
    const Ref<Image> bar = createIn<Image>(*this, "assets/psd/scene_draw/images/bgColorBar.png");
    bar->setWidth(screen().RW);
    blockTouches(*bar);
    PickerView::build();
    picker().y += listY;
    roll(500, 1000, RollDirection::right);
    translate(screen().CX, screen().B - bar->height() / 2);
}

Ref<DisplayObject> TexturePicker::onCellRender(int index) {
    // Cells are placed by their centre: at a pitch of 200, index 2 sits at 500.
    const Ref<Group> cell = create<Group>((index + 0.5) * pitch_, 0);
    cell->name = names_[index];
    const Ref<Rect> swatch = createIn<Rect>(*cell, 0, 0, swatchSize, swatchSize, swatchSize / 2);
    swatch->fill = Picture(morphing::getTexturePath("thumbnail/" + names_[index]));
    swatch->strokeWidth = 6;
    swatch->strokeColour = Colour::fromHex("4A2F3A");
    if (app().config.testMode)
        createIn<Text>(*cell, {.text = names_[index], .size = 20, .colour = {0, 0, 0, 1}});
    component::add<component::Tap>(*cell, {.onTapEnded = [this, index] { select(index); }});
    cells_.push_back(cell);
    return cell;
}

// --- Paints

PaintPicker::PaintPicker(Callback<const std::string&> onPick)
    : TexturePicker(paintPitch, std::move(onPick)) {}

void PaintPicker::build() {
    constexpr double markerScale = 1.1;
    name = "paints";
    TexturePicker::build();
    // Sharing the cells' parent makes the marker scroll with them. The cells exist only after the
    // base build, and there must be at least one.
    marker_ = createIn<Image>(*cells_.front()->parent(), "assets/images/scene/draw/brush_menu/selected.png");
    marker_->scale(markerScale, markerScale);
    const auto selected = std::ranges::find(names_, morphing::fillColors[morphing::selectedFill]);
    // The preset paint may have been filtered out, in which case the first one is taken. This call
    // already reports to onPick_, so the callback must be ready for it during the build.
    select(selected == names_.end() ? 0 : static_cast<int>(selected - names_.begin()));
}

void PaintPicker::select(int index) {
    const bool isFirst = names_[index] == morphing::fillColors.front();
    marker_->x = cells_[index]->x;
    marker_->setFillColor(Colour::fromHex(isFirst ? morphing::firstFillMarkerColor : "#ffffff"));
    onPick_(textureOf(index));
}

// --- Papers

PaperPicker::PaperPicker(Callback<const std::string&> onPick)
    : TexturePicker(paperPitch, std::move(onPick)) {}

void PaperPicker::build() {
    name = "papers";
    TexturePicker::build();
    // Taken after the base build has placed the row, as show() returns to it.
    restY_ = y;
}

void PaperPicker::select(int index) {
    // The exchange stores the new index and compares the old one, so tapping the current paper
    // again does nothing.
    if (std::exchange(current_, index) != index) onPick_(textureOf(index));
}

void PaperPicker::hide() {
    // Half the height would leave a centred row touching the screen's edge; the extra tenth clears
    // it. A row 200 high ends with its top 20 below the edge.
    slideTo(screen().B + 0.6 * contentHeight());
}

void PaperPicker::show() {
    slideTo(restY_);
}

void PaperPicker::slideTo(double y) {
    // Stops a slide under way, so that show() right after hide() isn't pulled both ways.
    transMgr_.cancelAll();
    transMgr_.add(this, {.time = 300, .y = y});
}

}  // namespace ruxi::spare
