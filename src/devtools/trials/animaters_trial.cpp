/*
 * Puts sprays, a curve, three effects, a pair of countdowns and a packed sprite sheet on one trial
 * layer. The panel, countdown group and sheet group are made first, because the steps after them
 * place buttons or children there. The countdowns and the sheet are rebuilt by their buttons, and
 * a rebuild empties just its own group, so the rest of the layer stays as it was. Results are told
 * through showLine.
 */
#include "devtools/trials/animaters_trial.h"

#include "devtools/trials/trial_button.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/container.h"
#include "engine/time/clock.h"
#include "lib/graphics/pictures.h"
#include "lib/system/screen.h"
#include "spare/animations/countdowns.h"
#include "spare/animations/sprays.h"
#include "spare/graphics/bezier.h"
#include "spare/graphics/magnet.h"
#include "spare/graphics/sprite_cut.h"
#include "spare/graphics/sprite_sheet_packer.h"

namespace ruxi::devtools {

using spare::Bezier, spare::ClockBar, spare::SpriteCut, spare::SpriteSheetPacker, spare::TimeLine,
    spare::createSpray, spare::createSpray1, spare::createSpray2, spare::createSpriteCut;

namespace {

std::string sticker(const std::string& name) {
    return "assets/images/scene/draw/export/pasters/" + name + ".png";
}

}  // namespace

void AnimatersTrial::init(const std::any&) {
    const Bounds area = screen().bounds();
    panel_ = createIn<Container>(layer(), area.centre().x, area.centre().y, area.width(), area.height());
    countdowns_ = createIn<Group>(layer(), 768, 640);
    sheet_ = createIn<Group>(layer(), 1130, 1560);
    addSprays();
    addCurve();
    addEffects();
    startCountdowns();
    addButton("fuse", "bottomCenter", 0, [this] { startCountdowns(); });
    addButton("pack", "bottomRight", 40, [this] { pack(); });
}

// The button becomes a child of the panel, which covers the screen's bounds, and the magnet then
// moves it to the named edge or corner. So panel_ has to exist before the first call, which
// already comes from addSprays.
void AnimatersTrial::addButton(const std::string& name, const char* where, double sideways,
                               std::function<void()> onTap) {
    const Ref<Group> button = addTrialButton(*panel_, name, {}, std::move(onTap));
    spare::magnet::alignTo(where, *button, {sideways, 40});
}

void AnimatersTrial::addSprays() {
    const std::vector sprays = {createSpray1(layer()), createSpray2(layer()), createSpray(layer())};
    for (std::size_t i = 0; i < sprays.size(); ++i) {
        sprays[i]->anchorY = 1;
        sprays[i]->translate(288 + 480.0 * i, 520);
        // At rest a spray stands on its middle frame, so there is something to see before the
        // first tap; a sequence of 30 frames rests on frame 15.
        sprays[i]->setFrame(sprays[i]->sequence().count / 2);
        sprays[i]->ended.add([this, i] { showLine("spray " + std::to_string(i + 1) + " has fallen"); });
    }
    // The button keeps its own copy of the references, as the local vector ends with this method.
    // A replay has to go back to frame 0, because a spray rests halfway and may also be tapped in
    // mid-play.
    addButton("spray", "bottomLeft", 40, [sprays] {
        for (const Ref<Sprite>& spray : sprays) {
            spray->setFrame(0);
            spray->play();
        }
    });
}

void AnimatersTrial::startCountdowns() {
    countdowns_->removeChildren();
    // The old ticker has to stop before it is replaced. Its callback holds the removed pair but
    // reads ticker_ from this object, so when it finished it would clear the new timer.
    timerMgr.clearTimer(ticker_);
    const Ref<TimeLine> fuse = createIn<TimeLine>(*countdowns_, 3);
    const Ref<ClockBar> bar = createIn<ClockBar>(*countdowns_, 3);
    bar->y = 140;
    showLine("three seconds");
    ticker_ = timerMgr.setInterval(tickTime, [=, this] {
        fuse->clock(1);
        bar->run(1);
        // Both have to stop before the end is told; while one still runs, the tick just returns.
        if (!fuse->isStoped() || !bar->isStoped()) return;
        showLine("time is up");
        timerMgr.clearTimer(ticker_);
    });
}

void AnimatersTrial::addCurve() {
    Bezier curve({0, 400, 60, -100, 420, 520, 520, 40});
    curve.translate(120, 1350);
    // Raising the degree keeps the shape and adds a control point: the four points given above
    // become five, and those are what the thin line and the dots show.
    curve.degreeUp();
    createIn<Line>(layer(), curve.controlPoints, 6)->setFillColor(house::shadow);
    std::vector<Vec2> points;
    // Samples 41 points with both ends included, at 0, 0.025, 0.05 and so on up to 1. The divisor
    // is a double, since whole numbers would give 0 for all but the last point.
    for (int i = 0; i <= 40; ++i) points.push_back(curve.eval(i / 40.0));
    createIn<Line>(layer(), points, 20)->setFillColor(house::tomato);
    for (const Vec2 point : curve.controlPoints)
        createIn<Circle>(layer(), point.x, point.y, 14)->setFillColor(house::ink);
}

void AnimatersTrial::addEffects() {
    createIn<Rect>(layer(), 768, 1040, 1440, 360, 32)->setFillColor(house::cocoa);
    double x = 288;
    for (const std::string effect : {"aura", "resize", "erase"}) {
        const Ref<Image> image = createIn<Image>(layer(), sticker("owl"), x, 1010);
        image->fill.effect = effect;
        image->fill.effect.set("scale_x", 0.5);
        image->fill.effect.set("scale_y", 0.5);
        createIn<Text>(layer(), {.text = effect, .x = x, .y = 1180, .size = 44, .font = Font::rounded});
        x += 480;
    }
}

void AnimatersTrial::pack() {
    sheet_->removeChildren();
    SpriteSheetPacker packer("packed", Folder::temporary);
    for (const std::string name : {"star", "house", "bee", "boat", "heart"}) {
        const Ref<SpriteCut> image = createSpriteCut(stage(), sticker(name), sticker(name), {});
        image->name = name;
        packer.addImage(image);
    }
    packer.pack();
    // The sheet is read back only if it could be written. A failure of either step ends in the
    // same message, with the sheet group already emptied.
    const std::optional<SheetInfo> info =
        packer.writeSpriteFile() ? getSheetInfo("packed", Folder::temporary) : std::nullopt;
    if (!info) return showLine("the sheet could not be written");

    // One scale for both axes fits the longer side into 600: a sheet of 1200 by 800 is shown at
    // 0.5.
    sheet_->xScale = sheet_->yScale = 600 / std::max(packer.width(), packer.height());
    for (const auto& [name, index] : info->frameIndex) {
        const Frame& frame = info->sheet->frame(index);
        // Puts the frames where they lie in the sheet, with the sheet's middle at the group's
        // origin. In a sheet 1200 wide, a frame at x 0 goes to -600. That is its left edge, hence
        // the zero anchors below.
        const Ref<Image> image =
            createIn<Image>(*sheet_, info->sheet->picture(index), frame.width, frame.height,
                            frame.x - packer.width() / 2, frame.y - packer.height() / 2);
        image->name = "packed " + name;
        image->anchorX = image->anchorY = 0;
        image->strokeWidth = 4;
        image->strokeColour = house::shade;
    }
    showLine(std::to_string(info->sheet->count()) + " frames read back");
}

}  // namespace ruxi::devtools
