#include "strokes/records/remote_touch.h"

#include <algorithm>

#include "engine/files/json_member.h"
#include "strokes/records/stroke_step.h"

namespace ruxi {

namespace {

std::optional<TouchPhase> phaseOf(const Json& value) {
    if (value == "began") return TouchPhase::began;
    if (value == "moved") return TouchPhase::moved;
    if (value == "ended") return TouchPhase::ended;
    if (value == "cancelled") return TouchPhase::cancelled;
    return std::nullopt;
}

}  // namespace

std::optional<RemoteTouch> readRemoteTouch(std::string_view text) {
    const JsonResult json = decodeJson(text);
    if (!json || !json.value->is_object()) return std::nullopt;
    const Json& value = *json.value;
    const std::optional<TouchPhase> phase = phaseOf(memberOf(value, "phase"));
    const Json &x = memberOf(value, "x"), &y = memberOf(value, "y"), &id = memberOf(value, "id");
    if (!phase || !x.is_number() || !y.is_number() || !id.is_string() ||
        id.get_ref<const std::string&>().empty())
        return std::nullopt;
    RemoteTouch touch{.phase = *phase, .id = {.text = id.get<std::string>()}};
    touch.place = StrokePoint::rounded({x.get<double>(), y.get<double>()}).place();
    touch.layer = memberOf(value, "layer") == 2 ? 2 : 1;
    if (memberOf(value, "n").is_string()) touch.brush = readBrushLook(value);
    return touch;
}

std::vector<std::string_view> recordsOf(std::string_view batch) {
    constexpr std::size_t mostRecords = 512, longestRecord = 512;
    std::vector<std::string_view> records;
    while (!batch.empty() && records.size() < mostRecords) {
        const std::string_view record = batch.substr(0, batch.find(';'));
        batch.remove_prefix(std::min(record.size() + 1, batch.size()));
        if (!record.empty() && record.size() <= longestRecord) records.push_back(record);
    }
    return records;
}

}  // namespace ruxi
