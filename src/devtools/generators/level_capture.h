#pragma once

#include "devtools/test_base.h"
#include "engine/files/folders.h"

namespace ruxi::devtools {

struct CaptureReport {
    std::vector<std::string> captured, failed;  // file names of levels
};

// Renders each level of a road that has changed since the last run into one image, with a sheet document
// that presents it as a sprite. These and the digests go below "_export" in the documents folder. A level
// that fails is tried again by the next run. Digests that are no JSON throw a ProgramError.
CaptureReport captureLevels(const std::string& roadFolder, Folder folder = Folder::resource);

// Does that for the program's road, logs the result, and ends the program if it was started for this.
class CaptureLevels : public TestBase {
  public:
    CaptureLevels() : TestBase("TestLevelCapture") {}

  protected:
    void init(const std::any& params) override;
};

}  // namespace ruxi::devtools
