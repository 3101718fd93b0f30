#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ruxi {

// A role's `bones.json`: which variants each type of body part has, which bones
// go with it, and how it is merged and drawn.
struct BonesData {
    // The rules for a type, a bone, or all bones that begin with a word.
    struct Rule {
        std::optional<std::string> core;  // its neighbours take their places from it; "1": the role's anchor
        bool isSubcore = false;  // exchanged alone: what it carries stays, and sits where the new one has it
        bool passes = false;     // shown together with the part that carries it
        bool isPicture = false;  // shown as a picture, not drawn
        std::optional<double> drawOrder, drawScale;
    };

    std::vector<std::vector<std::string>> bones;  // the variants of each type, the usual one first
    std::map<std::string, std::vector<std::string>, std::less<>> dict;  // the bones of each type
    std::map<std::string, Rule, std::less<>> config;

    // Worked out from the above, by bone.
    std::map<std::string, double, std::less<>> drawOrderDict, drawScaleDict;
};

// Throws when there is no such file or it is invalid.
std::shared_ptr<const BonesData> loadBonesData(const std::string& path);

// "eye@2" is variant 2 of the type "eye"; "eye" is variant 0.
std::string variantType(std::string_view variant);
int variantNumber(std::string_view variant);

// Every bone that can be drawn.
std::vector<std::string> getBonesToDraw(const BonesData& data);

// One character as it was drawn, before any mixing.
struct WholeCharacter {
    std::string suffix;   // of its files: "", "-1", "-2" …
    std::string psdName;  // "origin.psd", "1.psd" …
};
std::vector<WholeCharacter> getAllCharacters(const BonesData& data);

// Answers questions about a role, and about one type of its parts.
class BonesConfig {
  public:
    explicit BonesConfig(std::shared_ptr<const BonesData> data, std::string typeName = "")
        : data_(std::move(data)), typeName_(std::move(typeName)) {}

    // About the type: whether changing it moves its neighbours, or leaves what it
    // carries. False for a type without rules.
    bool isCoreChanged() const;
    bool isSubCoreChanged() const;

    // About bones.
    bool checkRendering(std::string_view bone) const;  // is shown with the part that carries it
    bool checkSubcore(std::string_view bone) const;
    bool checkRecordDraw(std::string_view bone) const;  // is drawn from its recording
    std::string getBoneTypeName(std::string_view bone) const;
    double getDrawScale(std::string_view bone) const;  // how far a course zooms in; less on tablets
    double getDrawOrder(std::string_view bone) const;
    std::optional<std::string> getAnchorBoneName() const;

  private:
    const BonesData::Rule* rule(std::string_view key) const;

    std::shared_ptr<const BonesData> data_;
    std::string typeName_;
};

}  // namespace ruxi
