#pragma once

#include <string>

#include "engine/display/group.h"
#include "engine/files/folders.h"
#include "lib/system/callback.h"

namespace ruxi::spare {

struct SharedImage {
    std::string filename;
    Folder baseDir = Folder::documents;
    std::string message, url;
};

// Shares images behind the parental gate. A screen keeps one as a member: after one right answer it
// asks no more.
class Share {
  public:
    // `sheet` opens the device's share sheet. A desktop has none, and the simulator opens none.
    explicit Share(Callback<const SharedImage&> sheet = {}) : sheet_(std::move(sheet)) {}
    Share(const Share&) = delete;
    ~Share();

    void share(const SharedImage& image);

  private:
    Callback<const SharedImage&> sheet_;
    Ref<Group> gate_;
    bool hasPassed_ = false;
};

}  // namespace ruxi::spare
