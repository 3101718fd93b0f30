#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "picture.h"

namespace content {

// Many small pictures in one file, with a frame list beside it.
struct Sheet {
    struct Frame {
        int x, y, width, height;
    };
    std::vector<Frame> frames;
    int width = 0, height = 0;

    // Places frames in rows, 4 apart, at most `widest` across.
    explicit Sheet(const std::vector<Size>& sizes, int widest = 2048);

    // The list as the program reads it; names are numbered from 1.
    std::string text(const std::vector<std::string>& names = {}) const;
    Picture paint(const std::vector<Picture>& pictures) const;
};

}  // namespace content
