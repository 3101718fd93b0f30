/*
 * Chooses among the translations of a text, and holds the few texts of the exit question.
 */
#include "lib/config/texts.h"

#include "engine/base/error.h"

namespace ruxi {

// With "default" and "zh_hans", "zh_tw" gets "zh_hans", the first key from "zh" on. For "de" that
// first key is "default", which lacks the prefix "de_", so it is reached only as the fallback.
std::string translated(const Translations& texts, const std::string& language) {
    if (const auto exact = texts.find(language); exact != texts.end()) return exact->second;
    const std::string alone = language.substr(0, language.find('_'));
    const auto next = texts.lower_bound(alone);
    const bool isSpoken =
        next != texts.end() && (next->first == alone || next->first.starts_with(alone + "_"));
    return isSpoken ? next->second : texts.at("default");
}

std::string alertText(const std::string& key) {
    static const std::map<std::string, Translations> texts = {
        {"content", {{"default", "Are you sure you want to exit?"}, {"zh_hans", "确定要退出吗？"}}},
        {"no", {{"default", "No"}, {"zh_hans", "否"}}},
        {"yes", {{"default", "Yes"}, {"zh_hans", "是"}}},
    };
    const auto found = texts.find(key);
    if (found == texts.end()) throw ProgramError("there is no alert text " + key);
    return translated(found->second);
}

}  // namespace ruxi
