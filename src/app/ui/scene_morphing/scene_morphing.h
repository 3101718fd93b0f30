#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/drawings/saved_drawings.h"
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
    bool isFreeMode = false;          // the page comes from the screen's factory
};

}  // namespace ruxi

namespace ruxi::morphing {

// What the screen needs of a page.
class Page : public Group {
  public:
    // The character to draw. An empty key stands for a random mixture.
    virtual CombinationKey getCurrentCombinationKey() const = 0;
    // The child has made something that goes with the page.
    virtual bool isChanged() const { return false; }
};

// Where a child puts a character together, to draw it afterwards. With an unknown role or a damaged
// document it logs that, and returns to the catalogue.
class SceneMorphing : public MyScene {
  public:
    // Makes the page of the free mode in the screen's view, or nothing.
    using PageFactory = std::function<Ref<Page>(SceneMorphing&, const MorphingParams&)>;
    explicit SceneMorphing(PageFactory newFreePage = {}) : newFreePage_(std::move(newFreePage)) {}

    int pageNo = 1;  // of the catalogue

    bool isBusy() const override { return page_ && page_->isChanged(); }

    void go();            // on to the course of the page's character
    virtual void back();  // to the catalogue
    // Makes the callback for saving an entry. It notes that an entry that was saved before is on the first
    // page of the gallery now, and calls `done`.
    std::function<void(bool)> afterSaving(const SavedDrawing& entry, std::function<void(bool)> done);

  protected:
    void onCreate() override { open(info<MorphingParams>()); }
    void onDestroy() override { page_ = nullptr; }
    // Shows a page, in place of all that was there.
    void open(const MorphingParams& params);

  private:
    Ref<Page> createPage(const MorphingParams& params);

    PageFactory newFreePage_;
    std::string roleName_;
    Ref<Page> page_;
};

}  // namespace ruxi::morphing
