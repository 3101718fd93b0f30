/*
 * Splits the settings out of slot names, or out of the texts that a drawing's export gives
 * instead, and keeps them by slot for later look-ups.
 */
#include "skeleton/view/custom_data.h"

#include "engine/files/json_member.h"
#include "lib/system/split.h"

namespace ruxi {

namespace {

// The text that an export gives for an attachment, or else the slot's own name.
std::string settingsOf(const Slot& slot, const Json& psd) {
    for (const Json& each : memberOf(psd, "slots"))
        if (memberOf(each, "attachment") == slot.attachment->name)
            return strict::textOr(each, "name", slot.data->name);
    return slot.data->name;
}

}  // namespace

CustomData::CustomData(std::string_view text) : slotName(text) {
    for (const std::string& piece : splitText(text, ';')) {
        // The first piece that isn't empty becomes the name, even when it is a setting itself.
        if (name.empty()) name = piece;
        const std::size_t sign = piece.find('=');
        if (sign == 0 || sign == std::string::npos) continue;
        // The value ends at a second "=": "a=b=c" gives "b". Without one the count is far too
        // large, and substr stops at the end of the piece.
        const std::string value = piece.substr(sign + 1, piece.find('=', sign + 1) - sign - 1);
        if (!value.empty()) values[piece.substr(0, sign)] = value;
    }
}

std::string CustomData::value(std::string_view key) const {
    const auto found = values.find(key);
    return found == values.end() ? "" : found->second;
}

std::vector<std::string> CustomData::list(std::string_view key) const {
    const std::string text = value(key);
    // One comma is enough to make "_" part of the names: "a_b,c" gives "a_b" and "c", while "a_b"
    // gives "a" and "b".
    return splitText(text, text.find(',') == std::string::npos ? '_' : ',');
}

// Read once, from the attachments that the slots show at this moment; a later change of attachment
// does not alter the entries.
SkeletonCustomData::SkeletonCustomData(const Skeleton& skeleton, const std::optional<Json>& psd)
    : rootConfig_(psd ? strict::textOr(memberOf(*psd, "skeleton"), "config", "") : skeleton.data().config) {
    for (const Slot& slot : skeleton.slots) {
        if (!psd)
            slotsToCustomData_[slot.data] = CustomData(slot.data->name);
        else if (slot.attachment)
            slotsToCustomData_[slot.data] = CustomData(settingsOf(slot, *psd));
    }
}

const CustomData* SkeletonCustomData::getTargetCustomData(const Slot& slot) const {
    const auto found = slotsToCustomData_.find(slot.data);
    return found == slotsToCustomData_.end() ? nullptr : &found->second;
}

}  // namespace ruxi
