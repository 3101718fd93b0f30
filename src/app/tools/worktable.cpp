#include "app/tools/worktable.h"

#include <algorithm>

#include "app/tools/attachment_manager.h"
#include "app/tools/brush_size.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/component/button.h"

namespace ruxi {

namespace {

constexpr const char* tabsFolder = "assets/images/scene/draw/tabs/";
const std::string pictures = std::string(tabsFolder) + "images/";
constexpr double startSize[] = {0.35, 0.6};  // where the size slider stands for each crayon

Ref<Slider> createSlider(Group& place, const std::string& name, const std::string& knob) {
    const Ref<Slider> slider = createIn<Slider>(place, {.top = pictures + knob,
                                                        .bottom = pictures + "bottom.png",
                                                        .isHorizontal = true,
                                                        .touchRange = {100, 100}});
    slider->top->name = name;
    return slider;
}

}  // namespace

Bounds Worktable::drawingBounds() {
    constexpr double overlap = 12;
    Bounds area = screen().bounds();
    area.yMax -= recordedSize(pictures + "cardboard.png").value().height - overlap;
    return area;
}

void Worktable::build() {
    makeTray();
    makeSliders();
    makeTabs(brushTabs_, "group/tags", "icon-");
    makeTabs(stickerTabs_, "group/attachments", "paster-");
    makePickers();
    prepareToDraw(Crayon::outline);
    page_.slider->setSliderValue(startSize[0]);
}

void Worktable::onRemove() {
    page_.slider = nullptr;
    wheelMgr_ = nullptr;
}

void Worktable::makeTray() {
    view_ = createIn<LayoutNode>(*this, std::string(tabsFolder) + "layout.json");
    view_->centering();
    view_->x = screen().CX;
    view_->y += screen().B - view_->contentBounds().yMax;
    shownY_ = view_->y;
    slide_.emplace(view_, page_.context().transMgr);
    // On a wide screen the cardboard reaches from edge to edge too.
    for (const char* sheet : {"group/cardboard", "group/paper"}) {
        const Ref<DisplayObject> object = view_->getChild(sheet);
        object->setWidth(std::max(object->width(), screen().RW));
    }
    // The tabs stay at its left edge, the sliders at the right one.
    const double spread = std::max(0.0, (screen().RW - screen().W) / 2);
    for (const char* row : {"group/tags", "group/attachments"}) view_->getChild(row)->x -= spread;
    view_->getChild("group/size")->x += spread;
}

void Worktable::makeSliders() {
    const Ref<Group> place = view_->getChild("group/size/slider").as<Group>();
    page_.slider = createSlider(*place, "size", "top.png");
    attachmentMgr_ =
        createIn<AttachmentManager>(*this, page_.context(), *canvasLayer_, [this] { page_.quickSave(); });
    sliderMgr_.emplace(page_.context().transMgr, createSlider(*place, "scale", "top-2.png"),
                       [this] { (wheelMgr_ ? wheelMgr_ : attachmentMgr_)->finishChange(); });

    brushPreview_ = createIn<BrushPreviewLayout>(*this, canvasLayer_->brush());
    brushPreview_->alpha = 0;
    const auto fadeBubble = [this](double alpha) {
        page_.context().transMgr.add(brushPreview_, {.time = 200, .alpha = alpha});
    };
    page_.slider->onPress.add([fadeBubble](Slider&) { fadeBubble(1); });
    page_.slider->onRelease.add([fadeBubble](Slider&) { fadeBubble(0); });
    page_.slider->onMove.add([this](Slider&) { resizeBrush(); });
}

void Worktable::resizeBrush() {
    const bool isOutline = canvasLayer_->isDrawingOutline();
    canvasLayer_->setBrushSizeScale(brushSizeScale(page_.slider->value(), isOutline));
    brushPreview_->update(*page_.slider->top);
}

void Worktable::makeTabs(Tabs& tabs, const std::string& row, const std::string& icon) {
    tabs.row = view_->getChild(row).as<Group>();
    for (const Ref<DisplayObject>& child : tabs.row->children()) {
        const int index = static_cast<int>(tabs.buttons.size());
        const Ref<Group> button = child.as<Group>();
        button->name = icon + std::to_string(index + 1);
        for (const char* paper : {"paper-2.png", "paper-1.png"}) {
            const Ref<Group> look = createIn<Group>(*button);
            createIn<Image>(*look, pictures + paper);
            createIn<Image>(*look, pictures + button->name + ".png");
        }
        component::get<component::Button>(*button)->onPress.add(
            [this, &tabs, index](TouchEvent&) { pressTab(tabs, index); });
        tabs.buttons.push_back(button);
    }
}

void Worktable::Tabs::select(int index) {
    current = index;
    for (int i = 0; i < static_cast<int>(buttons.size()); ++i) {
        buttons[i]->child(0)->isVisible = i != index;
        buttons[i]->child(1)->isVisible = i == index;
    }
}

void Worktable::makePickers() {
    constexpr double delay = 500, time = 1000;  // each row shows how long it is
    const Ref<Group> crayons = view_->getChild("group/draw").as<Group>();
    for (const Crayon crayon : {Crayon::outline, Crayon::color}) {
        const Ref<ColorPicker> picker = createIn<ColorPicker>(
            *crayons, *canvasLayer_, crayon, std::vector{colors()[static_cast<int>(crayon)]});
        picker->onSelect.add([this] { resizeBrush(); });
        picker->roll(delay, time, RollDirection::left);
        colorPickers_.push_back(picker);
    }
    const Ref<Group> stickers = view_->getChild("group/attach").as<Group>();
    for (const char* set : {"deco", "mix", "character", "letter"}) {
        const Ref<AttachmentPicker> picker =
            createIn<AttachmentPicker>(*stickers, page_, *attachmentMgr_, *sliderMgr_, set);
        picker->roll(delay, time, RollDirection::right);
        stickerRows_.push_back({picker, makeColors(set, *picker)});
    }
}

Ref<ColorPannel> Worktable::makeColors(const std::string& set, AttachmentPicker& picker) {
    if (picker.colors().empty()) return nullptr;
    const Ref<ColorPannel> colors = createIn<ColorPannel>(*this, page_.context(), set, picker.colors());
    colors->setColor(picker.currentColor());
    colors->onSelect.add([&picker](const std::string& color) { picker.setColor(color); });
    return colors;
}

// --- What is chosen

void Worktable::setMode(Mode mode) {
    mode_ = mode;
    wheelMgr_ = nullptr;
    const bool isDrawing = mode == Mode::draw, isAttaching = mode == Mode::attach;
    brushTabs_.row->isVisible = isDrawing;
    view_->getChild("group/draw")->isVisible = isDrawing;
    page_.slider->isVisible = isDrawing;
    stickerTabs_.row->isVisible = isAttaching;
    view_->getChild("group/attach")->isVisible = isAttaching;
    if (isAttaching) return;
    showColors(false);
    attachmentMgr_->hide();
    sliderMgr_->prepareToDraw();
}

void Worktable::pressTab(Tabs& tabs, int index) {
    page_.context().sndMgr.tap();
    if (index == tabs.current) return;
    if (&tabs == &brushTabs_) {
        selectBrush(index);
        page_.slider->setSliderValue(startSize[index]);
    } else {
        selectStickers(index);
    }
    onSelectTab.emit(mode_, index);
}

void Worktable::selectBrush(int index) {
    brushTabs_.select(index);
    for (int i = 0; i < static_cast<int>(colorPickers_.size()); ++i) colorPickers_[i]->isVisible = i == index;
    canvasLayer_->setCurrentCanvas(index + 1);
    canvasLayer_->setDrawable(true);
    page_.slider->setSliderTopFill(Picture(pictures + (index == 0 ? "top.png" : "top-2.png")));
    colorPickers_[index]->resumeBrushStatus();
}

void Worktable::selectStickers(int index) {
    stickerTabs_.select(index);
    for (int i = 0; i < static_cast<int>(stickerRows_.size()); ++i)
        stickerRows_[i].picker->isVisible = i == index;
    stickerRows_[index].picker->prepareToShow();
    showColors(true);
}

void Worktable::showColors(bool areShown) {
    for (int i = 0; i < static_cast<int>(stickerRows_.size()); ++i) {
        const Ref<ColorPannel>& colors = stickerRows_[i].colors;
        if (!colors) continue;
        if (areShown && mode_ == Mode::attach && i == stickerTabs_.current)
            colors->show();
        else
            colors->hide();
    }
}

void Worktable::selectByIndex(Mode mode, std::optional<int> index) {
    const Tabs& tabs = mode == Mode::draw ? brushTabs_ : stickerTabs_;
    const int tab = index.value_or(tabs.current);
    if (tab < 0 || tab >= std::ssize(tabs.buttons))
        throw ProgramError("the tray has no tab " + std::to_string(tab));
    setMode(mode);
    if (mode == Mode::draw) return selectBrush(tab);
    selectStickers(tab);
    attachmentMgr_->checkActive();
    sliderMgr_->prepareToAttach(attachmentMgr_->topActiveObject());
}

void Worktable::prepareToDraw(std::optional<Crayon> crayon) {
    selectByIndex(Mode::draw, crayon ? std::optional(static_cast<int>(*crayon)) : std::nullopt);
}

void Worktable::prepareToAttach() {
    selectByIndex(Mode::attach);
}

void Worktable::prepareToFrame() {
    setMode(Mode::frame);
}

void Worktable::prepareToWheel(AttachmentManager& wheelMgr) {
    setMode(Mode::wheel);
    wheelMgr_ = &wheelMgr;
    wheelMgr.checkActive();
    sliderMgr_->prepareToWheel(wheelMgr.topActiveObject());
}

void Worktable::show() {
    slide_->in({.y = shownY_});
    showColors(true);
}

void Worktable::hide() {
    slide_->out({.y = shownY_ + view_->contentHeight()});
    showColors(false);
}

void Worktable::setTouchable(bool isTouchable) {
    if (isTouchable == !shield_) return;
    if (isTouchable) return std::exchange(shield_, nullptr)->removeSelf();
    const Bounds tray = *view_->localBounds();
    shield_ = createIn<Rect>(*view_, tray.centre().x, tray.centre().y, tray.width(), tray.height());
    shield_->isVisible = false;
    shield_->isHitTestable = true;
    blockTouches(*shield_);
}

void Worktable::setCanvasLayer(CanvasManager& layer) {
    layer.shareBrushOf(*canvasLayer_);
    canvasLayer_ = &layer;
    for (const Ref<ColorPicker>& picker : colorPickers_) picker->setCanvasLayer(layer);
    prepareToDraw(Crayon::outline);
}

void Worktable::prepareToDrawWheel(CanvasManager& layer) {
    setCanvasLayer(layer);
    page_.slider->isVisible = brushTabs_.buttons.front()->isVisible = false;
    homeIndex_ = parent()->indexOf(this);
    parent()->bringToFront(this);
}

void Worktable::onCloseDrawWheel(CanvasManager& layer) {
    setCanvasLayer(layer);
    brushTabs_.buttons.front()->isVisible = true;
    parent()->insert(homeIndex_, this);
}

void Worktable::adoptAttachments() {
    for (const Ref<Sticker>& sticker : canvasLayer_->attachments())
        stickerRows_.front().picker->makeDraggable(*sticker);
}

}  // namespace ruxi
