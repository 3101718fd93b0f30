#pragma once

#include <set>

#include "devtools/test_base.h"
#include "engine/physics/body.h"
#include "lib/physics/physic_mtouch_dragger.h"
#include "lib/physics/ropes.h"

namespace ruxi::devtools {

// Taps set nodes, and the button hangs a rope through them. Fingers drag every body.
class TestJoint : public TestBase {
  public:
    TestJoint() : TestBase("TestJoint") {}

  private:
    void init(const std::any& params) override;
    void onRemove() override;
    void addFixedBody(const Ref<DisplayObject>& object, const physics::BodyOptions& options);
    void addNode(Vec2 place);
    void createRope();
    void onDrag(const TouchEvent& event);

    Ref<PhysicMtouchDragger> mdragger_;
    std::set<const DisplayObject*> fixedObjects_;  // dynamic only while a finger holds them
    Ref<DisplayObject> startObject_, createRopeButton_;
    RopePoints endObjects_;
};

}  // namespace ruxi::devtools
