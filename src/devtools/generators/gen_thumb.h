#pragma once

#include "devtools/generators/export.h"
#include "devtools/test_base.h"
#include "lib/assets/objects_list.h"

namespace ruxi::devtools {

// Fits the body of each template into 320 by 320 and writes it under its `thumbFile`, below the export
// folder. One that fails does not stop the others.
ExportReport genThumbs(const std::vector<ObjectTemplate>& templates);

// Does that for all templates, and shows the thumbnails and the failures.
class GenThumb : public TestBase {
  public:
    GenThumb() : TestBase("GenThumb") {}

  private:
    void init(const std::any& params) override;
    void showThumbnails(const std::vector<std::string>& files);
};

}  // namespace ruxi::devtools
