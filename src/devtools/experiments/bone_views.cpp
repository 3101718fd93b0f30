/*
 * Shows the walker in two experiments, one of them with its skeleton drawn over it. The subclass
 * hooks into the figure's update and draws the lines anew each time, so they follow the moving
 * bones.
 */
#include "devtools/experiments/bone_views.h"

#include "devtools/experiments/helpers.h"
#include "engine/dialogs/house_look.h"
#include "skeleton/view/spine_animation.h"

namespace ruxi::devtools {

namespace {

class SpineWithBones : public SpineAnimation {
  public:
    using SpineAnimation::SpineAnimation;

    bool isDebug = false;  // shows each bone as a dot, with a line to its parent and one along its length

  private:
    void build() override {
        // The base builds the figure first, so the group of lines is added after it and lies on
        // top.
        SpineAnimation::build();
        lines_ = createIn<Group>(*this);
        onUpdate = [this] { drawBones(); };
    }

    void drawBones() {
        // Old lines go before the flag is tested; otherwise switching it off would leave the last
        // ones standing.
        lines_->removeChildren();
        if (!isDebug) return;
        for (const Bone& bone : skeleton.bones) {
            // A bone's own origin, put through its world transform, is its joint. With a length of
            // 40, the local point (40, 0) gives its tip in the same way. A root has no parent and
            // gets no joining line.
            const Vec2 origin = bone.world.apply(Vec2());
            if (bone.parent) addLine(bone.parent->world.apply(Vec2()), origin, 3, house::sky);
            addLine(origin, bone.world.apply(Vec2{bone.data->length, 0}), 10, house::sunflower);
        }
    }

    void addLine(Vec2 from, Vec2 to, double width, const Colour& colour) {
        createIn<Line>(*lines_, {from, to}, width)->strokeColour = colour;
    }

    Ref<Group> lines_;
};

}  // namespace

void TestAnimationDebug::init(const std::any&) {
    const Ref<SpineAnimation> figure = createIn<SpineAnimation>(layer(), "walker");
    putInTheMiddle(*figure);
    figure->play(0, "");
}

void TestDrivingWheel::init(const std::any&) {
    const Ref<SpineWithBones> figure = createIn<SpineWithBones>(layer(), "walker");
    putInTheMiddle(*figure);
    figure->isDebug = true;
    figure->play(0, "walk", {.loop = true});
    addControl("isDebug", [figure] { figure->isDebug = !figure->isDebug; });
}

}  // namespace ruxi::devtools
