#include "services/server/listing.h"

#include <algorithm>

#include "engine/files/folders.h"
#include "engine/net/address.h"
#include "services/json_fields.h"

namespace ruxi::services {

namespace {

constexpr std::size_t mostItems = 1000;

int wholeOf(const Json& item, const char* key) {
    return static_cast<int>(std::clamp(numberOf(item, key), -1e6, 1e6));
}

}  // namespace

std::string OnlineItem::pathOf(const std::string& file) const {
    if (!tb.ends_with("/thumb.png") || !isSafeName(tb) || hasControlCharacters(tb)) return "";
    return tb.substr(0, tb.rfind('/') + 1) + file;
}

std::optional<Listing> readListing(std::string_view text) {
    const Json answer = decodeObject(text), items = memberOf(answer, "items");
    if (!items.is_array()) return std::nullopt;
    Listing listing{.thumbUrl = textOf(answer, "thumb_url")};
    for (const Json& item : items) {
        if (listing.items.size() == mostItems) break;
        if (idOf(item, "id").empty()) continue;
        listing.items.push_back({.id = idOf(item, "id"),
                                 .tb = textOf(item, "tb"),
                                 .url = textOf(item, "url"),
                                 .dn = wholeOf(item, "dn"),
                                 .status = wholeOf(item, "status")});
    }
    return listing;
}

}  // namespace ruxi::services
