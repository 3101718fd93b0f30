#pragma once

#include <filesystem>
#include <vector>

#include "job.h"
#include "picture.h"

namespace content {

// One place on a contact sheet.
struct Cell {
    std::string name;
    std::vector<Picture> pictures;  // side by side
    int x = 0, y = 0, width = 0, height = 0;
};
Cell wholeCell(const std::string& name, Picture picture);
void writeSheet(std::vector<Cell> cells, const std::string& title, const std::filesystem::path& file);

// One sheet for each job that makes pictures: every picture at natural size (at most 240 units), named, on
// house paper; buttons also at 80, tinted pictures in three colours, tiles repeated, layouts as a whole
// screen.
void writeContactSheets(const std::vector<Job>& jobs, const std::filesystem::path& folder);

}  // namespace content
