/*
 * Reads an SVG with libxml2, lists the groups that have a frame, and draws them one at a time with
 * librsvg. The constructor walks the tree once and keeps three things: the groups, the words that
 * faults later holds against the house rules, and the document as text with a placeholder for its
 * view. The tree itself is then freed. render fills the placeholder with the frame of one group
 * and parses that text afresh, so drawing one group leaves nothing behind for the next.
 */
#include "drawing.h"

#include <librsvg/rsvg.h>
#include <libxml/parser.h>
#include <libxml/tree.h>

#include <cmath>
#include <cstdio>
#include <cstring>
#include <iterator>
#include <regex>
#include <sstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace content {

namespace {

// Stands in the kept document where the frame of the group to draw is filled in.
constexpr const char* kView = "the frame of a group";

// A missing attribute and an empty one both give an empty string. libxml2 hands over a copy, which
// has to be freed here.
std::string attribute(xmlNode* node, const char* name) {
    xmlChar* value = xmlGetNoNsProp(node, BAD_CAST name);
    std::string result = value ? reinterpret_cast<char*>(value) : "";
    xmlFree(value);
    return result;
}

// Splits at white space; a word that stands twice is kept once.
std::set<std::string> wordsOf(const std::string& text) {
    std::istringstream in(text);
    return {std::istream_iterator<std::string>(in), {}};
}

// Moves (x, y) by the translations of a node and its parents; false where something else than moving happens.
bool placeInDocument(xmlNode* node, double& x, double& y) {
    // Climbs until it reaches the document node, which is no element. Pure translations can be
    // added in any order, so going from the inside out gives the right sum.
    for (; node && node->type == XML_ELEMENT_NODE; node = node->parent) {
        const std::string transform = attribute(node, "transform");
        if (transform.empty()) continue;
        double dx = 0, dy = 0;
        int end = 0;
        // Tries the form with two numbers first. %n is not counted in sscanf's result, and it is
        // reached only after the closing bracket, so an end of 0 means the text broke off earlier.
        // "translate(10)" fails here for want of a separator and goes to the second form with dy =
        // 0.
        if (std::sscanf(transform.c_str(), " translate ( %lf%*[ ,]%lf ) %n", &dx, &dy, &end) < 2 || !end) {
            dy = 0;
            if (std::sscanf(transform.c_str(), " translate ( %lf ) %n", &dx, &end) < 1 || !end) return false;
        }
        // Anything left over is another transform: in "translate(3,4) scale(2)" reading stops
        // before "scale", so the node is refused.
        if (size_t(end) != transform.size()) return false;
        x += dx;
        y += dy;
    }
    return true;
}

}  // namespace

HouseStyle::HouseStyle(const fs::path& file) : css(readFile(file)) {
    // Comments are blanked out first, so a class named only in a comment does not count as
    // existing. [^] also matches line breaks, and the lazy *? stops at the first end of a comment.
    const std::string plain = std::regex_replace(css, std::regex(R"(/\*[^]*?\*/)"), " ");
    // A name must begin with a letter, which keeps decimals such as ".5" out of the list.
    const std::regex name(R"(\.([A-Za-z][\w-]*))");
    for (std::sregex_iterator i(plain.begin(), plain.end(), name), end; i != end; ++i)
        classes.insert((*i)[1]);
}

// Finds a colour only if the class name stands right before the brace, fill is the first
// declaration and the value has six hex digits. Throws otherwise.
std::string HouseStyle::fill(const std::string& name) const {
    std::smatch found;
    const std::regex rule("\\." + name + R"(\s*\{\s*fill:\s*(#[0-9A-Fa-f]{6}))");
    if (!std::regex_search(css, found, rule))
        throw std::runtime_error("house.css has no colour \"" + name + "\"");
    return found[1];
}

std::string Drawing::where(const Group& group) const {
    return file.string() + ":" + std::to_string(group.line) + ": \"" + group.id + "\": ";
}

// Throws only if the file cannot be read or parsed. Other faults are gathered in early, so that
// one run can report them all.
Drawing::Drawing(const fs::path& file) : file(file) {
    const std::string text = readFile(file);
    // The parser may not use the network and prints nothing itself; its message is fetched with
    // xmlGetLastError below. The unique_ptr frees the tree on a throw too.
    std::unique_ptr<xmlDoc, void (*)(xmlDoc*)> doc(
        xmlReadMemory(text.data(), int(text.size()), file.c_str(), nullptr,
                      XML_PARSE_NONET | XML_PARSE_NOERROR | XML_PARSE_NOWARNING),
        xmlFreeDoc);
    if (!doc) {
        const xmlError* error = xmlGetLastError();
        throw std::runtime_error(file.string() + ":" + std::to_string(error ? error->line : 0) + ": " +
                                 (error && error->message ? error->message : "not an SVG"));
    }
    xmlNode* root = xmlDocGetRootElement(doc.get());

    std::map<std::string, xmlNode*> byId;
    std::vector<std::pair<std::string, xmlNode*>> boxes;
    const auto fault = [&](int line, const std::string& reason) {
        early.push_back(file.string() + ":" + std::to_string(line) + ": " + reason);
    };
    // A lambda cannot call itself by name, so it is handed itself as an argument.
    const auto visit = [&](auto& self, xmlNode* node) -> void {
        if (node->type != XML_ELEMENT_NODE) return;
        const std::string element = reinterpret_cast<const char*>(node->name);
        const int line = int(xmlGetLineNo(node));
        // An entry with an empty attribute name stands for the element itself; faults tells the
        // two kinds apart by that.
        words.push_back({element, "", "", line});
        for (xmlAttr* a = node->properties; a; a = a->next) {
            const std::string name = reinterpret_cast<const char*>(a->name);
            words.push_back({element, name, attribute(node, name.c_str()), line});
        }
        if (const std::string id = attribute(node, "id"); !id.empty()) {
            // emplace keeps the first node with an id, so a frame is matched with that one.
            if (!byId.emplace(id, node).second) fault(line, "the id \"" + id + "\" stands twice in the file");
            if (id.ends_with(".box")) boxes.emplace_back(id.substr(0, id.size() - 4), node);
        }
        for (xmlNode* child = node->children; child; child = child->next) self(self, child);
    };
    visit(visit, root);

    // Frames are matched only after the walk, when all ids are known, so a frame need not come
    // after its group. A continue drops the group from the list; a fault without one keeps it.
    for (const auto& [id, node] : boxes) {
        const int line = int(xmlGetLineNo(node));
        if (!byId.contains(id)) {
            fault(line, "\"" + id + ".box\" frames no group \"" + id + "\"");
            continue;
        }
        // A group draws something if it has any element besides its frame.
        const auto holdsMore = [box = node](xmlNode* group) {
            // Looks at direct children only, and text or comments between them do not count.
            for (xmlNode* child = group->children; child; child = child->next)
                if (child->type == XML_ELEMENT_NODE && child != box) return true;
            return false;
        };
        double v[4] = {};
        const char* names[] = {"x", "y", "width", "height"};
        // A missing attribute reads as 0. That is a valid x or y, but a missing width or height is
        // caught by the size check below.
        for (int i = 0; i < 4; ++i) v[i] = std::atof(attribute(node, names[i]).c_str());
        // Moves only the corner. Width and height are taken as written, which holds only as long
        // as nothing is scaled or turned.
        if (!placeInDocument(node, v[0], v[1])) {
            fault(line, "\"" + id + "\": the frame may be moved (translate), not turned or scaled");
            continue;
        }
        Group group{
            .id = id, .marks = wordsOf(attribute(node, "class")), .drawn = holdsMore(byId[id]), .line = line};
        int* whole[] = {&group.x, &group.y, &group.width, &group.height};
        bool good = true;
        for (int i = 0; i < 4; ++i) {
            *whole[i] = int(std::lround(v[i]));
            // The tolerance forgives the tiny errors of adding decimals. A frame at 12.5 is
            // rounded to 13, is off by 0.5 and gets reported.
            good = good && std::abs(v[i] - *whole[i]) < 1e-6;
        }
        if (!good) fault(line, "\"" + id + "\": the frame does not lie on whole units");
        if (group.width < 1 || group.height < 1 || group.width > 2048 || group.height > 2048) {
            fault(line, "\"" + id + "\": pictures are 1 to 2048 units wide and high");
            continue;
        }
        if (id.ends_with(".jpg") && (group.width % 16 || group.height % 16))
            fault(line, "\"" + id + "\": the sides of a JPEG are multiples of 16");
        list.push_back(std::move(group));
    }

    // librsvg makes its layers as large as the view, so each group is drawn as a document of its own size.
    xmlSetProp(root, BAD_CAST "viewBox", BAD_CAST kView);
    // Without a width and height of its own, the document takes its proportions from the viewBox
    // alone, which render sets for each group.
    xmlUnsetProp(root, BAD_CAST "width");
    xmlUnsetProp(root, BAD_CAST "height");
    xmlChar* dump = nullptr;
    int size = 0;
    xmlDocDumpMemory(doc.get(), &dump, &size);
    source.assign(reinterpret_cast<char*>(dump), size_t(size));
    xmlFree(dump);
}

// The pointer leads into the drawing's own list, so it is good only while the drawing lives. Null
// if no group has the id.
const Group* Drawing::find(const std::string& id) const {
    for (const Group& group : list)
        if (group.id == id) return &group;
    return nullptr;
}

// Returns the faults found while reading, followed by breaches of the house rules in document
// order. Neither the constructor nor render throws for these, so a caller has to ask.
std::vector<std::string> Drawing::faults(const HouseStyle& style) const {
    static const std::set<std::string> barred = {
        "style", "text", "image", "filter", "script", "linearGradient", "radialGradient", "foreignObject"};
    static const std::set<std::string> looks = {"fill",         "stroke",         "color",   "stop-color",
                                                "fill-opacity", "stroke-opacity", "opacity", "style"};
    // Class names that pass without a rule in house.css.
    static const std::set<std::string> marks = {"tile", "tile-x", "open", "tint", "traced", "fill", "step"};
    std::vector<std::string> result = early;
    for (const Word& word : words) {
        std::string reason;
        if (word.attribute.empty()) {
            if (barred.contains(word.element)) reason = "<" + word.element + "> is not used in our pictures";
        } else if (looks.contains(word.attribute)) {
            // "none" is no colour, so it may be written directly.
            if (word.value != "none")
                reason = word.attribute + "=\"" + word.value +
                         "\": colours come from the classes of house.css only";
        } else if (word.attribute == "class") {
            for (const std::string& name : wordsOf(word.value))
                if (!style.classes.contains(name) && !marks.contains(name))
                    reason = "house.css has no class \"" + name + "\"";
        } else if (word.attribute == "href" && !word.value.starts_with("#")) {
            reason = "\"" + word.value + "\": only shapes of the same file can be used";
        }
        if (!reason.empty())
            result.push_back(file.string() + ":" + std::to_string(word.line) + ": " + reason);
    }
    return result;
}

Picture Drawing::render(const Group& group, const HouseStyle& style, const Options& options) const {
    GError* error = nullptr;
    // Turns a failed librsvg call into an exception that names the file, line and group. The
    // message is copied before the GError holding it is freed.
    const auto check = [&](bool good) {
        if (good) return;
        const std::string reason = error ? error->message : "cannot be drawn";
        g_clear_error(&error);
        throw std::runtime_error(where(group) + reason);
    };
    const int margin = options.margin, width = group.width + 2 * margin, height = group.height + 2 * margin;
    std::string document = source;
    // The margin widens the view on all four sides: a frame at 10, 20 of 100 by 50 with a margin
    // of 5 becomes "5 15 110 60".
    document.replace(document.find(kView), std::strlen(kView),
                     std::to_string(group.x - margin) + " " + std::to_string(group.y - margin) + " " +
                         std::to_string(width) + " " + std::to_string(height));
    const std::unique_ptr<RsvgHandle, void (*)(void*)> handle(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(document.data()), document.size(), &error),
        g_object_unref);
    check(handle != nullptr);
    // The extra rules come last, so they win over house rules of equal weight.
    const std::string css = style.css + options.css;
    check(rsvg_handle_set_stylesheet(handle.get(), reinterpret_cast<const guint8*>(css.data()), css.size(),
                                     &error));

    // The picture needs whole pixels, but the area drawn into keeps its exact size, so the scale
    // stays true: 101 units at 0.5 give a picture 51 wide and a drawing 50.5 wide.
    Picture picture(int(std::lround(width * options.scale)), int(std::lround(height * options.scale)));
    const Pen pen(picture);
    const RsvgRectangle all{0, 0, width * options.scale, height * options.scale};
    // Draws only the element with this id and what it holds, at its place in the document, so
    // neighbours that reach into the frame stay out of the picture.
    check(rsvg_handle_render_layer(handle.get(), pen, ("#" + group.id).c_str(), &all, &error));
    return picture;
}

}  // namespace content
