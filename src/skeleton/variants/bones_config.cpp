/*
 * Reads a role's bones.json into variants, bones by type and rules, and answers questions about
 * them. loadBonesData() checks the lists before it works out the draw order and scale of the
 * bones, which needs a first variant in each list. BonesConfig shares the finished data and does
 * not change it. Questions about the type look under its full name, those about the rules of a
 * bone under the bone's first word, and order and scale try the whole bone name first.
 */
#include "skeleton/variants/bones_config.h"

#include <algorithm>
#include <charconv>

#include "engine/base/error.h"
#include "engine/files/file.h"
#include "engine/files/json_member.h"
#include "lib/config/app.h"

namespace ruxi {

namespace {

constexpr double lastOfAll = 999;  // the order of bones that no list names

// Texts are accepted where a number is meant.
std::optional<double> numberIn(const Json& rule, const char* key) {
    const auto value = rule.find(key);
    if (value == rule.end()) return std::nullopt;
    if (value->is_number()) return value->get<double>();
    if (!value->is_string()) return std::nullopt;
    const std::string& text = value->get_ref<const std::string&>();
    double number = 0;
    // Reads as far as the number goes: "12px" gives 12, while "px" gives nothing, as a missing key
    // does.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() ? std::optional(number) : std::nullopt;
}

BonesData::Rule ruleOf(const Json& json) {
    BonesData::Rule rule;
    // The key alone makes isCoreChanged() true; its text matters only to getAnchorBoneName().
    if (const auto core = json.find("core"); core != json.end()) rule.core = textOr(*core, "");
    rule.isSubcore = json.contains("subcore");
    rule.passes = json.contains("pass");
    // Only the text "0" counts, not the number 0.
    rule.isPicture = json.contains("draw") && json["draw"] == "0";
    rule.drawOrder = numberIn(json, "drawOrder");
    rule.drawScale = numberIn(json, "drawScale");
    return rule;
}

// The word that a name begins with: "arm" for "arm_left".
std::string firstWord(std::string_view name) {
    // For "_arm-left" the word starts at 1 and ends before 4: "arm". A name of only dashes and
    // underscores gives an empty word.
    const std::size_t start = name.find_first_not_of("-_");
    if (start == std::string_view::npos) return "";
    return std::string(name.substr(start, name.find_first_of("-_", start) - start));
}

// Looks under the whole name first, then under its first word.
double byBone(const std::map<std::string, double, std::less<>>& values, std::string_view bone, double other) {
    auto found = values.find(bone);
    if (found == values.end()) found = values.find(firstWord(bone));
    return found == values.end() ? other : found->second;
}

BonesData::Rule ruleOrDefault(const BonesData& data, const std::string& key) {
    const auto found = data.config.find(key);
    return found == data.config.end() ? BonesData::Rule() : found->second;
}

// Types without a drawOrder take their place in the list, counted from 1. A bone listed under two
// types keeps what the later one gives it.
void createDrawOrderDict(BonesData& data) {
    double position = 0;
    for (const std::vector<std::string>& variants : data.bones) {
        ++position;
        const std::string type = variantType(variants.front());
        const auto bones = data.dict.find(type);
        if (bones == data.dict.end()) throw ProgramError("no bones are named for " + type);
        const BonesData::Rule ofType = ruleOrDefault(data, type),
                              ofWord = ruleOrDefault(data, firstWord(variants.front()));
        double order = ofType.drawOrder.value_or(position);
        for (std::size_t i = 0; i < bones->second.size(); ++i) {
            const std::string& bone = bones->second[i];
            // The steps add up: from 3, four bones get 3, 3.1, 3.3 and 3.6.
            order += static_cast<double>(i) * 0.1;
            data.drawOrderDict[bone] = order;
            // The bone's own scale wins, then its type's, then that of the first word of the usual
            // variant, then 1.
            const std::optional<double> ownScale = ruleOrDefault(data, bone).drawScale;
            data.drawScaleDict[bone] =
                ownScale.value_or(ofType.drawScale.value_or(ofWord.drawScale.value_or(1)));
        }
    }
}

}  // namespace

std::shared_ptr<const BonesData> loadBonesData(const std::string& path) {
    const std::optional<std::string> text = readFile(path, Folder::resource);
    const JsonResult json = text ? decodeJson(*text) : JsonResult();
    if (!json) throw ProgramError("cannot read the role's " + path);
    auto data = std::make_shared<BonesData>();
    try {
        json.value->at("bones").get_to(data->bones);
        json.value->at("dict").get_to(data->dict);
        for (const auto& [key, rule] : json.value->at("config").items()) data->config[key] = ruleOf(rule);
    } catch (const Json::exception& error) {
        throw ProgramError(path + " makes no sense: " + error.what());
    }
    // Code that follows takes the front of each list, which an empty one does not have.
    if (std::ranges::any_of(data->bones, &std::vector<std::string>::empty))
        throw ProgramError(path + " has a part without variants");
    createDrawOrderDict(*data);
    return data;
}

std::string variantType(std::string_view variant) {
    return std::string(variant.substr(0, variant.find('@')));
}

// Without a readable number after the @ the answer is 0, and negative ones are raised to it:
// "eye@x" and "eye@-3" both give 0.
int variantNumber(std::string_view variant) {
    const std::size_t at = variant.find('@');
    int number = 0;
    if (at != std::string_view::npos)
        std::from_chars(variant.data() + at + 1, variant.data() + variant.size(), number);
    return std::max(number, 0);
}

// Goes through the types sorted by name, not in the order of their variants; a bone of two types
// comes twice.
std::vector<std::string> getBonesToDraw(const BonesData& data) {
    std::vector<std::string> all;
    for (const auto& [type, bones] : data.dict) all.insert(all.end(), bones.begin(), bones.end());
    return all;
}

// Takes the type with the most variants, the first if several tie, as the list of characters. From
// "eye", "eye@1" and "eye@2" come the suffixes "", "-1" and "-2". A number that only another type
// has is left out.
std::vector<WholeCharacter> getAllCharacters(const BonesData& data) {
    std::vector<WholeCharacter> characters;
    if (data.bones.empty()) return characters;
    for (const std::string& variant :
         *std::ranges::max_element(data.bones, {}, &std::vector<std::string>::size)) {
        const int number = variantNumber(variant);
        if (number > 0)
            characters.push_back({"-" + std::to_string(number), std::to_string(number) + ".psd"});
        else
            characters.push_back({"", "origin.psd"});
    }
    return characters;
}

// --- BonesConfig

const BonesData::Rule* BonesConfig::rule(std::string_view key) const {
    const auto found = data_->config.find(key);
    return found == data_->config.end() ? nullptr : &found->second;
}

bool BonesConfig::isCoreChanged() const {
    const BonesData::Rule* own = rule(typeName_);
    return own && own->core;
}

bool BonesConfig::isSubCoreChanged() const {
    const BonesData::Rule* own = rule(typeName_);
    return own && own->isSubcore;
}

// Asks by first word alone: for the bone "arm_left" a rule under "arm" counts, one under
// "arm_left" does not.
bool BonesConfig::checkRendering(std::string_view bone) const {
    const BonesData::Rule* own = rule(firstWord(bone));
    return own && own->passes;
}

bool BonesConfig::checkSubcore(std::string_view bone) const {
    const BonesData::Rule* own = rule(firstWord(bone));
    return own && own->isSubcore;
}

// A bone whose first word has no rule gives false too, not just one shown as a picture.
bool BonesConfig::checkRecordDraw(std::string_view bone) const {
    const BonesData::Rule* own = rule(firstWord(bone));
    return own && !own->isPicture;
}

std::string BonesConfig::getBoneTypeName(std::string_view bone) const {
    return firstWord(bone);
}

double BonesConfig::getDrawScale(std::string_view bone) const {
    const double scale = byBone(data_->drawScaleDict, bone, 1);
    // On a tablet 2 becomes 1.5, and 1.2 becomes 1 rather than 0.9; scales up to 1 stay.
    return app().pf.isTablet && scale > 1 ? std::max(scale * 0.75, 1.0) : scale;
}

double BonesConfig::getDrawOrder(std::string_view bone) const {
    return byBone(data_->drawOrderDict, bone, lastOfAll);
}

std::optional<std::string> BonesConfig::getAnchorBoneName() const {
    // The map is sorted, so of several anchors the first by name is taken.
    for (const auto& [key, rule] : data_->config)
        if (rule.core == "1") return key;
    return std::nullopt;
}

}  // namespace ruxi
