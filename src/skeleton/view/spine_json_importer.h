#pragma once

#include <string>
#include <vector>

#include "engine/files/folders.h"
#include "skeleton/view/custom_data.h"

namespace ruxi {

// Lists the pictures of a layered export, ".../export/psd.json", without making a skeleton of it.
class SpineJsonImporter {
  public:
    struct Layer {
        std::string name;
        std::string image;  // its path, in the export's base folder
        Vec2 place, size;   // y points down
        CustomData customData;
    };

    // Throws when the export cannot be read. A slot whose attachment is missing is skipped.
    explicit SpineJsonImporter(const std::string& jsonFile, Folder baseDir = Folder::resource);

    const std::vector<Layer>& attachments() const { return attachments_; }  // back to front
    // A layer's setting, else that of the whole export; empty when neither has it. "material" may
    // be written "m".
    std::string getConfigValue(std::string_view key, const CustomData& customData) const;

  private:
    std::vector<Layer> attachments_;
    CustomData rootConfig_;
};

}  // namespace ruxi
