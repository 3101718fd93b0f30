#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/display/text_layout.h"

namespace ruxi {

struct PageLink {
    TextRange range;
    std::string url;  // as it is written
};

// What stands on lines of its own in a page.
struct PageBlock {
    enum class Kind { title, heading, paragraph, item, picture };
    Kind kind = Kind::paragraph;
    std::string text;             // of a picture: its address
    std::vector<TextRange> bold;  // links are bold too
    std::vector<PageLink> links;
};

// Reads HTML in UTF-8, however broken. Scripts and styles are ignored, and so is what follows
// the first 400 blocks or 64 KB of text.
std::vector<PageBlock> parsePage(std::string_view html);

}  // namespace ruxi
