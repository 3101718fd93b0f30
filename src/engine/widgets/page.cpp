/*
 * Flattens an HTML page into a list of titles, headings, items, paragraphs and pictures. libxml2
 * builds the tree, and PageReader walks it in document order, gathering text in one open block.
 * Block elements and pictures close that block; inline ones just change the style handed down to
 * their children. Bold and link ranges are byte positions in the block's text.
 */
#include "engine/widgets/page.h"

#include <libxml/HTMLparser.h>

#include <map>
#include <memory>

namespace ruxi {

namespace {

using Kind = PageBlock::Kind;

constexpr std::size_t mostBlocks = 400, mostTextBytes = 64 << 10;

const std::map<std::string_view, Kind>& blockKinds() {
    // Those that map to paragraph merely break the text. They leave the kind from outside as it
    // is, so a p within an li stays an item.
    static const std::map<std::string_view, Kind> kinds = {
        {"h1", Kind::title},     {"h2", Kind::heading},  {"h3", Kind::heading},    {"h4", Kind::heading},
        {"li", Kind::item},      {"p", Kind::paragraph}, {"div", Kind::paragraph}, {"tr", Kind::paragraph},
        {"ul", Kind::paragraph}, {"ol", Kind::paragraph}};
    return kinds;
}

std::string_view textOf(const xmlChar* text) {
    return text ? reinterpret_cast<const char*>(text) : "";
}

std::string attribute(const xmlNode* node, const char* name) {
    // xmlGetProp returns a copy that the caller has to free, or null without such an attribute,
    // which gives an empty text here.
    xmlChar* const value = xmlGetProp(node, reinterpret_cast<const xmlChar*>(name));
    const std::string text(textOf(value));
    xmlFree(value);
    return text;
}

class PageReader {
  public:
    std::vector<PageBlock> read(const xmlNode* root) {
        walk(root, {});
        // Text after the last block element is still open.
        endBlock();
        return std::move(blocks_);
    }

  private:
    // What the elements around a node make of it.
    struct Style {
        Kind kind = Kind::paragraph;
        bool isBold = false;
        std::string url;
    };

    // The parser limits the depth.
    void walk(const xmlNode* node, const Style& style) {
        for (; node && blocks_.size() < mostBlocks; node = node->next) {
            if (node->type == XML_TEXT_NODE) write(textOf(node->content), style);
            if (node->type == XML_ELEMENT_NODE) enter(node, style);
        }
    }

    // The style comes by value: changes reach the children but not the siblings that follow.
    void enter(const xmlNode* element, Style style) {
        const std::string_view name = textOf(element->name);
        if (name == "head" || name == "script" || name == "style") return;
        // Not at the start of a block, where it would make an empty first line.
        if (name == "br" && !block_.text.empty()) block_.text += '\n';
        if (name == "b" || name == "strong") style.isBold = true;
        if (name == "a") style.url = attribute(element, "href");
        if (name == "img") {
            endBlock();
            block_ = {.kind = Kind::picture, .text = attribute(element, "src")};
            // The picture is closed at once, so that later text doesn't join its address. Without
            // a src the text is empty and endBlock() drops it.
            return endBlock();
        }
        const auto kind = blockKinds().find(name);
        if (kind == blockKinds().end()) return walk(element->children, style);
        if (kind->second != Kind::paragraph) style.kind = kind->second;
        endBlock();
        walk(element->children, style);
        // Keeps the text that follows the element out of its block.
        endBlock();
    }

    // Any run of white space is one blank, and none at the ends of a line.
    void write(std::string_view words, const Style& style) {
        std::string& text = block_.text;
        const std::size_t start = text.size();
        for (const char sign : words) {
            // In UTF-8 the further bytes of a character look like 10xxxxxx. The limit lets them
            // through, so no character is cut in half.
            const bool isContinuation = (sign & 0xC0) == 0x80;
            if (textBytes_ >= mostTextBytes && !isContinuation) break;
            // Without the cast, bytes from 0x80 on could be negative and pass for blanks.
            const bool isBlank = static_cast<unsigned char>(sign) <= ' ';
            // Looks at the block's text, not just at this node's, so a blank on both sides of a
            // tag gives a single one.
            if (isBlank && (text.empty() || text.back() == ' ' || text.back() == '\n')) continue;
            text += isBlank ? ' ' : sign;
            ++textBytes_;
        }
        // Nothing was added, so there is no range to note and the kind stays.
        if (text.size() == start) return;
        block_.kind = style.kind;
        // The end is exclusive: "see" and a linked "here" give 4 to 8. Links count as bold too.
        if (style.isBold || !style.url.empty()) block_.bold.push_back({start, text.size()});
        if (!style.url.empty()) block_.links.push_back({{start, text.size()}, style.url});
    }

    void endBlock() {
        // When nothing but blanks is found, npos + 1 wraps to 0 and the whole text goes.
        block_.text.erase(block_.text.find_last_not_of(" \n") + 1);
        if (!block_.text.empty()) blocks_.push_back(std::move(block_));
        block_ = {};
    }

    std::vector<PageBlock> blocks_;
    PageBlock block_;
    // Counts over all blocks of the page, without the breaks from br.
    std::size_t textBytes_ = 0;
};

}  // namespace

std::vector<PageBlock> parsePage(std::string_view html) {
    const std::unique_ptr<xmlDoc, void (*)(xmlDoc*)> document(
        htmlReadMemory(html.data(), static_cast<int>(html.size()), nullptr, "UTF-8",
                       HTML_PARSE_RECOVER | HTML_PARSE_NOERROR | HTML_PARSE_NOWARNING | HTML_PARSE_NONET),
        xmlFreeDoc);
    // The blocks hold their own strings, so the tree can be freed on return.
    return document ? PageReader().read(xmlDocGetRootElement(document.get())) : std::vector<PageBlock>();
}

}  // namespace ruxi
