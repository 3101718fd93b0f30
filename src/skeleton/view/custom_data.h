#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "skeleton/pose/skeleton.h"

namespace ruxi {

// Settings that the name of a slot carries: "name;key=value;key=value".
struct CustomData {
    CustomData() = default;
    explicit CustomData(std::string_view text);

    std::string slotName;  // the whole text
    std::string name;
    std::map<std::string, std::string, std::less<>> values;

    std::string value(std::string_view key) const;  // empty when it is not set
    // For "attach", "link" and "eye": names between commas, or else between "_".
    std::vector<std::string> list(std::string_view key) const;
};

// The settings of all slots of one skeleton. An export of the drawing that the
// role was made from can hold them in place of the names: for slots that show an
// attachment, and for the role as a whole.
class SkeletonCustomData {
  public:
    explicit SkeletonCustomData(const Skeleton& skeleton, const std::optional<Json>& psd = {});

    // Nothing for a slot that was empty, where there is an export.
    const CustomData* getTargetCustomData(const Slot& slot) const;
    const CustomData& getRootConfig() const { return rootConfig_; }
    // Calls `visit(data, slot)` for all slots that have settings.
    template <class Visit>
    void customDataForEach(Visit visit) const {
        for (const auto& [slot, data] : slotsToCustomData_) visit(data, *slot);
    }

  private:
    std::map<const SlotData*, CustomData> slotsToCustomData_;
    CustomData rootConfig_;
};

}  // namespace ruxi
