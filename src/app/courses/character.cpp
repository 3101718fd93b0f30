/*
 * Checks the names that make up a character, turns them into skeleton paths and builds its role
 * from them. fault() runs the checks and stops at the first that fails; isValid() only adds the
 * log line. createRole() checks nothing itself, so a character has to pass one of the two before
 * it gets there.
 */
#include "app/courses/character.h"

#include <algorithm>

#include "app/courses/spine_record.h"
#include "engine/files/file.h"
#include "lib/assets/course_info.h"
#include "lib/config/app.h"
#include "lib/system/logger.h"

namespace ruxi {

namespace {

std::string exportFolder(const std::string& typeName) {
    return roleFolder(typeName) + "/export/";
}

template <class List, class Value, class Projection = std::identity>
bool isIn(const List& list, const Value& value, Projection projection = {}) {
    return std::ranges::find(list, value, projection) != list.end();
}

}  // namespace

std::string Character::fault() const {
    // The course list comes first because the name goes into paths further down: only a listed
    // role gets that far. In the same way bones.json has to exist before the role is read.
    if (!isIn(courseInfo(app().config.age_suffix), typeName, &CourseInfo::name)) return "no such course";
    if (!fileExists(exportFolder(typeName) + "bones.json", Folder::resource)) return "its role is missing";
    if (!spineJsonPath.empty() && !isIn(wholeCharacters(typeName), spineJsonPath, &Character::spineJsonPath))
        return "no such skeleton: " + spineJsonPath;
    const Combination role(roleFolder(typeName));
    const auto& lists = role.data().bones;
    // Entry i must stand in list i. With three lists a fourth entry is a fault, but a key of two
    // entries or none passes.
    for (std::size_t i = 0; i < combinationKey.size(); ++i)
        if (i >= lists.size() || !isIn(lists[i], combinationKey[i]))
            return "no such variant: " + combinationKey[i];
    return "";
}

bool Character::isValid() const {
    const std::string found = fault();
    if (!found.empty()) Log.error("cannot show a character of \"" + typeName + "\": " + found);
    return found.empty();
}

Ref<SpineRecord> Character::createRole() const {
    if (!spineJsonPath.empty()) return create<SpineRecord>(spineJsonPath);
    return createCombinedRole(Combination(roleFolder(typeName)),
                              combinationKey.empty() ? std::nullopt : std::optional(combinationKey));
}

std::vector<Character> wholeCharacters(const std::string& typeName) {
    std::vector<Character> characters;
    // fault() compares spineJsonPath with these strings letter by letter, so changing how they are
    // built also changes which characters are accepted.
    for (const WholeCharacter& each : getAllCharacters(Combination(roleFolder(typeName)).data()))
        characters.push_back({.typeName = typeName,
                              .spineJsonPath = exportFolder(typeName) + "skeleton" + each.suffix + ".json"});
    return characters;
}

std::string variantSkeletonFile(const std::string& typeName, std::string_view variant) {
    const int number = variantNumber(variant);
    return exportFolder(typeName) + "skeleton" + (number > 0 ? "-" + std::to_string(number) : "") + ".json";
}

}  // namespace ruxi
