#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

#include "picture.h"

namespace content {

// A group of an SVG that becomes a picture: `<g id="x">` with the frame `<rect id="x.box">`.
struct Group {
    std::string id;
    int x = 0, y = 0, width = 0, height = 0;
    std::set<std::string> marks;  // classes of the frame besides "box": tile, tile-x, open, tint
    int line = 0;

    bool has(const char* mark) const { return marks.contains(mark); }
};

// The house style sheet: given to every SVG, and the list of classes that may be used.
struct HouseStyle {
    std::string css;
    std::set<std::string> classes;

    explicit HouseStyle(const std::filesystem::path& file);
};

// One SVG file. Lists its groups without drawing anything; draws them one at a time.
class Drawing {
  public:
    explicit Drawing(const std::filesystem::path& file);

    const std::vector<Group>& groups() const { return list; }
    const Group* find(const std::string& id) const;

    // What is wrong with the file, each fault as "file:line: reason".
    std::vector<std::string> faults(const HouseStyle& style) const;

    // Draws one group, `margin` wider than its frame on each side.
    Picture render(const Group& group, const HouseStyle& style, int margin = 0,
                   const std::string& moreCss = {}) const;

  private:
    struct Word {
        std::string element, attribute, value;
        int line;
    };
    std::filesystem::path file;
    std::string source;  // the document, to be given the frame of one group as its view
    std::vector<Group> list;
    std::vector<Word> words;  // attributes that matter for the rules
    std::vector<std::string> early;
};

}  // namespace content
