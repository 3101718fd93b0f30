/*
 * Assigns recorded strokes to the bones of a character, with a row of buttons to choose the bone
 * that gets the next ones. Records come from the canvases through endStep and recordAll and are
 * filed by layer under the bone at currentIndex_. getData turns them into indices into the canvas
 * recordings, and edit rebuilds the same state from such indices. Changing the bone records
 * pending strokes first, so they stay with the bone they were drawn for.
 */
#include "devtools/recorder/bone_buttons.h"

#include "lib/graphics/display.h"
#include "lib/start/debug_overlay.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"

namespace ruxi::recorder {

namespace {

constexpr Vec2 buttonSize{100, 128};
constexpr double cornerRoom = 230;  // for the step buttons
constexpr Colour selectedFill{0, 0, 0.7}, emptyFill{0.7, 0.7, 0.7}, recordedFill{0.4, 0.4, 0.4};
constexpr double selectedAlpha = 0.4, waitingAlpha = 0.05, frameTime = 300;

}  // namespace

// Puts the steps of all layers into one list, so the box spans everything drawn for the bone.
// Callers take a missing result as nothing to zoom to and nothing to save.
std::optional<Bounds> DrawingWheelButtons::Bone::bounds() const {
    StrokeSteps steps;
    for (const Layer layer : layers)
        for (const Record& record : records[layer])
            for (const Ref<CanvasStroke>& stroke : *record) steps.push_back(stroke->step);
    return boundsOf({steps});
}

DrawingWheelButtons::DrawingWheelButtons(CanvasManager& canvasLayer, const SpineRole& role,
                                         const std::vector<std::string>& bones)
    : canvasLayer_(canvasLayer) {
    for (const std::string& boneName : bones) {
        Bone bone{boneName, role.getTargetParts(boneName)};
        // Parts without width show nothing to trace. A bone left without parts gets no button, so
        // an index into list_ may differ from one into bones: if the second of three is dropped,
        // the third has index 1.
        std::erase_if(bone.parts, [](const Ref<DisplayObject>& part) { return part->contentWidth() == 0; });
        if (bone.parts.empty()) continue;
        // Starts from a real part, so that the union holds no area outside the parts.
        bone.partsBox = bone.parts.front()->contentBounds();
        for (const Ref<DisplayObject>& part : bone.parts)
            bone.partsBox = bone.partsBox.united(part->contentBounds());
        list_.push_back(std::move(bone));
    }
    // Other methods index list_ without a check and rely on its having an entry.
    if (list_.empty()) throw ProgramError("the character has no bone to draw");
}

void DrawingWheelButtons::build() {
    name = "bones";
    for (int index = 0; index < std::ssize(list_); ++index) addButton(index);
    // The buttons must be in place before this, because the row is fitted as a whole. Its width is
    // the screen's less 460, which is cornerRoom on both sides.
    zoomObject(*this, {screen().RW - 2 * cornerRoom, buttonSize.y}, ZoomMode::clampToWidth);
    translate(screen().CX, screen().T + buttonSize.y / 2);
    updateLooks();
}

void DrawingWheelButtons::addButton(int index) {
    Bone& bone = list_[index];
    // Centres the row on 0: four buttons lie at -150, -50, 50 and 150. Dividing by 2.0 keeps the
    // half for an odd number.
    const Ref<Group> button = createIn<Group>(*this, (index + 0.5 - list_.size() / 2.0) * buttonSize.x, 0);
    button->name = bone.name;
    bone.button = createIn<Rect>(*button, 0, 0, buttonSize.x, buttonSize.y);
    bone.button->strokeWidth = 3;
    bone.label = createIn<Text>(*button, {.text = bone.name, .size = 30});
    zoomObject(*bone.label, buttonSize * 0.92, ZoomMode::clamp);
    component::add<component::Button>(*button, {.onRelease = [this, index] {
        setCurrentWheel(index);
        checkCanGoToNextStep();
    }});
}

void DrawingWheelButtons::setCurrentWheel(int index) {
    // Must come before currentIndex_ changes, or the pending strokes would be filed under the
    // newly chosen bone.
    recordAll();
    currentIndex_ = index;
    updateLooks();
    // A bone with nothing recorded leaves the display range as it is.
    if (const std::optional<Bounds> box = list_[index].bounds()) rangeDisplay(*box, frameTime);
}

void DrawingWheelButtons::setCurrentPart(const std::string& boneName) {
    const auto found = std::ranges::find(list_, boneName, &Bone::name);
    // An unknown name leaves the selection unchanged.
    if (found != list_.end()) setCurrentWheel(static_cast<int>(found - list_.begin()));
}

void DrawingWheelButtons::updateLooks() {
    for (const Bone& bone : list_) {
        const bool isSelected = &bone == &list_[currentIndex_];
        bone.button->setFillColor(isSelected ? selectedFill : bone.isEmpty() ? emptyFill : recordedFill);
        bone.label->setFillColor(!isSelected && bone.isEmpty() ? Colour{0, 0, 0} : Colour{1, 1, 1});
        for (const Ref<DisplayObject>& part : bone.parts) {
            // The selected bone shows its parts most clearly. Others stay faintly visible while
            // they are empty and vanish once they have a record.
            part->isVisible = isSelected || bone.isEmpty();
            part->alpha = isSelected ? selectedAlpha : waitingAlpha;
        }
    }
}

void DrawingWheelButtons::addCurrentData(Layer layer, const Record& record) {
    // A canvas without new strokes gives no record, so recordAll can ask all layers without
    // checking them first.
    if (!record) return;
    list_[currentIndex_].records[layer].push_back(record);
    checkCanGoToNextStep();
}

void DrawingWheelButtons::recordAll() {
    for (const Layer layer : layers) addCurrentData(layer, canvasLayer_.getTargetCanvas(layer).record());
}

void DrawingWheelButtons::endStep() {
    addCurrentData(canvasLayer_.getCurrentCanvasType(), canvasLayer_.getCurrentCanvas().record());
}

// Strokes not yet recorded are undone on the canvas alone. After those, the latest record of the
// current bone and layer goes as a whole, from the canvas and from the list. The canvas comes
// first, because the lookup needs the record that pop_back removes.
void DrawingWheelButtons::undoStep() {
    RecordCanvas& canvas = canvasLayer_.getCurrentCanvas();
    std::vector<Record>& records = list_[currentIndex_].records[canvasLayer_.getCurrentCanvasType()];
    if (canvas.hasUnrecordedSteps()) {
        canvas.undo();
    } else if (!records.empty()) {
        canvas.undoTargetStep(canvas.indexOfTargetStep(records.back()));
        records.pop_back();
        checkCanGoToNextStep();
    }
}

int DrawingWheelButtons::getWheelCount() const {
    return static_cast<int>(std::ranges::count(list_, false, &Bone::isEmpty));
}

bool DrawingWheelButtons::containsTargetSteps(Layer layer, const Record& record) const {
    return std::ranges::any_of(
        list_, [&](const Bone& bone) { return std::ranges::count(bone.records[layer], record) > 0; });
}

bool DrawingWheelButtons::containsCurrentSteps() const {
    return containsTargetSteps(canvasLayer_.getCurrentCanvasType(),
                               canvasLayer_.getCurrentCanvas().getCurrentRecordSteps());
}

std::vector<BoneEntry> DrawingWheelButtons::getData() {
    // Without this, strokes drawn since the last record would be missing from the result.
    recordAll();
    std::vector<BoneEntry> entries;
    for (const Bone& bone : list_) {
        const std::optional<Bounds> box = bone.bounds();
        if (!box) continue;
        // The offset leads from the centre of the strokes to that of the parts: centres at (45,
        // 70) and (50, 60) give (5, -10).
        BoneEntry entry{.boneName = bone.name,
                        .name = bone.parts.front()->name,
                        .bounds = *box,
                        .offset = bone.partsBox.centre() - box->centre()};
        // Stores the place of each record in its layer's canvas. A negative index means that the
        // canvas does not have the record, which is then left out.
        for (const Layer layer : layers)
            for (const Record& record : bone.records[layer])
                if (const int index = canvasLayer_.getTargetCanvas(layer).indexOfTargetStep(record);
                    index >= 0)
                    entry.records[layer].push_back(index);
        entries.push_back(std::move(entry));
    }
    return entries;
}

void DrawingWheelButtons::edit(const Course& course) {
    // Both layers are restored completely first, because the indices of an entry point into the
    // list of their layer. Each bone is then selected before its records are added, since
    // addCurrentData files them under the current one.
    std::array<std::vector<Record>, 2> restored;
    for (const Layer layer : layers)
        restored[layer] = canvasLayer_.restore(layer, course.data[layer], course.version);
    for (const BoneEntry& entry : course.partsData) {
        setCurrentPart(entry.boneName);
        for (const Layer layer : layers)
            for (const int index : entry.records[layer]) addCurrentData(layer, restored[layer][index]);
    }
}

}  // namespace ruxi::recorder
