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
    bool drawn = false;           // holds anything besides the frame
    int line = 0;

    bool has(const char* mark) const { return marks.contains(mark); }
};

// The house style sheet: given to every SVG, and the list of classes that may be used.
struct HouseStyle {
    std::string css;
    std::set<std::string> classes;

    explicit HouseStyle(const std::filesystem::path& file);
    std::string fill(const std::string& name) const;  // "#F2563C"
};

// One SVG file. Lists its groups without drawing anything; draws them one at a time.
class Drawing {
  public:
    explicit Drawing(const std::filesystem::path& file);

    const std::vector<Group>& groups() const { return list; }
    const std::filesystem::path& path() const { return file; }
    const Group* find(const std::string& id) const;

    std::string where(const Group& group) const;  // "file:line: "id": "

    // What is wrong with the file, each fault as "file:line: reason".
    std::vector<std::string> faults(const HouseStyle& style) const;

    struct Options {
        int margin = 0;        // wider than the frame on each side
        double scale = 1;      // pixels for one unit
        std::string css = {};  // rules beside the house style
    };
    Picture render(const Group& group, const HouseStyle& style, const Options& options) const;
    Picture render(const Group& group, const HouseStyle& style) const {
        return render(group, style, Options{});
    }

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
