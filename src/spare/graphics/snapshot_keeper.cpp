/*
 * Gives out snapshots and captures whose pictures can be restored from files on Android. A new
 * snapshot gets a file name, is saved by a short timer and joins a pool; on resume the pool drops
 * the removed ones and repaints the rest. A capture is instead swapped at once for an image that
 * shows its file.
 */
#include "spare/graphics/snapshot_keeper.h"

#include "engine/device/events.h"
#include "engine/device/viewport.h"
#include "engine/display/capture.h"
#include "engine/time/clock.h"
#include "lib/config/app.h"
#include "spare/graphics/folder_tools.h"

namespace ruxi::spare {

namespace {

const std::string keepingFolder = "tmp_for_android";
constexpr double saveDelay = 20;

std::string fileFor(const DisplayObject& object) {
    return keepingFolder + "/" + object.idText() + std::to_string(wallTimeMs() / 1000) + ".png";
}

}  // namespace

void KeptSnapshot::save2file() {
    // `shouldSave` is tested last, so it stays set when there is no file to write to.
    if (file_.empty() || isRemoved() || !std::exchange(shouldSave, false)) return;
    if (std::exchange(isSaving_, true)) return;  // the save that is due takes this change too
    timerMgr.setTimeout(saveDelay, [this, prevAlpha = std::exchange(alpha, 1)] {
        // Its own pixels fit it again however it is turned or scaled by then.
        const bool isWritten = saveCanvas(*texture(), file_, Folder::temporary);
        // The lower opacity wins: 0.5 before and 0.2 set meanwhile gives 0.2, while an untouched 1
        // goes back to 0.5.
        alpha = std::min(prevAlpha, alpha);
        // Cleared before the signal, so that a listener can ask for the next save.
        isSaving_ = false;
        saved.emit(isWritten);
    });
}

void KeptSnapshot::resume() {
    if (file_.empty() || isRemoved()) return;
    const PictureSize size{texture()->width(), texture()->height()};
    const Ref<Image> picture = createImageFromFile(file_, Folder::temporary, size);
    if (!picture) return;
    // Clears the old pixels, which would show through transparent parts of the picture. It has to
    // go in before the picture, or it would erase that too.
    createIn<Rect>(canvas(), 0, 0, size.width, size.height)->fill.blendMode = BlendMode::erase;
    canvas().insertNeutral(picture);
    invalidateCanvas();
}

void KeptSnapshot::onRemove() {
    // The pending save uses `this`, so it is cancelled before anything else is taken down.
    timerMgr.cancelAll();
    saved.clear();
    Snapshot::onRemove();
}

SnapshotKeeper::SnapshotKeeper() : isKeeping_(app().pf.isAndroid) {
    if (!isKeeping_) return;
    newAFloder(keepingFolder, "", Folder::temporary);
    systemEvents_ = systemEvents().subscribe([this](SystemEvent event) {
        if (event == SystemEvent::applicationSuspend) whenSuspend();
        if (event == SystemEvent::applicationResume) whenResume();
    });
}

Ref<KeptSnapshot> SnapshotKeeper::newSnapshot(Group& parent, double width, double height) {
    const Ref<KeptSnapshot> snapshot = createIn<KeptSnapshot>(parent, 0, 0, width, height);
    if (!isKeeping_) return snapshot;
    snapshot->file_ = fileFor(*snapshot);
    snapshot->shouldSave = true;
    snapshot->save2file();
    pool_.push_back(snapshot);
    return snapshot;
}

void SnapshotKeeper::whenResume() {
    // The pool's references hold removed snapshots until this point or clearCache().
    std::erase_if(pool_, [](const Ref<KeptSnapshot>& snapshot) { return !snapshot->parent(); });
    for (const Ref<KeptSnapshot>& snapshot : pool_) snapshot->resume();
}

Ref<Image> SnapshotKeeper::capture(DisplayObject& object) const {
    return keep(createImageOf(object));
}

Ref<Image> SnapshotKeeper::captureBounds(const Bounds& contentArea) const {
    return keep(createImageOfScreen(contentArea));
}

Ref<Image> SnapshotKeeper::captureScreen() const {
    return captureBounds(viewport().visibleArea());
}

Ref<Image> SnapshotKeeper::keep(const Ref<Image>& captured) const {
    if (!isKeeping_ || !captured) return captured;
    const std::string file = fileFor(*captured);
    const bool isWritten = saveObject(*captured, file, Folder::temporary);
    // The capture is removed even when its file failed. `captured` still holds it, so its size and
    // place can be read below.
    captured->removeSelf();
    if (!isWritten) return nullptr;
    const Ref<Image> image =
        createImageFromFile(file, Folder::temporary, PictureSize{captured->width(), captured->height()});
    if (image) image->translate(captured->x, captured->y);
    return image;
}

bool SnapshotKeeper::clearCache() {
    // Snapshots on the display stay there, but whenResume() no longer repaints them.
    pool_.clear();
    return !isKeeping_ || deleteTargetDirectory(keepingFolder, Folder::temporary, true);
}

}  // namespace ruxi::spare
