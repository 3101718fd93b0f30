/*
 * Keeps named JSON values in one file, each as a pair of the value and its digest. The constructor
 * takes over only pairs whose digest fits, and createSetting() then fills the gaps with defaults
 * and writes the file. Later changes to the values reach the file only through save().
 */
#include "spare/models/setting_box.h"

#include "engine/files/keyed_digest.h"
#include "lib/storage/data_manager.h"

namespace ruxi::spare {

SettingBox::SettingBox(std::string name, std::string integrityKey)
    : file_(name + ".box"), integrityKey_(std::move(integrityKey)) {
    const Json stored = Data.loadJson(file_).value_or(Json::object());
    for (const auto& [key, entry] : stored.items())
        if (entry.is_array() && entry.size() == 2 && entry[1] == digestOf(key, entry[0]))
            values[key] = entry[0];
}

bool SettingBox::save() const {
    Json stored = Json::object();
    for (const auto& [key, value] : values.items()) stored[key] = Json::array({value, digestOf(key, value)});
    return Data.save(file_, stored);
}

std::string SettingBox::digestOf(const std::string& key, const Json& value) const {
    // The name is digested along with the value, so a pair copied under another name does not fit.
    return keyedSha512(Json::array({key, value}).dump(), integrityKey_);
}

SettingBox createSetting(const Json& defaults, const std::string& name, const std::string& integrityKey) {
    SettingBox box(name, integrityKey);
    for (const auto& [key, value] : defaults.items())
        if (!box.values.contains(key)) box.values[key] = value;
    box.save();
    return box;
}

SettingBox userSettings(const std::string& integrityKey) {
    return createSetting({{"open_app_times", 0}, {"enter_home_scene_times", 0}}, "user", integrityKey);
}

}  // namespace ruxi::spare
