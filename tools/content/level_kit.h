#pragma once

#include "drawing.h"
#include "sheets.h"
#include "short_form.h"

namespace content {

// The pictures that levels are built of: one SVG, which becomes a sheet and its sheet document.
// Pictures named "flag-1", "flag-2" … are also the animation "flag".
class Kit {
  public:
    struct Item {
        Group group;
        Sheet::Frame frame;
        Json shapes;  // in the short form, about the picture's middle

        ruxi::Vec2 size() const { return {double(group.width), double(group.height)}; }
    };

    explicit Kit(const std::filesystem::path& svg);

    const std::string name;
    const Drawing drawing;

    const Item& item(const std::string& id) const;  // throws when there is none
    bool hasAnimation(const std::string& id) const { return drawing.find(id + "-1") != nullptr; }
    Json sheetDocument() const;
    Picture paint(const HouseStyle& style) const;

  private:
    Json animation(const std::string& id) const;

    std::vector<Item> items_;  // the highest first
    Sheet sheet_{{}};
};

}  // namespace content
