#pragma once

#include "engine/files/folders.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::devtools {

struct CaptureReport {
    std::vector<std::string> captured, failed;  // file names of levels
};

// Renders each level of a road that has changed since the last run into one image, with a sheet document
// that presents it as a sprite. These and the digests go below "_export" in the documents folder. A level
// that fails is tried again by the next run. Digests that are no JSON throw a ProgramError.
CaptureReport captureLevels(const std::string& roadFolder, Folder folder = Folder::resource);

// Does that for the program's road, logs the result, and ends the program.
class TestLevelCapture : public MyScene {
  protected:
    void onCreate() override;
};

}  // namespace ruxi::devtools
