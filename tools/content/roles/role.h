#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "../drawing.h"
#include "outline.h"

namespace content {

// A kind of body part that characters of a role exchange.
struct Part {
    std::string type;
    std::vector<std::string> bones;
    std::string on;        // the part that carries it; empty: the root
    bool core = false;     // its neighbours take their places from it
    bool carries = false;  // exchanged without what sits on it
    bool drawn = true;     // with strokes; else shown as a picture
    double zoom = 1;       // of the lesson
    int label = 0;         // the character whose part stands for all on a tab
};

// A family of characters, from its role.json.
struct Role {
    std::string name;
    std::filesystem::path folder;
    std::vector<Part> parts;               // in the order of the lesson
    std::vector<std::string> backToFront;  // bones
    int characters = 0;                    // 0.svg, 1.svg …
    int drawings = 0;                      // all files; those beyond the characters hold pictures only

    const Part& partOf(const std::string& bone) const;
    std::filesystem::path drawing(int number) const;
};
// Throws Faults where a rule of roles is broken.
Role readRole(const std::filesystem::path& folder);

// What stands in the group of one bone.
struct BoneArt {
    struct Area {
        std::string colour;  // a class of the house style
        std::vector<Line> edges;
    };
    std::vector<Area> areas;
    std::vector<std::vector<Line>> steps;  // of the lesson
    int line = 0;                          // in the file
};

// One character: the art of its drawn bones, and the frames of those that are pictures.
struct Character {
    std::filesystem::path file;
    int number = 0;
    std::map<std::string, BoneArt> bones;
    std::map<std::string, Group> pictures;
};
// Throws Faults where the drawing misses something or holds what it may not.
Character readCharacter(const Role& role, int number, const HouseStyle& style);

}  // namespace content
