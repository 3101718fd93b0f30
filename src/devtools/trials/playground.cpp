/*
 * Starts a physics world, loads a sample level piece into it and draws strips between pairs of its
 * sprites. The world has to run before the piece is given its physics, so build starts it first,
 * and onRemove stops it.
 */
#include "devtools/trials/playground.h"

#include "engine/dialogs/house_look.h"
#include "engine/physics/world.h"
#include "engine/time/frames.h"
#include "levels/exports/godot_loader.h"

namespace ruxi::devtools {

namespace {

// Enough to lift anything here, too little to push it through a wall.
constexpr double fingerForce = 400;

// Each pair names the two sprites between which one strip is drawn. The name left_peg stands in
// two pairs, so its strips run on from left_weight to right_peg and then to right_weight.
constexpr std::pair<const char*, const char*> strings[] = {{"bouncer_peg", "bouncer"},
                                                           {"star_peg", "star"},
                                                           {"left_peg", "left_weight"},
                                                           {"left_peg", "right_peg"},
                                                           {"right_peg", "right_weight"}};

}  // namespace

void Playground::build() {
    physics::start();
    piece_ = new levels::GodotLoader("assets/levels/export/sample.json");
    insert(piece_->view());
    piece_->addPhysics(0, 0);
    piece_->startAllPaths();
    for (const auto& [from, to] : strings) addString(*piece_->batchWithUniqueName("land"), from, to);

    dragger_ = new PhysicMtouchDragger(fingerForce);
    // Sprites without a body are skipped, and so are bodies of another type than dynamic.
    for (const Ref<DisplayObject>& object : piece_->allLevelSprites())
        if (const Ref<physics::Body> body = physics::bodyOf(*object);
            body && body->type() == physics::BodyType::dynamic)
            dragger_->addObject(object);
}

void Playground::onRemove() {
    physics::stop();
}

void Playground::addString(Group& layer, const char* from, const char* to) {
    const Ref<Rect> rect = createIn<Rect>(layer, 0, 0, 0, 6);
    // The left end is the anchor, so the strip starts at the first sprite and turns about it.
    rect->anchorX = 0;
    rect->tint = house::cocoa;
    DisplayObject* line = rect.get();
    lateFrame().add(
        [line, a = piece_->spriteWithUniqueName(from),
         b = piece_->spriteWithUniqueName(to)](const FrameEvent&) {
            // With b 30 to the right of a and 40 below, the strip is 50 long and turned by about
            // 53 degrees.
            const Vec2 way{b->x - a->x, b->y - a->y};
            line->x = a->x;
            line->y = a->y;
            line->rotation = degrees(std::atan2(way.y, way.x));
            line->setWidth(way.length());
        },
        line);
}

}  // namespace ruxi::devtools
