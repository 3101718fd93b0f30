/*
 * Lists what can be recorded for a role: one entry for each whole character, with its skeleton
 * file, the bones to draw and the course saved earlier, if there is one.
 */
#include "devtools/recorder/recorder_params.h"

#include "app/courses/character.h"
#include "engine/files/file.h"
#include "lib/assets/course_info.h"
#include "lib/config/app.h"

namespace ruxi::recorder {

std::vector<RecorderParams> charactersOf(std::string typeName) {
    // Without a name, the first course for the configured age is taken.
    if (typeName.empty()) typeName = courseInfo(app().config.age_suffix).front().name;
    // Checked before the role's folder is used.
    if (!Character{typeName}.isValid()) throw ProgramError("there is no such role to record");
    const Combination role(roleFolder(typeName));
    const SavedDataManager savedDataMgr(typeName);
    std::vector<RecorderParams> characters;
    for (const WholeCharacter& each : getAllCharacters(role.data())) {
        const std::optional<SavedItem> saved = savedDataMgr.getTargetItemInfo(each.psdName);
        // A saved course counts only while its thumbnail exists; otherwise the character starts
        // anew.
        characters.push_back(
            {.typeName = typeName,
             .bonesToDraw = getBonesToDraw(role.data()),
             .name = each.psdName,
             .jsonPath = roleFolder(typeName) + "/export/skeleton" + each.suffix + ".json",
             .savedItemInfo = saved && fileExists(saved->thumbPath()) ? saved : std::nullopt});
    }
    return characters;
}

}  // namespace ruxi::recorder
