#include "app/tools/attachment_picker.h"

#include <algorithm>

#include "app/tools/outline_group.h"
#include "engine/base/random.h"
#include "lib/config/app.h"
#include "lib/graphics/pictures.h"
#include "lib/storage/data_manager.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

constexpr const char* stickerFolder = "assets/images/scene/draw/export/pasters/";
constexpr const char* sheetFolder = "assets/images/sprite/pasters/";
constexpr double smallestCell = 120;  // for fingers

// The colours of a set, none for most.
std::vector<std::string> colorsOf(const std::string& set) {
    const std::optional<Json> table = Data.loadJson("assets/block_colors_info.json", Folder::resource);
    std::vector<std::string> colors;
    if (table && table->contains("pasters/" + set))
        for (const Json& color : table->at("pasters/" + set)) colors.push_back(color.at("name"));
    return colors;
}

// The row names the white signs: "abc_white_a". Those of one colour lack the word.
std::string inColor(std::string key, const std::string& color) {
    constexpr std::string_view white = "_white_";
    const std::size_t place = key.find(white);
    return place == std::string::npos ? key : key.replace(place, white.size(), "_" + color + "_");
}

constexpr double stickerRowPadding = 30;

// The colour cards lie over the end of the row.
double widthOfCards(bool hasColors) {
    return hasColors ? 132 : 0;
}

PickerViewOptions stripOptions(bool hasColors) {
    constexpr double height = 256;
    return {.width = screen().RW,
            .height = height,
            .padding = {stickerRowPadding, stickerRowPadding + widthOfCards(hasColors)},
            .draggable = true};
}

double rowScale() {
    return app().pf.isPhone ? 1.1 : 1;
}

// What each gap needs more, so that the row fills its tray, or that the visible part of a longer one ends in
// the middle of a sticker: then a child sees that more follow. The records begin with the row's last sticker.
double widerGap(const std::vector<LayoutRecord>& cells, bool hasColors) {
    constexpr double narrower = 10;  // at most
    if (cells.empty()) return 0;
    const double start = cells.back().x - cells.back().width / 2;
    const double end = start + (screen().RW - widthOfCards(hasColors) - stickerRowPadding) / rowScale();
    const double spare = end - stickerRowPadding / rowScale() - cells.front().x - cells.front().width / 2;
    if (spare >= 0) return spare / static_cast<double>(std::max<std::size_t>(cells.size() - 1, 1));
    double gap = 0;
    for (std::size_t before = 1; before < cells.size(); ++before)
        if (const double needed = (end - cells[cells.size() - 1 - before].x) / before; needed >= -narrower)
            gap = needed;
    return gap;
}

}  // namespace

AttachmentPicker::AttachmentPicker(ToolPage& page, AttachmentManager& attachmentMgr,
                                   SliderScaleManager& sliderMgr, const std::string& set)
    : AttachmentPicker(page, attachmentMgr, sliderMgr,
                       Set{set, colorsOf(set), createLayoutJson("assets/layout/pasters_" + set + ".json")}) {}

AttachmentPicker::AttachmentPicker(ToolPage& page, AttachmentManager& attachmentMgr,
                                   SliderScaleManager& sliderMgr, Set set)
    : StickerShelf(static_cast<int>(set.cells().size()), stripOptions(!set.colors.empty()), attachmentMgr),
      page_(page),
      sliderMgr_(sliderMgr),
      set_(std::move(set)),
      widerGap_(widerGap(set_.cells(), !set_.colors.empty())) {
    if (!set_.colors.empty()) currentColor_ = random().pick(set_.colors);
}

// --- Cells

Ref<DisplayObject> AttachmentPicker::onCellRender(int index) {
    const LayoutRecord& record = set_.cells()[index];
    const int before = static_cast<int>(set_.cells().size()) - 1 - index;
    const Ref<Group> cell(new Group(record.x + before * widerGap_, record.y));
    const double width = std::max(record.width, smallestCell);
    // The row begins with its picture.
    const double shift = before == 0 ? (width - record.width) / 2 : 0;
    const Ref<Rect> ground = createIn<Rect>(*cell, shift, 0, width, std::max(record.height, smallestCell));
    ground->isVisible = false;
    ground->isHitTestable = true;
    cells_.push_back(createIn<Rect>(*cell, 0, 0, record.width, record.height));
    cell->name = inColor(record.key, currentColor_);
    return cell;
}

void AttachmentPicker::onInsertContent(Group& content) {
    content.scale(rowScale(), rowScale());
    PickerView::onInsertContent(content);
}

void AttachmentPicker::prepareToShow() {
    if (!isFilled_) fillCells();
}

void AttachmentPicker::setColor(const std::string& color) {
    if (color == currentColor_ || std::ranges::count(set_.colors, color) == 0) return;
    currentColor_ = color;
    fillCells();
}

void AttachmentPicker::fillCells() {
    isFilled_ = true;
    std::vector<SheetInfo> sheets;
    const std::string path = sheetFolder + set_.name;
    for (const std::string& file :
         set_.colors.empty() ? std::vector<std::string>{path}
                             : std::vector<std::string>{path + "/" + currentColor_, path + "/normal"})
        if (const std::optional<SheetInfo> sheet = getSheetInfo(file)) sheets.push_back(*sheet);
    for (std::size_t i = 0; i < cells_.size(); ++i) {
        const std::string name = inColor(set_.cells()[i].key, currentColor_);
        cells_[i]->parent()->name = name;
        for (const SheetInfo& sheet : sheets)
            if (const auto frame = sheet.frameIndex.find(name); frame != sheet.frameIndex.end())
                cells_[i]->fill = sheet.sheet->picture(frame->second);
    }
}

// --- Pulling a sticker out, and moving it

Ref<Sticker> AttachmentPicker::newSticker(Group& parent, DisplayObject& cell) {
    return createIn<OutlineGroup>(parent, cell.name, stickerFolder + cell.name + ".png");
}

void AttachmentPicker::onDragBegan(DisplayObject& object, TouchEvent& event) {
    StickerShelf::onDragBegan(object, event);
    sliderMgr_.setCurrentScaleTarget(&object);
}

void AttachmentPicker::onDragMoved(DisplayObject& object, TouchEvent& event) {
    StickerShelf::onDragMoved(object, event);
    sliderMgr_.makeScaleSliderVisible(false);
}

void AttachmentPicker::onDragEnded(DisplayObject& object, TouchEvent& event) {
    const Ref<Sticker> sticker = Ref(&object).as<Sticker>();
    if (manager().isOverLayer(*sticker))
        sliderMgr_.setCurrentScaleTarget(sticker);
    else
        sliderMgr_.makeScaleSliderVisible(false);
    StickerShelf::onDragEnded(object, event);
}

}  // namespace ruxi
