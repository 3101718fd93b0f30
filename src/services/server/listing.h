#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ruxi::services {

// A drawing that a child has sent in.
struct OnlineItem {
    std::string id;
    std::string tb;   // path of its "thumb.png" on the file host; its other files lie beside it
    std::string url;  // where its small thumbnail is, if not there
    int dn = 0;       // downloads
    int status = 0;   // 1 passed, 2 recommended, -1 rejected

    // The path of one of its files. Empty when `tb` is not a safe path of that form.
    std::string pathOf(const std::string& file) const;
};

struct Listing {
    std::vector<OnlineItem> items;  // 1,000 at most
    std::string thumbUrl;           // base address of the file host
};

// Nothing when the text is no such list. Items without an id are left out.
std::optional<Listing> readListing(std::string_view text);

}  // namespace ruxi::services
