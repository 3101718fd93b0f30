/*
 * Loads a section of the road and shows it fitted to the screen, then either saves a picture of it
 * or measures the memory it held. Both tests begin with load and stop when it fails, because the
 * rest relies on piece_. The section is let go through release, by the button or at the latest in
 * onRemove.
 */
#include "devtools/experiments/level_pieces.h"

#include "devtools/experiments/helpers.h"
#include "devtools/generators/export.h"
#include "devtools/trials/trial_button.h"
#include "engine/base/random.h"
#include "engine/display/capture.h"
#include "engine/files/listing.h"
#include "levels/documents/load_level.h"
#include "levels/documents/road_folder.h"
#include "levels/documents/sheet_cache.h"
#include "lib/graphics/display.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

bool LevelTest::load(const std::string& levelName) {
    const std::string road = levels::roadFolder();
    piece_ = levels::loadLevel(levelName, {.settings = {road, road + "/sprites"}});
    if (!piece_) {
        log("Cannot load " + levelName);
        return false;
    }
    const Ref<Group> frame = createIn<Group>(layer());
    frame->insert(piece_->view());
    // The scale goes on a frame around the view, and comes before the centring because it shifts
    // the middle of what is shown.
    zoomObject(*frame, {screen().RW, screen().RH}, ZoomMode::clamp);
    putInTheMiddle(*frame);
    return true;
}

void LevelTest::release() {
    // piece_ is emptied before the section is removed, so a second call, such as onRemove after
    // the button, does nothing.
    if (const Ref<levels::LevelPiece> piece = std::exchange(piece_, nullptr)) piece->removeSelf();
}

void LevelTest::onRemove() {
    release();
    TestBase::onRemove();
}

void TestLevelCapture::init(const std::any&) {
    if (!load("level1")) return;
    const std::string file = exportFolder + random().id(8) + ".png";
    const Bounds bounds = *piece_->view()->localBounds();
    log(file);
    log(fitScale(), bounds.width() * fitScale(), bounds.height() * fitScale());
    timerMgr.setTimeout(3000, [this, file] {
        DisplayObject& view = *piece_->view();
        // Dividing by the view's scale in the world undoes the shrinking on the screen. With a
        // fitScale of 0.5 and a view shown at 0.25, the factor is 2. If the folder cannot be made,
        // saving is not tried.
        const bool isSaved = makeFolder(exportFolder) &&
                             saveObject(view, file, Folder::documents, fitScale() / view.worldXScale());
        log(isSaved ? "Gen capture success!" : "Cannot write " + file);
    });
}

double TestLevelCapture::fitScale() const {
    const Bounds bounds = *piece_->view()->localBounds();
    return getObjectScaleValue({bounds.width(), bounds.height()}, {largestCanvas, largestCanvas},
                               ZoomMode::clamp)
        .x;
}

void TestLevelMemory::init(const std::any&) {
    if (!load("level7")) return;
    addSquareButton(layer(), "release", {screen().R - 75, screen().CY}, 150, red, [this] {
        if (!piece_) return;
        // The first reading is taken while the section is still held, so the two logged lines show
        // what letting go has freed.
        logMemory();
        release();
        levels::clearTextures();
        // The last picture of the screen holds its textures until the next one is drawn.
        timerMgr.setTimeout(100, [this] { logMemory(); });
    });
}

void TestLevelMemory::logMemory() {
    log(std::to_string(RefCounted::liveObjects()) + " objects",
        std::to_string(textureMemory() / 1024) + " KB of textures");
}

}  // namespace ruxi::devtools
