#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "strokes/drawing/course_config.h"

// What the tools of the car page offer. Limits and wheel sizes are those of course_config.h.

namespace ruxi::car {

inline const std::string drawImages = "assets/images/scene/draw/";
inline const std::string buttonImages = drawImages + "buttons/", wheelImages = drawImages + "wheels/",
                         attachmentImages = drawImages + "attachments/";

inline constexpr std::array<course::BrushButton, 7> brushes{{{"brush2.png", "default"},
                                                             {"brush0.png", "brush34"},
                                                             {"brush_stars2.png", "brush_stars2"},
                                                             {"brush_stars1.png", "brush_stars1"},
                                                             {"brush_hearts.png", "brush_hearts"},
                                                             {"brush_dots.png", "brush_dots"},
                                                             {"brush_circles.png", "brush_circles"}}};

// The file names of the stock wheels, in the order of the shelf.
const std::vector<std::string>& wheels();
bool isStockWheel(const std::string& path);

// A sticker of the catalogue.
struct CatalogueEntry {
    std::string filename;
    std::string parent;  // its category
    std::string templateFile = "template.png";
    bool sprite = false, spine = false, alarm = false, particle = false;

    std::string typeName() const { return particle ? "particle" : spine ? "spine" : "all"; }
    std::string source() const;     // the picture, sprite sheet or skeleton that it is made from
    std::string cellImage() const;  // what shows it on the shelf
};
// Empty when the catalogue cannot be read.
std::vector<CatalogueEntry> attachments();
std::optional<CatalogueEntry> findAttachment(const std::string& name);

inline constexpr const char* freeScene = "car_free";
// The scene names that have a template to paint over: positions in the edition's course list.
std::vector<std::string> courses();
bool isCourse(const std::string& sceneName);
std::string courseFile(const std::string& sceneName, const std::string& filename);

}  // namespace ruxi::car
