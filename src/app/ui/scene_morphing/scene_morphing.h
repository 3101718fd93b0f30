#pragma once

#include <optional>
#include <string>

#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_info.h"
#include "skeleton/variants/combination.h"

namespace ruxi {

struct MorphingParams {
    int pageNo = 1;  // of the catalogue, to return to
    std::string roleName;
    // A morph document to show in place of a new character: "data/", its name and "/".
    std::string dataDir;
    std::optional<double> allowance;  // becomes the default of all parts
};

}  // namespace ruxi

namespace ruxi::morphing {

// What the screen needs of a page.
class Page : public Group {
  public:
    // The character to draw. An empty key stands for a random mixture.
    virtual CombinationKey getCurrentCombinationKey() const = 0;
};

// Where a child puts a character together, to draw it afterwards. With an unknown role or a damaged
// document it logs that, and returns to the catalogue.
class SceneMorphing : public MyScene {
  public:
    int pageNo = 1;  // of the catalogue

    void go();    // on to the course of the page's character
    void back();  // to the catalogue

  protected:
    void onCreate() override;
    void onDestroy() override { page_ = nullptr; }

  private:
    Ref<Page> createPage(const MorphingParams& params);

    std::string roleName_;
    Ref<Page> page_;
};

}  // namespace ruxi::morphing
