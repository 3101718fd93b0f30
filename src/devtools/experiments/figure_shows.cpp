/*
 * Shows figures from the game outside a level: each test owns a context, builds its objects with
 * it in init, and ends it in onRemove before handing on to TestBase.
 */
#include "devtools/experiments/figure_shows.h"

#include "app/car/painting/draw_layer.h"
#include "levels/runtime/role.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

void TestSpineCanvas::init(const std::any&) {
    const Ref<car::DrawLayer> sheet = createIn<car::DrawLayer>(layer(), *ctx_, "kite", nullptr);
    sheet->show(300);
    sheet->start();
    createIn<Rect>(layer(), screen().CX, screen().CY, 64, 64)->setFillColor(1, 0, 0);
}

void TestSpineCanvas::onRemove() {
    ctx_->removeSelf();
    TestBase::onRemove();
}

void TestSpinePlay::init(const std::any&) {
    const Ref<levels::Role> role = levels::newRole({"car", *ctx_}, layer(), "walker");
    role->isVisible = true;
    role->translate(screen().CX, screen().CY);
    // The timer keeps its own reference to the role, since no member holds one.
    timerMgr.setTimeout(2000, [role] { role->playAnim("walk", {.loop = true}); });
    createIn<SpineAnimation>(layer(), "walker");
}

void TestSpinePlay::onRemove() {
    ctx_->onExit();
    TestBase::onRemove();
}

}  // namespace ruxi::devtools
