/*
 * Fills the screen with one page and leads from it to the drawing course or back to the catalogue.
 * `open` clears the view and lets `createPage` choose between the free mode, a new character and a
 * saved document. The role name noted there is joined in `go` with the combination that the page
 * has at that moment.
 */
#include "app/ui/scene_morphing/scene_morphing.h"

#include "app/courses/morphing_config.h"
#include "app/courses/tutorial_draw_params.h"
#include "app/ui/scene_morphing/custom_page.h"
#include "engine/files/file.h"
#include "lib/graphics/display.h"
#include "lib/graphics/pictures.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"

namespace ruxi::morphing {

void SceneMorphing::open(const MorphingParams& params) {
    while (view().count() > 0) view().child(0)->removeSelf();
    pageNo = params.pageNo;
    repeatFill(*addFullScreenColorBackground(view(), {1, 1, 1}), "assets/images/scene/game/grid.png");
    page_ = createPage(params);
    // Without a page the screen is left at once, before it touches the defaults, the music or the
    // loading screen.
    if (!page_) {
        gotoScene(scene_info::items({.pageNo = pageNo}), transition::back());
        return;
    }
    if (params.allowance) componentDefaults.allowance = *params.allowance;
    sndMgr.fadeCommonBg();
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

// Nothing when the parameters name no character.
Ref<Page> SceneMorphing::createPage(const MorphingParams& params) {
    // Free mode is decided first, so role name and document are ignored here; without a factory
    // there is no page.
    if (params.isFreeMode) return newFreePage_ ? newFreePage_(*this, params) : nullptr;
    if (params.dataDir.empty()) {
        roleName_ = params.roleName;
        if (!Character{roleName_}.isValid()) return nullptr;
        return createIn<CustomPage>(view(), *this, roleName_);
    }
    const SavedDrawing entry{params.dataDir};
    const std::optional<MorphDocument> document = loadMorphDocument(entry);
    if (!document) return nullptr;
    roleName_ = document->character.typeName;
    return createIn<CustomPage>(view(), *this, entry, *document);
}

std::function<void(bool)> SceneMorphing::afterSaving(const SavedDrawing& entry,
                                                     std::function<void(bool)> done) {
    // Whether the folder exists is asked now, while the callback is made: after saving it would
    // exist for a new entry too. The reference to the scene keeps it alive until the saving has
    // ended.
    return [self = Ref(this), wasListed = fileExists(entry.folder()), done = std::move(done)](bool isSafe) {
        if (isSafe && wasListed) {
            self->pageNo = 1;
            setVariable("galleryPageNo", 1);
        }
        done(isSafe);
    };
}

void SceneMorphing::go() {
    const Character character{.typeName = roleName_, .combinationKey = page_->getCurrentCombinationKey()};
    gotoSceneBehindLoading(
        scene_info::tutorial_draw({.character = character, .isOwnCharacter = page_->isChanged()}),
        transition::forward());
}

void SceneMorphing::back() {
    gotoSceneBehindLoading(scene_info::items({.pageNo = pageNo}), transition::back());
}

}  // namespace ruxi::morphing
