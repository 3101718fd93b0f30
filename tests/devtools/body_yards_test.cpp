// Joints, bodies, motions, node animation, breaking and carving, in their yards.

#include "engine/display/capture.h"
#include "engine/physics/world.h"
#include "engine/time/easing_names.h"
#include "levels/actions/carving.h"
#include "levels/actions/node_animation.h"
#include "levels/destruction/destructible_group.h"
#include "levels/runtime/role.h"
#include "lib/math/geometry.h"
#include "lib/system/screen.h"
#include "yard_fixture.h"

namespace ruxi::levels {

namespace {

using physics::BodyType;

// Adds lookups by object name to the yard, and helpers that drive, watch, break and carve. They
// work on the level that is open, so a test opens one first.
struct BodyYards : devtools::YardFixture {
    Ref<physics::Body> body(const std::string& name) { return physics::bodyOf(*object(name)); }
    Vec2 place(const std::string& name) { return {object(name)->x, object(name)->y}; }
    void visit(const std::string& station, double time = 200) {
        driveTo(station);
        wait(time);
    }
    // The box that an object's origin stays in for a while.
    Bounds wayOf(const std::string& name, double time) {
        // Starts as a single point and grows with the place after each step of 17. An object at
        // rest gives a width and height of exactly 0, which some tests compare without tolerance.
        Bounds way{place(name).x, place(name).y, place(name).x, place(name).y};
        for (; time > 0; time -= 17) {
            wait(17);
            way = way.united(place(name));
        }
        return way;
    }
    // Gives the text of a ProgramError, or an empty string if the orders pass. Any other exception
    // goes through and fails the test.
    std::string errorOf(const std::string& orders, const std::string& name) {
        try {
            runActions(ctx(), orders, object(name));
        } catch (const ProgramError& error) {
            return error.what();
        }
        return "";
    }
    // Finds the pieces as the sibling just before the whole object in their parent. This holds
    // only while nothing is inserted between the two and the whole is still in its parent.
    Ref<DestructibleGroup> piecesOf(const std::string& name) {
        const Group& parent = *object(name)->parent();
        return parent.child(parent.indexOf(object(name).get()) - 1).as<DestructibleGroup>();
    }
    // Counts the pieces that still hold. Loose ones stay children for a while, so this can be less
    // than the group's count().
    int intactOf(const std::string& name) {
        return std::ranges::count_if(piecesOf(name)->children(), [](const Ref<DisplayObject>& piece) {
            return piece.as<DestructiblePiece>()->isDestructiblePiece;
        });
    }
    // Of a point of the road.
    Vec2 onScreen(Vec2 point) { return cart().localToContent(point); }
    // The point is given on the road and converted, but the radius is passed on as it is. The
    // tests read the result as whether any ground was cut.
    bool carve(Vec2 point, double radius) {
        return carveTerrain(ctx(), Cutter::round(onScreen(point), radius));
    }
};

TEST_F(BodyYards, BoundPairsAreKeptByTheirOrder) {
    open("trials/joints");
    const int joints = physics::jointCount();
    visit("hitch");
    // The balloon must keep this distance while the cart drives, which shows that the new joint
    // really ties them together.
    const double offset = object("balloon")->x - cart().getBody()->x;
    hold(1, 500);
    EXPECT_NEAR(object("balloon")->x - cart().getBody()->x, offset, 20);
    EXPECT_EQ(physics::jointCount(), joints + 1);
    visit("unhitch");
    // The number is how many joints there are beyond the first count. Binding the same pair again
    // replaces its joint, so the count stays at 1, while the swapped pair is a second one.
    // Unbinding a pair that is no longer bound changes nothing.
    const std::pair<const char*, int> steps[] = {{"unbind,obj1=balloon", 0},
                                                 {"bind,obj1=load,obj2=start", 1},
                                                 {"bind,obj1=load,obj2=start,type=2", 1},
                                                 {"bind,obj1=start,obj2=load", 2},
                                                 {"unbind,obj1=load,obj2=start", 1},
                                                 {"unbind,obj1=load,obj2=start", 1}};
    for (const auto& [order, more] : steps) {
        run(order, "hook");
        EXPECT_EQ(physics::jointCount(), joints + more) << order;
    }
    EXPECT_TRUE(body("start")->isSensor());
    EXPECT_NE(errorOf("bind,obj2=nobody", "hook"), "");
}

TEST_F(BodyYards, JointsAreMadeDrivenAndRemoved) {
    open("trials/joints");
    visit("pin", 600);
    // y grows downwards: the bob has dropped but hangs 250 from its nail. Once unpinned it falls
    // on, past 1100.
    EXPECT_GT(object("bob")->y, 800);
    EXPECT_NEAR(distance(place("bob"), place("nail")), 250, 3);
    visit("unpin", 1500);
    EXPECT_GT(object("bob")->y, 1100);

    visit("motor");
    EXPECT_NEAR(body("sails")->angularVelocity(), 90, 1);
    // The action that runAction returns stays in control of the joint, so an update through it
    // turns the running motor from 90 to -30.
    runAction(ctx(), "lh_joint_ctrl,pattern=mill", object("hub"))->onControlUpdate({.motorSpeed = -30});
    wait(100);
    EXPECT_NEAR(body("sails")->angularVelocity(), -30, 1);
    EXPECT_NE(errorOf("lh_joint_ctrl,pattern=[", "hub"), "");

    EXPECT_NEAR(object("load")->y, 800, 5);
    // The load hangs near 800 until its joint is cut, and then must fall by about 500 or more.
    visit("snip", 1500);
    EXPECT_GT(object("load")->y, 1300);
}

TEST_F(BodyYards, EachStationChangesItsBody) {
    open("trials/bodies");
    // These are held from the start because the vanish station removes crate and box, and its
    // check asks the objects themselves.
    const Ref<DisplayObject> crate = object("crate"), box = object("box"), ghost = object("ghost");
    // The stations are visited in this order within one open level. The times matter: after a jump
    // the cart must still be in the air at 300, while the cage gets 5000 to show that its prisoner
    // stays within 600 of the screen.
    const struct {
        const char* station;
        double time;
        std::function<bool()> holds;
    } cases[] = {
        {"drop", 1500, [&] { return object("rock")->y > 1300; }},
        {"catch", 1500, [&] { return std::abs(object("log")->y - 850) < 50; }},
        {"vanish", 500, [&] { return crate->isRemoved() && box->isRemoved(); }},
        {"paint", 200,
         [&] {
             return ghost->alpha == 0.5 && ghost->rotation == 45 && ghost.as<Shape>()->tint.b < 0.7 &&
                    levelObject(ghost)->marks["ext_id"].toText() == "centre";
         }},
        {"kick", 500, [&] { return object("ball")->y < 1100; }},
        {"unbody", 200, [&] { return !body("feather"); }},
        {"rebody", 1000, [&] { return object("feather")->y > 550; }},
        {"jump", 300, [&] { return cart().isInTheAir(); }},
        {"cage", 5000,
         [&] { return inset(screen().bounds(), -600).contains(object("prisoner")->worldPlace()); }},
    };
    for (const auto& [station, time, holds] : cases) {
        visit(station, time);
        EXPECT_TRUE(holds()) << station;
    }
    const int bodies = physics::bodyCount();
    // The cage station has already made a boundary, so two more orders must add no body. Switching
    // it off takes away exactly one.
    run("physic_boundary;physic_boundary", "cage");
    EXPECT_EQ(physics::bodyCount(), bodies);
    run("physic_boundary,enable=false", "cage");
    EXPECT_EQ(physics::bodyCount(), bodies - 1);
}

TEST_F(BodyYards, PropChecksItsNumbers) {
    open("trials/bodies");
    // The word maybe is no truth value, and the ball stays visible.
    run("prop,linearVelocity=100_-50,sensor=bool#true,visible=maybe", "ball");
    EXPECT_LT(distance(body("ball")->linearVelocity(), {100, -50}), 0.01);
    EXPECT_TRUE(body("ball")->isSensor() && object("ball")->isVisible);
    // A number out of range, a vector with one part and a word in place of a number are all
    // refused with the same kind of message.
    for (const char* order : {"prop,alpha=2", "prop,linearVelocity=100", "prop,x=far"})
        EXPECT_NE(errorOf(order, "ball").find("max value is"), std::string::npos) << order;
}

TEST_F(BodyYards, AForceActsUntilTheNextOneReplacesIt) {
    open("trials/bodies");
    run("set_force,value=-30", "start");
    wait(500);
    // Negative y is upwards, so the force has lifted the cart to a speed above 800. After value=0
    // takes its place, gravity turns the speed downwards again.
    EXPECT_LT(physics::bodyOf(*cart().getBody())->linearVelocity().y, -800);
    run("set_force,value=0", "start");
    wait(1500);
    EXPECT_GT(physics::bodyOf(*cart().getBody())->linearVelocity().y, 0);
}

TEST_F(BodyYards, MotionsKeepToTheirWays) {
    open("trials/motion");
    // The way is the box between the turning points, as left, top, right and bottom.
    const struct {
        const char *station, *mover;
        Bounds way;
    } cases[] = {{"sideways", "shuttle", {900, 950, 1200, 950}},
                 {"upright", "hopper", {1700, 700, 1700, 1000}},
                 {"travel", "traveller", {2300, 700, 2700, 1000}},
                 {"commute", "ferry", {3000, 950, 3300, 950}}};
    for (const auto& [station, mover, way] : cases) {
        // Does not use visit, whose extra wait would let part of the first motion pass unseen.
        driveTo(station);
        // The first span must cover the whole way. The second, which is measured after it, tells a
        // motion that repeats from one that has ended.
        const Bounds first = wayOf(mover, 4000), later = wayOf(mover, 4000);
        EXPECT_LT(distance({first.xMin, first.yMin}, {way.xMin, way.yMin}), 15) << station;
        EXPECT_LT(distance({first.xMax, first.yMax}, {way.xMax, way.yMax}), 10) << station;
        // The traveller goes once and then rests, so its second box is a point. The others go on
        // along one axis, over 300 each: 900 to 1200, 700 to 1000 and 3000 to 3300.
        const bool endsThere = std::string(station) == "travel";
        EXPECT_NEAR(later.width() + later.height(), endsThere ? 0 : 300, 15) << station;
    }
    EXPECT_EQ(object("traveller")->alpha, 0.5);

    visit("spin");
    EXPECT_NEAR(body("sails")->angularVelocity(), 90, 1);
    visit("open", 2000);
    // The barrier has swung by 80 degrees around its hinge, so its distance of 200 from there must
    // not change.
    EXPECT_NEAR(object("barrier")->rotation, -80, 2);
    EXPECT_NEAR(distance(place("barrier"), place("hinge")), 200, 2);
    EXPECT_EQ(body("barrier")->type(), BodyType::fixed);
    visit("creep");
    EXPECT_GT(wayOf("snail", 500).width(), 50);
    visit("halt");
    EXPECT_EQ(wayOf("snail", 500).width(), 0);
    EXPECT_EQ(errorOf("move_to,goal=moon", "ferry"), "Move to moon! moon not exist!");
}

TEST_F(BodyYards, ARotationEndsAtTheAngleOfItsGoal) {
    open("trials/motion");
    // 400 is a full turn and 40 more, so the sails have to stop at 40. That their body is gone
    // afterwards shows that onComplete has run.
    object("goal")->rotation = 400;
    run("rotate_to,goal=goal,speed=100,onComplete=remove_physic", "sails");
    wait(1000);
    EXPECT_NEAR(object("sails")->rotation, 40, 3);
    EXPECT_FALSE(body("sails"));
}

TEST_F(BodyYards, AMotionEndsWholly) {
    open("trials/motion");
    const int bodies = physics::bodyCount(), joints = physics::jointCount();
    // A way of 20 is short at this speed, so the wait of 200 ends within the rest of 500. The body
    // becomes static there, and the longer wait after it would show a motion that wakes up and
    // changes the body again.
    run("move_to_and_fro,dx=20,speed=600,idle=500", "ferry");
    wait(200);  // it rests at the goal
    run("physic_to_static", "ferry");
    wait(1000);
    EXPECT_EQ(body("ferry")->type(), BodyType::fixed);

    // Executes an action that runAction has already started, then changes its speed. The sails
    // turn at -70, with the sign of the order's own speed and not that of the update.
    const Ref<Action> spin = runAction(ctx(), "rotate,speed=-10", object("sails"));
    spin->execute();
    spin->onControlUpdate({.rotateSpeed = 70});
    wait(100);
    EXPECT_NEAR(body("sails")->angularVelocity(), -70, 1);
    // Without a goal or a distance the move ends at once, and its onComplete destroys the sails.
    // The hopper is destroyed in the middle of its motion.
    run("move_to,onComplete=destroy", "sails");
    wait(100);
    run("move_up_down,speed=1;destroy", "hopper");
    // The sails and the hopper are gone and the ferry keeps its body, hence two fewer. An equal
    // number of joints shows that the motions left none behind.
    EXPECT_EQ(physics::bodyCount(), bodies - 2);
    EXPECT_EQ(physics::jointCount(), joints);
}

TEST_F(BodyYards, AVehicleStandsInForItsPlaceholderAndOutlivesARotation) {
    // A record that hands out the vehicle it is given, here the cart of the player.
    struct Parked : VehicleRecord {
        Ref<Vehicle> car;
        Ref<Vehicle> getCar() const override { return car; }
    };
    open("trials/motion");
    const Ref<Parked> parked = new Parked;
    parked->car = &cart();
    // Registered under the id of the goal object, so that orders which name the goal get the cart
    // instead of that object.
    ctx().npcs.add(parked, object("goal")->idText());
    // Puts the object on the stopped cart, gives the orders and drives for 1000. If the object is
    // still within 30 of the cart, the two are joined.
    const auto follows = [&](const std::string& orders, const std::string& name) {
        cart().stopImmediately();
        object(name)->x = cart().getBody()->x;
        object(name)->y = cart().getBody()->y;
        wait(50);
        run(orders, name);
        hold(1, 1000);
        return std::abs(object(name)->x - cart().getBody()->x) < 30;
    };
    EXPECT_TRUE(follows("rotate,ext_npc=goal", "traveller"));
    run("remove_joint", "traveller");
    // Removing the joint must not take the cart's body along. The next case drives the cart, so
    // there is no point in going on without it.
    ASSERT_FALSE(cart().getBody()->isRemoved());
    // The hopper is made dynamic first, because a joint cannot pull along a body of another type.
    EXPECT_TRUE(follows("physic_to_dynamic;bind,obj2=goal", "hopper"));
}

TEST_F(BodyYards, TheLiftTakesTheCartUpAndWaitsInAPause) {
    openRoad({{"road/levelstart", "road/level2", "road/levelend"}, false});
    const Ref<DisplayObject> lift = object("lift"), box = cart().getBody();
    const Vec2 bottom = place("lift");
    // Drives in short steps until the lift has risen by 60, so that the pause falls in the middle
    // of the ride. The bound ends the loop if the lift never moves.
    for (int i = 0; i < 100 && lift->y > bottom.y - 60; ++i) hold(1, 100);
    host->togglePause();
    // Read after the pause has begun, so that both heights can be compared exactly.
    const double height = lift->y, boxHeight = box->y;
    wait(2000);
    EXPECT_EQ(lift->y, height);
    EXPECT_EQ(box->y, boxHeight);
    host->togglePause();
    for (int i = 0; i < 200 && box->x < bottom.x + 3100; ++i) hold(1, 100);
    EXPECT_GT(box->x, bottom.x + 3100);
    EXPECT_LT(std::abs(box->rotation), 30);
    // With the cart 3100 further on, the empty lift must have come down again.
    EXPECT_NEAR(lift->y, bottom.y, 4);
}

TEST_F(BodyYards, ACartThatBacksOffThePlateauGetsUpAgain) {
    openRoad({{"road/levelstart", "road/level2", "road/levelend"}, false});
    const Ref<DisplayObject> box = cart().getBody();
    const double liftX = object("lift")->x;
    // Goes past the lift, back to 700 before it and past it once more. The loops are bounded, so a
    // cart that is stuck fails the check after them and does not hang the test.
    for (int i = 0; i < 300 && box->x < liftX + 900; ++i) hold(1, 100);
    wait(4000);
    for (int i = 0; i < 100 && box->x > liftX - 700; ++i) hold(-1, 100);
    EXPECT_LT(box->x, liftX - 700);
    for (int i = 0; i < 300 && box->x < liftX + 900; ++i) hold(1, 100);
    EXPECT_GT(box->x, liftX + 900);
}

TEST_F(BodyYards, NodesFlipAndEaseWhileTheyAreSeen) {
    open("export/animation.json");
    // The three pictures follow one another: the seed is seen at 600, the bud at 1000 and the
    // bloom at 3000, each with the one before it hidden.
    visit("grow", 600);
    EXPECT_TRUE(object("seed")->isVisible);
    wait(400);
    EXPECT_TRUE(object("bud")->isVisible && !object("seed")->isVisible);
    wait(2000);
    EXPECT_TRUE(object("bloom")->isVisible && !object("bud")->isVisible);

    visit("buzz", 1000);
    const Bounds way = wayOf("bee", 1500);
    EXPECT_NEAR(way.xMax, 2700, 2);
    EXPECT_LT(object("bee").as<Shape>()->tint.a, 0.95);
    // This node is only a pose for the bee to ease towards, and is not shown itself.
    EXPECT_FALSE(object("bee_high")->isVisible);
    host->togglePause();
    EXPECT_EQ(wayOf("bee", 300).width(), 0);
    host->togglePause();
    EXPECT_GT(wayOf("bee", 300).width(), 0);
    // Drives away from the bee, which must stand still while it is out of sight.
    visit("start", 1000);
    EXPECT_EQ(wayOf("bee", 300).width(), 0);

    visit("freeze");
    const bool isUp = object("flap")->isVisible;
    wait(250);
    EXPECT_EQ(object("flap")->isVisible, isUp);
    EXPECT_NE(errorOf("animate_node,list=nobody", "bird").find("missing frame=nobody"), std::string::npos);
}

TEST_F(BodyYards, AFlipBookEndsWithItsFirstFrame) {
    open("export/animation.json");
    wait(600);
    run("destroy", "bird");
    // One look could fall into a moment when the flap is hidden anyway, so six are spread over
    // 780.
    for (int i = 0; i < 6; ++i) {
        wait(130);
        EXPECT_FALSE(object("flap")->isVisible);
    }
}

TEST_F(BodyYards, EasedPosesWithoutACycleJumpBack) {
    open("export/animation.json");
    visit("buzz");
    // Stops the bee's own animation and puts it at 2400, so that the new one has a known start.
    run("animate_mgr,state=clear;prop,x=2400", "bee");
    run("animate_node,dt=500,list=bee_high,lerp=linear,cycle=false", "bee");
    wait(450);
    // The pose is at 2700, so after 450 of 500 the bee has done nine tenths of 300 and is at 2670.
    // 100 later it is 50 into the next round, at 2430. With a cycle it would be on its way back,
    // near 2670.
    EXPECT_NEAR(object("bee")->x, 2670, 12);
    wait(100);
    EXPECT_NEAR(object("bee")->x, 2430, 22);
}

TEST_F(BodyYards, EasedGroupsMoveChildByChild) {
    open("export/animation.json");
    // The seed goes into one group and the bud into the other, and the animation eases the first
    // group towards the second. So the seed has to move towards the bud.
    const Ref<Group> first = object("cloud")->parent(), second = object("road")->parent();
    first->insert(object("seed"));
    second->insert(object("bud"));
    const Vec2 goal = place("bud") - Vec2{0, 200};
    object("bud")->y = goal.y;
    driveTo("grow", -500);
    ctx().enterFrames.add(new NodeAnimation({first, second}, {300, easingNamed("linear"), false}));
    const Bounds way = wayOf("seed", 1000);
    EXPECT_NEAR(way.yMin, goal.y, 25);
    // The bud was lifted by 200, so that is the height the seed covers. In one step of 17 out of
    // 300 it moves about 11, so the ends can be missed by a little.
    EXPECT_NEAR(way.height(), 200, 25);
    EXPECT_FALSE(second->isVisible);
}

TEST_F(BodyYards, TracksChangeTheirPicturesAndGroupsTheirLayers) {
    open("export/animation.json");
    // A name that leads out of the folder gets the same answer as a picture that is missing.
    for (const std::string name : {"../rim.png", "missing.png"})
        EXPECT_EQ(errorOf("animate_track,list=" + name, "belt"), "there is no picture " + name);
    visit("run", 700);
    const Ref<Group> belt = object("belt").as<GodotBezierTrack>()->track;
    // Looks for one segment with the new picture, since the segments need not all show the same
    // one.
    EXPECT_TRUE(std::ranges::any_of(belt->children(), [](const Ref<DisplayObject>& segment) {
        return segment.as<TrackMesh>()->material().filename.ends_with("/rim.png");
    }));
    visit("raise");
    EXPECT_EQ(object("cloud")->parent()->parent(), ctx().host->camera->getLayer("front").get());
}

TEST_F(BodyYards, AWallLosesWhatHasNoHold) {
    open("export/breaking.json");
    const Ref<DestructibleGroup> wall = piecesOf("wall");
    ASSERT_EQ(wall->count(), 16);
    EXPECT_FALSE(object("wall")->isVisible || body("wall"));
    // The wall is 4 by 4, row by row from the top. Loose pieces stay in the group until later, so
    // these indexes hold through all the hits.
    const auto hit = [&](int row, int column) {
        wall->checkConnection(wall->child(row * 4 + column).as<DestructiblePiece>());
        return intactOf("wall");
    };
    // The piece at (0, 0) falls with (0, 1) because its other neighbour, (1, 0), is already gone.
    // The last hit opens row 2 completely: its own piece and the five left above it fall, so 10
    // becomes 4, the bottom row.
    EXPECT_EQ(hit(1, 0), 15);
    EXPECT_EQ(hit(0, 1), 13);  // and the corner
    EXPECT_EQ(hit(2, 0), 12);
    EXPECT_EQ(hit(2, 1), 11);
    EXPECT_EQ(hit(2, 2), 10);
    EXPECT_EQ(hit(2, 3), 4);  // and all above the gap
    wait(1100);
    EXPECT_EQ(wall->count(), 4);

    // With detachable off, a piece that has lost its neighbours stays. All but the first are hit,
    // and that one must still be intact.
    const Ref<DestructibleGroup> firm =
        DestructibleGroup::replace(object("hammer"), {.detachable = false, .gridW = 20}, ctx().transMgr);
    const int pieces = firm->count();
    for (int i = 1; i < pieces; ++i) firm->checkConnection(firm->child(i).as<DestructiblePiece>());
    EXPECT_EQ(intactOf("hammer"), 1);
}

TEST_F(BodyYards, ThingsAreWreckedBlastedAndCleared) {
    open("export/breaking.json");
    visit("swing", 1400);
    EXPECT_LT(intactOf("wall"), 16);
    EXPECT_GT(intactOf("wall"), 0);
    wait(1400);
    EXPECT_EQ(piecesOf("wall")->count(), 0);

    visit("burst");
    // The grid has 64 cells, but the star does not fill its box, so there must be clearly fewer
    // pieces.
    EXPECT_GT(piecesOf("star")->count(), 20);
    EXPECT_LT(piecesOf("star")->count(), 60);  // of 64 cells
    EXPECT_EQ(intactOf("star"), 0);

    // Leaves the star's pieces out of the count, so that they do not disturb the comparison after
    // the slice.
    const int bodies = physics::bodyCount() - piecesOf("star")->count();
    visit("slice", 1100);
    const Ref<DestructibleGroup> cake = piecesOf("cake");
    EXPECT_LT(distance(cake->worldPlace(), object("cake")->worldPlace()), 5);
    EXPECT_EQ(physics::bodyCount(), bodies - 1);
    visit("clear", 1700);
    EXPECT_TRUE(cake->isRemoved());

    // A grid width of 0 on a hammer scaled by nine would ask for far too many cells. The count
    // must stop at mostCells, but still use more than half of them.
    run("prop,xScale=9,yScale=9;destructible,gridW=0;destructible_mgr,state=create", "hammer");
    EXPECT_GT(piecesOf("hammer")->count(), mostCells / 2);
    EXPECT_LE(piecesOf("hammer")->count(), mostCells);
}

TEST_F(BodyYards, AWreckerCallsADamageHandlerOnce) {
    open("trials/bodies");
    int calls = 0;
    levelObject(object("rock"))->marks.set("damageHandler", Value::Function([&] { ++calls; }));
    // Without gravity the ball stays where it is put, and as a sensor it touches the rock without
    // pushing it.
    physics::addBody(*object("ball"), {.isSensor = true, .gravityScale = 0});
    run("add_damage_collision,count=5", "ball");
    // On the rock, 600 above it and on it again: two touches, but the handler may be called for
    // the first alone, even with count=5.
    for (const double above : {0, 600, 0}) {
        object("ball")->x = object("rock")->x;
        object("ball")->y = object("rock")->y - above;
        wait(100);
    }
    EXPECT_EQ(calls, 1);
}

TEST_F(BodyYards, AHoleAtTheSeamOfTwoGroundsIsCutIntoBoth) {
    open("export/breaking.json");
    wait(50);
    EXPECT_TRUE(carve({4430, groundY + 10}, 130));
    // At 4430 the hole reaches 140 below groundY. At 4370, 60 to the side, it still reaches about
    // 125, since the root of 130² - 60² is 115. So both rays must pass 100 before they hit.
    for (const double x : {4370, 4430}) {
        const std::vector<physics::RayHit> hits = physics::castRay({x, groundY - 50}, {x, groundY + 300});
        ASSERT_FALSE(hits.empty());
        EXPECT_GT(hits[0].point.y, groundY + 100) << x;
    }
}

TEST_F(BodyYards, NoOrderTripsOverAnOddOrRemovedTarget) {
    const char* orders[] = {"move_to,dx=1e308,dy=-1e308,max_Force=1e308",
                            "move_to_and_fro,dx=0.2,idle=0",
                            "move_left_right,speed=10000,left=0,right=0;remove_physic",
                            "rotate_to,goal=pin,speed=-100000",
                            "bind,obj2=hammer,frequency=-1e30",
                            "lh_create_joint,name=weld,other=hammer",
                            "physic_boundary,left=false,right=false,top=false,bottom=false",
                            "animate_node,dt=-5,lerp=linear,cycle=false",
                            "animate_track,dt=0",
                            "destructible_terrain",
                            "destructible,gridW=1000,density=0;destructible_mgr,state=blast,impulse=1000000",
                            "prop,xScale=0;destructible;destructible_mgr,state=blast",
                            "add_to_layer,name=front",
                            "to_physic;set_velocity,w=100000;add_damage_collision,count=0"};
    // Each target gets a fresh level, but within it the orders pile up on the same object. The
    // second pass puts a remove before each order, so it meets a target that has left the scene;
    // the Ref keeps it usable.
    for (const char* name : {"start", "cake", "star"}) {
        open("export/breaking.json");
        const Ref<DisplayObject> target = object(name);
        for (const char* first : {"", "remove;"})
            for (const char* order : orders) {
                try {
                    runActions(ctx(), std::string(first) + order, target);
                } catch (const ProgramError&) {
                    // A level may be refused; it must not crash, or fail later in a timer.
                }
                // Gives timers and physics a chance to act on what the order has left behind.
                wait(50);
                // One infinite or undefined part makes the whole sum so, and one check covers the
                // three.
                EXPECT_TRUE(std::isfinite(target->x + target->y + cartPlace().x)) << name << " " << order;
            }
    }
}

TEST_F(BodyYards, PiecesLookLikeWhatTheyWereCutFrom) {
    open("export/breaking.json");
    const Ref<Role> role = newRole({"car", ctx()}, *object("star")->parent(), "walker");
    role->isVisible = true;
    for (const Ref<DisplayObject>& whole : {object("hammer"), object("cake"), Ref<DisplayObject>(role)}) {
        whole->x = 700;
        whole->y = 800;
        whole->rotation = 30;
        // Mirrored, stretched and turned, so that pieces cut without regard to the transform would
        // show up in the wrong place.
        whole->scale(-1.5, 1.2);
        const Bounds area = whole->contentBounds();
        const Pixels before = *captureScreen(area);
        const Ref<DestructibleGroup> pieces =
            DestructibleGroup::replace(whole, {.gridW = 40}, ctx().transMgr);
        const Pixels after = *captureScreen(area);
        // The whole stays hidden after it is replaced, so without its pieces only the background
        // is left to capture.
        pieces->removeSelf();
        const Pixels without = *captureScreen(area);
        const auto changeIn = [&](const Pixels& other) {
            double sum = 0;
            for (std::size_t i = 0; i < before.rgba.size(); ++i)
                sum += std::abs(before.rgba[i] - other.rgba[i]);
            return sum;
        };
        // The change may be a fifth of what the missing object makes. This leaves room for seams
        // and soft edges, and grows with the size of the object.
        EXPECT_LT(changeIn(after), changeIn(without) / 5) << whole->kind() << " " << whole->name;
    }
}

TEST_F(BodyYards, ABlastWithoutChancePushesByDistance) {
    open("export/breaking.json");
    // Nothing waits between the blast and the reading below, since gravity would add to the speed.
    run("destructible_mgr,state=blast,blastCenter=pin,impulse=100,random=false", "wall");
    const Ref<DisplayObject> piece = piecesOf("wall")->child(0);
    const Vec2 way = Vec2{piece->x, piece->y} - place("pin");
    const Ref<physics::Body> pushed = physics::bodyOf(*piece);
    // Turns the speed back into an impulse: the mass times the speed in metres.
    const Vec2 impulse = pushed->linearVelocity() * (pushed->mass() / physics::WorldOptions().unitsPerMetre);
    // The push falls with the distance: its length is 1000 / distance, which is 10 at a distance
    // of 100 and 5 at 200.
    EXPECT_LT(distance(impulse, way * (1000 / dot(way, way))), 0.01);
}

TEST_F(BodyYards, ScaledAndTurnedTerrainJoinsItsLayerAndIsCarvedWhereItIsSeen) {
    open("export/breaking.json");
    const Ref<DisplayObject> cake = object("cake");
    cake->x = 700;
    cake->rotation = 90;
    cake->scale(2, 1.5);
    run("destructible_terrain,layer=kuai", "cake");
    EXPECT_EQ(cake->parent(), object("meadow")->parent());
    wait(50);
    const Vec2 side{cake->x + 400, cake->y};
    // The hole reaches from 50 to 230 right of the cake's centre.
    EXPECT_TRUE(carve({cake->x + 140, cake->y}, 90));
    const std::vector<physics::RayHit> hits = physics::castRay(side, {cake->x, cake->y});
    // A ray from the right must cross the hole and hit once, at its inner edge 50 from the centre.
    // A second hit would mean that a rim was left outside.
    ASSERT_EQ(hits.size(), 1u);
    EXPECT_NEAR(hits[0].point.x, cake->x + 50, 3);
}

TEST_F(BodyYards, LeavingInTheMiddleOfThingsLeavesNothing) {
    for (const char* yard : {"trials/joints", "trials/bodies", "trials/motion", "export/animation.json",
                             "export/breaking.json"}) {
        std::vector<int> left;
        // Leaves at once, and after longer and longer drives, so that different things are under
        // way when the level closes.
        for (const double time : {0, 1500, 4000, 9000}) {
            open(yard);
            hold(1, time);
            carve({cartPlace().x, groundY + 20}, 50);
            close();
            // Lets timers that are still pending run out before the objects are counted.
            wait(1000);
            left.push_back(RefCounted::liveObjects());
        }
        // The counts are compared with the first of the same yard. Anything that is kept after
        // leaving makes them differ.
        EXPECT_EQ(left, std::vector(left.size(), left[0])) << yard;
    }
}

TEST_F(BodyYards, ALayerHearsTouchesThroughItsPicture) {
    open("export/breaking.json");
    wait(100);
    int heard = 0;
    const Ref<RenderTarget> picture = ctx().host->levelLoader->grounds->child(0).as<RenderTarget>();
    object("meadow")->addTouchListener([&](TouchEvent& event) {
        EXPECT_EQ(event.rt, picture);
        EXPECT_LT(distance({event.wx, event.wy}, onScreen({600, 1600})), 1);
        // Counts only the start of a touch, so the cancel that follows adds nothing.
        return heard += event.phase == TouchPhase::began;
    });
    picture->deliverTouchEventToChildren();
    // The point at 1000 lies off the meadow and must not be heard, the one at 1600 lies on it. The
    // cancel frees touch 1 for the next press.
    for (const double y : {1000, 1600}) {
        touches().press(1, onScreen({600, y}), 0);
        touches().cancel(1);
    }
    EXPECT_EQ(heard, 1);
}

TEST_F(BodyYards, TheCartSinksIntoACarvedHole) {
    open("export/breaking.json");
    for (const double x : {3900, 5400}) {  // solid ground, and one that is only a border
        cart().setPosition({x, 1280});
        wait(1500);
        const double height = cart().getBody()->y;
        // The colour of a single pixel at a point of the road.
        const auto colourAt = [&](Vec2 point) {
            const Vec2 at = onScreen(point);
            return captureScreen({at.x, at.y, at.x + 1, at.y + 1})->rgba;
        };
        const auto sky = colourAt({x + 100, 400});
        EXPECT_NE(colourAt({x, 1600}), sky);
        // Too high: this hole ends at 1250, above the ground, and cuts nothing.
        EXPECT_FALSE(carve({x, 1200}, 50));
        // Reaches down to 1750, so the point at 1600 now shows the sky. The one 400 to the side is
        // outside the radius of 330 and keeps its colour.
        EXPECT_TRUE(carve({x, 1420}, 330));
        EXPECT_EQ(colourAt({x, 1600}), sky);
        EXPECT_NE(colourAt({x + 400, 1600}), sky);
        wait(2000);
        EXPECT_NEAR(cart().getBody()->y - height, 290, 50) << x;
    }
    const Vec2 spot = onScreen({5900, 1420});
    touches().press(1, spot, 0);
    touches().release(1, spot, 0);
    // After the tap there must be nothing left to cut at this spot.
    EXPECT_FALSE(carve({5900, 1420}, 50));
    const Vec2 middle = onScreen({5000, 1420});
    const Ref<Rect> spade = createIn<Rect>(stage(), middle.x, middle.y, 10, 10);
    // The corners are relative to the spade and make a square of 120. The circle of 20 tried next
    // lies well inside it and finds no ground.
    EXPECT_TRUE(carveTerrain(ctx(), Cutter::at(*spade, {{-60, -60}, {60, -60}, {60, 60}, {-60, 60}})));
    EXPECT_FALSE(carve({5000, 1420}, 20));
    // Large enough to take the whole crust, which must then lose its body.
    EXPECT_TRUE(carve({5400, 2000}, 2500));
    EXPECT_FALSE(body("crust"));
}

}  // namespace

}  // namespace ruxi::levels
