#pragma once

#include <string>

#include "engine/files/json.h"

namespace ruxi::spare {

// Named values that last from one run to the next. Each is stored with a keyed digest; one that no
// longer fits its digest counts as missing.
class SettingBox {
  public:
    SettingBox(std::string name, std::string integrityKey);

    Json values = Json::object();
    bool save() const;

  private:
    std::string digestOf(const std::string& key, const Json& value) const;

    std::string file_, integrityKey_;
};

// Opens a box, adds the defaults that it lacks, and saves it.
SettingBox createSetting(const Json& defaults, const std::string& name, const std::string& integrityKey);

// The counters "open_app_times" and "enter_home_scene_times".
SettingBox userSettings(const std::string& integrityKey);

}  // namespace ruxi::spare
