#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/geometry.h"

namespace ruxi {

// The words behind a layer's name, "close;button=1;anchor=r,t", that steer how it
// is built. Screens may read words of their own.
class LayoutSetting {
  public:
    LayoutSetting() = default;
    explicit LayoutSetting(const std::string& text);

    bool has(std::string_view key) const { return values_.contains(key); }
    bool isOn(std::string_view key) const { return get(key) == "1"; }
    std::string get(std::string_view key) const;                     // empty when it is not there
    double number(std::string_view key) const;                       // 0 when it is none
    const std::set<std::string>& anchor() const { return anchor_; }  // edges: L, R, T, B

  private:
    std::map<std::string, std::string, std::less<>> values_;
    std::set<std::string> anchor_;
};

// A layer of a layout, or a group of them.
struct LayoutRecord {
    std::string key;       // unique among its siblings
    std::string filePath;  // of its picture; also given where the program puts something else in its place
    double x = 0, y = 0;   // its centre in the document, at its edge of the screen
    double width = 0, height = 0;
    std::optional<Vec2> scale;
    LayoutSetting setting;
    bool isGroup = false;
    std::vector<LayoutRecord> children;  // back to front
};

struct Layout {
    double contentWidth = 0, contentHeight = 0;
    std::vector<LayoutRecord> layout;  // back to front
};

// By the name of a layout under "assets/psd/", or by the path of its file. Shared
// by all who hold it. Throws when the file is missing or is invalid.
std::shared_ptr<const Layout> createLayoutJson(const std::string& name);

// The folder of its pictures.
std::string getImagePath(const std::string& name);

}  // namespace ruxi
