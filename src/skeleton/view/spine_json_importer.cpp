/*
 * Reads a layered export once, in the constructor, and turns each slot that has an attachment
 * record in the default skin into a layer with picture path, place, size and settings. The
 * settings are parsed from the slot's name, and later lookups fall back from them to those of the
 * whole export.
 */
#include "skeleton/view/spine_json_importer.h"

#include "engine/base/error.h"
#include "engine/files/json_member.h"
#include "lib/storage/data_manager.h"
#include "lib/system/logger.h"

namespace ruxi {

SpineJsonImporter::SpineJsonImporter(const std::string& jsonFile, Folder baseDir) {
    const std::optional<Json> json = Data.loadJson(jsonFile, baseDir);
    if (!json) throw ProgramError("cannot read the export " + jsonFile);
    // "hero/export/psd.json" gives "hero/images/".
    const std::string imagesDir = jsonFile.substr(0, jsonFile.rfind("export/psd.json")) + "images/";
    const Json& skin = memberOf(memberOf(*json, "skins"), "default");
    for (const Json& slot : memberOf(*json, "slots")) {
        const std::string slotName = strict::textOf(slot, "name"),
                          name = strict::textOr(slot, "attachment", "");
        const Json& record = memberOf(memberOf(skin, slotName.c_str()), name.c_str());
        if (!record.is_object()) {
            Log.info("the slot " + slotName + " of " + jsonFile + " has no attachment");
            continue;
        }
        // The sign of y is turned because layers count downwards: 40 in the export becomes -40.
        attachments_.push_back({name,
                                imagesDir + name + ".png",
                                {strict::numberOr(record, "x", 0), -strict::numberOr(record, "y", 0)},
                                {strict::numberOr(record, "width", 0), strict::numberOr(record, "height", 0)},
                                CustomData(slotName)});
    }
    const Json& config = memberOf(memberOf(*json, "skeleton"), "config");
    if (config.is_string()) rootConfig_ = CustomData(config.get<std::string>());
}

std::string SpineJsonImporter::getConfigValue(std::string_view key, const CustomData& customData) const {
    for (const CustomData* settings : {&customData, &rootConfig_}) {
        std::string value = settings->value(key);
        // The short key is tried before moving on, so a layer's "m" wins over the export's
        // "material".
        if (value.empty() && key == "material") value = settings->value("m");
        if (!value.empty()) return value;
    }
    return "";
}

}  // namespace ruxi
