#pragma once

#include <filesystem>
#include <memory>

#include "../picture.h"
#include "crayon.h"

namespace content {

// Lets the program's own brushes paint recordings. May be asked by many threads at once: one of its own
// draws, and only from the first recording on.
class Painter {
  public:
    // `resources` holds the brush tips.
    explicit Painter(std::filesystem::path resources);
    ~Painter();

    Picture paint(const Recording& recording);

  private:
    struct Work;
    std::unique_ptr<Work> work;
};

}  // namespace content
