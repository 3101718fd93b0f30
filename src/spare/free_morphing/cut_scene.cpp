/*
 * Lets fingers cut a role out of a sheet of paper. Each part's outline becomes a CutLine in this
 * scene's coordinates; touch() turns a finger's moves into straight stretches, and cut() offers
 * each stretch to every line that is still uncut. When a line is cut through, the CutoffManager
 * makes the paper part and onCutoff fires. Tracings share their index with the manager's
 * roleParts(), so neither list may be reordered or shortened alone.
 */
#include "spare/free_morphing/cut_scene.h"

#include "app/courses/morphing_config.h"
#include "engine/display/touches.h"
#include "lib/graphics/display.h"
#include "lib/graphics/material.h"
#include "lib/system/screen.h"
#include "spare/skeletons/dotted_contour.h"
#include "spare/skeletons/spine_dinosaur.h"

namespace ruxi::spare {

namespace {

constexpr double roleRoom = 256, sheetMargin = 70, sheetCorner = 48;
// The sheet is pale, so that the lines show on it and cut-out parts stand out.
constexpr double sheetAlpha = 0.12, fadeTime = 300;
// The spacing counts in the units of a part's object, the radius in the scene's. At scale 1, dots
// 14 wide at every 8 units overlap into a solid line.
constexpr double cutDotSpacing = 8, cutDotRadius = 7;
const Colour cutColour = Colour::fromHex("4A2F3A");

}  // namespace

// The order matters: the role is fitted above the picker, the sheet is measured from the role, and
// the tracings need the manager's list of parts. Lines and papers are then raised above the sheet,
// which was created after them.
void CutScene::build() {
    paperPicker_ =
        createIn<PaperPicker>(*this, [this](const std::string& paper) { changeCurrentPaper(paper); });
    addRole();
    addSheet();
    cutoffMgr_ = createIn<CutoffManager>(*this, role_);
    bringToFront(lines_);
    bringToFront(paperPicker_);
    addTracings();
}

// In the middle of what the row leaves free.
void CutScene::addRole() {
    const Screen area = screen();
    const double bottom = paperPicker_->contentBounds().yMin;
    lines_ = createIn<Group>(*this);
    role_ = createIn<SpineDinosaur>(*lines_, roleName_, DinosaurOptions{.wireMode = true, .isStatic = true});
    role_->centreContents();
    // The role gets a box 256 smaller than the free area both ways, which is 128 on each side when
    // centred.
    zoomObject(*role_, {area.RW - roleRoom, bottom - area.T - roleRoom});
    role_->translate(area.CX, (area.T + bottom) / 2);
}

void CutScene::addSheet() {
    const Bounds box = role_->contentBounds();
    sheet_ = createIn<Rect>(*this, box.centre().x, box.centre().y, box.width() + 2 * sheetMargin,
                            box.height() + 2 * sheetMargin, sheetCorner);
    sheet_->name = "sheet";
    sheet_->alpha = sheetAlpha;
    sheet_->strokeWidth = 8;
    sheet_->strokeColour = cutColour;
    sheet_->addTouchListener([this](TouchEvent& event) { return touch(event); });
    // PaperPicker reports only changes, so the first paper has to be fetched here.
    changeCurrentPaper(paperPicker_->currentPaper());
}

// The outlines are converted once. The scene may move as a whole, but the role must not move
// within it, or the finger would have to follow lines that are no longer where they are shown.
void CutScene::addTracings() {
    for (const RolePart& part : cutoffMgr_->roleParts()) {
        std::vector<Vec2> points = pointsAlong(outlineOf(part.imagePath, part.object), cutDotSpacing);
        for (Vec2& point : points) point = contentToLocal(part.object->localToContent(point));
        tracings_.push_back({CutLine(std::move(points)), createIn<Group>(*lines_)});
    }
}

void CutScene::changeCurrentPaper(const std::string& paper) {
    paper_ = paper;
    sheet_->fill =
        Material::createRepeatedMaterial(morphing::getTexturePath(paper), sheet_->width(), sheet_->height());
}

void CutScene::prepareToCut() {
    isCutting_ = true;
    paperPicker_->show();
    fadePattern(1);
}

void CutScene::prepareToColor() {
    isCutting_ = false;
    paperPicker_->hide();
    fadePattern(0);
}

void CutScene::fadePattern(double alpha) {
    // A fade that is still running would pull towards its old alpha when the steps change quickly.
    transMgr_.cancel(lines_);
    transMgr_.cancel(sheet_);
    transMgr_.add(lines_, {.time = fadeTime, .alpha = alpha});
    transMgr_.add(sheet_, {.time = fadeTime, .alpha = alpha * sheetAlpha});
}

// --- Cutting

bool CutScene::touch(const TouchEvent& event) {
    // Handled even when cutting is off, so that a finger lifted after the step has changed doesn't
    // stay in the map. The result is true only for a finger that was being followed.
    if (event.phase == TouchPhase::ended || event.phase == TouchPhase::cancelled)
        return fingers_.erase(event.id) > 0;
    if (!isCutting_ || !touches().canFocus(event.id, *sheet_)) return false;
    touches().setFocus(*sheet_, event.id, FocusStrength::yielding);
    const Vec2 place = contentToLocal({event.x, event.y});
    // An existing entry keeps its old place and a new one starts at this place. A finger seen at x
    // = 10 and then at x = 30 cuts from 10 to 10, then from 10 to 30.
    Vec2& last = fingers_.try_emplace(event.id, place).first->second;
    cut(std::exchange(last, place), place);
    return true;
}

void CutScene::cut(Vec2 from, Vec2 to) {
    for (int index = 0; index < std::ssize(tracings_); ++index) {
        // One stretch can pass several outlines, so the loop goes on after a hit and may cut off
        // more than one part.
        if (cutoffMgr_->isCutOff(index)) continue;
        Tracing& tracing = tracings_[index];
        for (const auto [x, y] : tracing.line.pass(from, to))
            createIn<Circle>(*tracing.dots, x, y, cutDotRadius)->fill = cutColour;
        if (tracing.line.isCutThrough()) cutOff(index);
    }
}

// The part jumps off the sheet and settles.
void CutScene::cutOff(int index) {
    constexpr double jump = 1.12, settleTime = 350;
    tracings_[index].dots->removeSelf();
    CutPart& part = cutoffMgr_->cutOff(index, paper_);
    // Read before the jump, since this is the scale that the transition has to return to.
    const Vec2 size{part.xScale, part.yScale};
    part.scale(jump, jump);
    transMgr_.add(&part,
                  {.time = settleTime, .transition = Easing::outBack, .xScale = size.x, .yScale = size.y});
    // Comes last, so that listeners already find the part in the manager.
    onCutoff.emit();
}

}  // namespace ruxi::spare
