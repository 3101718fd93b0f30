/*
 * A drawing page with an outline canvas and a colour canvas, a row of controls, and two ways to
 * see strokes drawn again. Replay reads the stream of packer_, which the canvas manager was given,
 * and so covers the whole page; the pen uses a record of the outline canvas alone. Both put what
 * they show in replay_, and each removes what was there before it starts.
 */
#include "devtools/trials/strokes_trial.h"

#include <array>

#include "engine/display/text.h"
#include "lib/motion/floating.h"
#include "lib/start/logo.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"
#include "strokes/replay/multitouch_canvas_player.h"

namespace ruxi::devtools {

namespace {

const Colour ink = Colour::fromHex("4A2F3A");
const std::array<Colour, 6> colours = {Colour::fromHex("FFD04A"), Colour::fromHex("F2563C"),
                                       Colour::fromHex("49B5E8"), Colour::fromHex("6CC66A"),
                                       Colour::fromHex("F57FB3"), Colour::fromHex("8B5A3C")};

}  // namespace

void StrokesTrial::onCreate() {
    const Screen area = screen();
    createIn<Rect>(view(), area.CX, area.CY, area.RW, area.RH)->setFillColor(Colour::fromHex("FBF6EA"));
    // The packer must exist before the manager that receives it. It is kept because replay reads
    // the stream from this same object.
    packer_ = packStream();
    drawing_ = createIn<CanvasManager>(
        view(), {.width = area.RW, .height = area.RH, .packer = packer_, .drawingBounds = area.bounds()},
        static_cast<DrawingPage&>(*this));
    drawing_->translate(area.CX, area.CY);
    addControls();
    // Same choice as the outline control makes, so that the page can be drawn on before any
    // control is pressed.
    use(1, {"brush_test04", 26, ink});
}

void StrokesTrial::onShow(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo();
}

void StrokesTrial::addControls() {
    struct Control {
        const char* name;
        Callback<> onRelease;
    };
    // Layer 1 takes the outline, and layer 2 the colour, the spray and the eraser. Undo works on
    // the canvas chosen last, while clear wipes both.
    const Control controls[] = {
        {"outline",
         [this] {
             use(1, {"brush_test04", 26, ink});
         }},
        {"color",
         [this] {
             // The comma fixes the order: the colour moves on first, and the brush then gets the
             // new one.
             nextColour(), use(2, {"brush_test06", 56, colours[colour_]});
         }},
        {"spray",
         [this] {
             nextColour(), use(2, {"brush_test06", 110, colours[colour_]});
         }},
        {"eraser",
         [this] {
             use(2, {"brushEraser", 60, ink});
         }},
        {"undo", [this] { drawing_->getCurrentCanvas().undo(); }},
        {"clear",
         [this] {
             drawing_->outlineCanvas().clear();
             drawing_->colorCanvas().clear();
         }},
        {"replay", [this] { replay(); }},
        {"pen", [this] { demonstrate(); }},
    };
    double x = screen().L + 100;
    for (const Control& control : controls) {
        const Ref<Group> button = createIn<Group>(view(), x, screen().B - 50);
        button->name = control.name;
        createIn<Rect>(*button, 0, 0, 170, 70, 35)->setFillColor(Colour::fromHex("FFFFFF"));
        createIn<Text>(*button, {.text = control.name, .size = 34, .font = Font::rounded, .colour = ink});
        // The action is copied into the button, because the array of controls is gone once this
        // method returns.
        component::add<component::Button>(*button, {.onRelease = [act = control.onRelease] { act(); }});
        x += 190;
    }
}

void StrokesTrial::use(int layer, const BrushLook& brush) {
    drawing_->setCurrentCanvas(layer);
    drawing_->setDrawable(true);
    drawing_->brush() = BaseBrush(brush);
}

void StrokesTrial::nextColour() {
    // With six colours, index 5 is followed by 0.
    colour_ = (colour_ + 1) % colours.size();
}

// The page as it is on the left, and drawn anew on the right.
void StrokesTrial::replay() {
    if (replay_) replay_->removeSelf();
    const Screen area = screen();
    replay_ = createIn<Group>(view(), area.CX, area.CY);
    const Ref<Rect> panel = createIn<Rect>(*replay_, 0, 0, area.RW, area.RH / 2 + 40);
    panel->setFillColor(Colour::fromHex("E4E4E4"));
    panel->addTouchListener([this](TouchEvent& event) {
        // A finished touch on the panel closes the replay. The field is emptied before the group
        // is removed, so that the next replay finds null and does not remove it again.
        if (event.phase == TouchPhase::ended) std::exchange(replay_, nullptr)->removeSelf();
        return true;
    });
    // The two panes are centred a quarter of the width to either side: on a screen 1536 wide they
    // lie at -384 and 384, each 748 wide.
    for (const double side : {-0.25, 0.25})
        createIn<Rect>(*replay_, side * area.RW, 0, area.RW / 2 - 20, area.RH / 2)->setFillColor(1, 1, 1);
    // Colour goes in before the outline, so that the lines stay on top. Both pictures are shown at
    // half the screen's size, over the left pane.
    for (const MultitouchCanvas* canvas : {&drawing_->colorCanvas(), &drawing_->outlineCanvas()})
        createIn<Image>(*replay_, Picture(canvas->texture()), area.RW / 2, area.RH / 2, -area.RW / 4, 0);
    // The number of canvases matches the two of the page. The player is then moved by a quarter of
    // the width and halved, so that it fits the right pane.
    const auto player =
        createIn<MultitouchCanvasPlayer>(*replay_, {.numCanvas = 2, .drawSpeed = 20}, packer_->stream());
    player->x = area.RW / 4;
    player->scale(0.5, 0.5);
    player->onAllComplete.add([this] {
        const auto confetti = createIn<Floating>(*replay_, "assets/images/scene/game/win/ribbon", 200);
        confetti->translate(-replay_->x, -replay_->y);  // it falls through the whole screen
        confetti->start();
    });
    player->play();
}

// The outline is recorded, wiped and drawn again in blue by a crayon.
void StrokesTrial::demonstrate() {
    if (replay_) replay_->removeSelf();
    // The record has to be taken before the player below asks for its data.
    drawing_->outlineCanvas().record();
    replay_ = createIn<Group>(view());
    const Ref<Group> crayon(new Group);
    // Anchored at its top left corner and moved by -10 each way, the picture has the origin of the
    // group 10 units inside that corner. Moving the group therefore carries this point of the
    // crayon to the given place.
    createIn<Image>(*crayon, "assets/images/scene/draw/crayon.png")->anchorX = 0;
    const Ref<DisplayObject> picture = crayon->child(0);
    picture->anchorY = 0;
    picture->translate(-10, -10);
    const auto player = createIn<RecordPlayer>(
        *replay_, {.crayon = crayon}, drawing_->outlineCanvas().getRecordData(), Colour::fromHex("0066CC"));
    player->translate(screen().CX, screen().CY);
    // Inserted after the player, so that the crayon lies above the lines it seems to draw.
    replay_->insert(crayon);
    // The page is dimmed so that the blue lines stand out against it, and gets its full strength
    // back when the player has finished.
    drawing_->alpha = 0.25;
    player->onAllComplete.add([this, crayon] {
        crayon->isVisible = false;
        drawing_->alpha = 1;
    });
    player->play();
}

}  // namespace ruxi::devtools
