#pragma once

#include <string>
#include <vector>

#include "engine/display/container.h"
#include "engine/display/image.h"
#include "lib/system/callback.h"
#include "lib/system/timer_manager.h"

// Android loses what was rendered into textures while the program is suspended. What is made here
// is kept in PNG files in the temporary folder. On other platforms nothing is written.
namespace ruxi::spare {

// A snapshot that can save its picture and put it back. A `SnapshotKeeper` makes it.
class KeptSnapshot : public Snapshot {
  public:
    using Snapshot::Snapshot;

    bool shouldSave = false;  // set it after drawing
    Signal<bool> saved;       // whether the file was written

    // Only when `shouldSave` is set, which it clears. The picture is taken 20 ms later, and shows at
    // full opacity until then.
    void save2file();
    // Paints the saved picture in place of what it shows. Nothing happens without one.
    void resume();

  protected:
    void onRemove() override;

  private:
    friend class SnapshotKeeper;

    std::string file_;  // empty where nothing is kept
    bool isSaving_ = false;
    TimerManager timerMgr;
};

// Makes snapshots and captures, and restores its snapshots when the program resumes.
class SnapshotKeeper {
  public:
    SnapshotKeeper();
    SnapshotKeeper(const SnapshotKeeper&) = delete;

    Callback<> whenSuspend;

    // It is first saved 20 ms later.
    Ref<KeptSnapshot> newSnapshot(Group& parent, double width, double height);

    // Images on the stage that show a file. Nothing when the capture or its file fails.
    Ref<Image> capture(DisplayObject& object) const;
    Ref<Image> captureBounds(const Bounds& contentArea) const;
    Ref<Image> captureScreen() const;

    // Deletes all kept files and forgets the snapshots. False when a file is left.
    bool clearCache();

  private:
    void whenResume();
    Ref<Image> keep(const Ref<Image>& captured) const;

    const bool isKeeping_;
    std::vector<Ref<KeptSnapshot>> pool_;
    Subscription systemEvents_;
};

}  // namespace ruxi::spare
