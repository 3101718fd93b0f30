/*
 * Hangs a rope from a start object to one or more end objects. The texture comes from an object in
 * the level, which is then hidden and copied for the segments, or from a picture in the ropes
 * folder. The rope is either a fake one, updated with the frames, or a physical one kept among the
 * joints. Both are wrapped as level parts, so the level can remove them like its other parts.
 */
#include "lib/physics/ropes.h"

#include "engine/display/image.h"
#include "levels/actions/action_table.h"
#include "levels/documents/lh_sprite.h"
#include "levels/runtime/helper.h"

namespace ruxi::levels {

namespace {

// Gives both kinds of rope the removeSelf() of a level part. The part owns the rope and builds it
// in place from the arguments.
template <class Rope>
struct RopePart : LevelPart {
    template <class... Args>
    explicit RopePart(Args&&... args) : rope(std::forward<Args>(args)...) {}
    void removeSelf() override { rope.removeSelf(); }

    Rope rope;
};

// Shown, although its model is hidden.
Ref<DisplayObject> copyOf(const Ref<Shape>& model, Group& parent) {
    // If no sprite can be made from the model's info, the code goes on to the plain rectangle
    // below.
    if (const Ref<LHSprite> sprite = model.as<LHSprite>())
        if (const Ref<LHSprite> copy =
                LHSprite::spriteWithInfo(parent, sprite->spriteInfo, sprite->settings)) {
            copy->isVisible = true;
            return copy;
        }
    // Takes the unscaled size; the scale is set on the segment in addBody.
    const Ref<Rect> copy = createIn<Rect>(parent, 0, 0, model->width(), model->height());
    copy->fill = model->fill;
    copy->tint = model->tint;
    return copy;
}

// Copies of a level object, with its own shapes and materials if it has a body.
RopeTexture textureOf(const Ref<Shape>& model) {
    // A mirrored model has a negative scale, which would make a negative size: a width of 40 at
    // -0.5 gives 20.
    const Vec2 scale{std::abs(model->xScale), std::abs(model->yScale)};
    RopeTexture texture{{model->width() * scale.x, model->height() * scale.y},
                        [model](Group& parent) { return copyOf(model, parent); }};
    const LevelObject* fields = levelObject(model);
    if (!fields || !fields->physicProperties) return texture;
    // The properties are captured as a copy, so the texture does not depend on the model's fields
    // later. Without them addBody stays unset.
    texture.addBody = [properties = *fields->physicProperties, scale](DisplayObject& segment, double share) {
        // The scale goes on before scaledFixtures() gets the segment, so that shapes and picture
        // agree. At a model scale of 0.5 and a share of 0.5 the segment has 0.25.
        segment.xScale = scale.x * share;
        segment.yScale = scale.y * share;
        physics::BodyOptions options = properties.body;
        options.type = physics::BodyType::dynamic;
        options.fixtures = scaledFixtures(segment, properties);
        physics::addBody(segment, options)->setSensor(false);
    };
    return texture;
}

// A model goes out of sight and, for a rope with bodies, out of the way.
RopeTexture takeTexture(const Action& action) {
    const std::string name = action.text("texture");
    if (const Ref<Shape> model = action.find(name).as<Shape>()) {
        model->isVisible = false;
        // A fake rope leaves the model's body as it was.
        if (const Ref<physics::Body> body = physics::bodyOf(*model); body && !action.flag("fake")) {
            body->setType(physics::BodyType::fixed);
            body->setSensor(true);
        }
        return textureOf(model);
    }
    const std::string path = "assets/images/ropes/" + name + ".png";
    // A slash could lead out of the ropes folder, so such a name counts as missing, like one
    // without a recorded size.
    if (name.find('/') != std::string::npos || !recordedSize(path))
        throw missingError("rope texture", name, action.target);
    return RopeTexture::ofPicture(path);
}

void hangRope(LevelContext& ctx, Action& action) {
    // The ends are looked up before takeTexture() changes the model, so an error thrown here
    // leaves it visible.
    const Ref<DisplayObject> start = action.require(action.text("start"));
    RopePoints ends;
    for (const std::string& name : namesIn(action.text("end"))) ends.push_back(action.require(name));
    const RopeTexture texture = takeTexture(action);

    if (action.flag("fake")) {
        const Ref<RopePart<FakeRope>> part = new RopePart<FakeRope>(start, ends, texture);
        part->rope.startUpdate();
        return ctx.enterFrames.add(part);
    }
    const RopeOptions options{.density = action.number("density"),
                              .bounce = action.number("bounce"),
                              .friction = action.number("friction"),
                              .groupIndex = static_cast<int>(action.number("groupIndex"))};
    ctx.physicsJoints.add(new RopePart<PhysicsRope>(start, ends, texture, options));
}

}  // namespace

// The defaults are read from RopeOptions, so an order without numbers gives the same rope as the
// plain options.
ActionTypes ropeActions() {
    const RopeOptions usual;
    return {{"rope",
             Listed::inVocabulary,
             {textProperty("start", {}).required(), textProperty("end", {}).required(),
              textProperty("texture", {}).required(), numberProperty("density", usual.density, 0, 10000),
              numberProperty("bounce", usual.bounce, 0, 10000),
              numberProperty("friction", usual.friction, 0, 10000),
              numberProperty("groupIndex", usual.groupIndex, -100, 100), flagProperty("fake", false)},
             runs(hangRope)}};
}

}  // namespace ruxi::levels
