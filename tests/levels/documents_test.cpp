/*
 * Loads the trial level, whole or with a change, and checks what comes out of it: bodies and
 * joints, sprites, animations, paths, parallax, collisions and the console lines for faulty input.
 * Tests find sprites by unique name, let the engine run for some ticks and compare places or
 * recorded events with numbers worked out beforehand. An animation, path or parallax spends its
 * first tick on taking the time, so expected numbers rest on fewer ticks than were run. Changed
 * sheets must be written before the level that uses them is loaded.
 */
#include "documents_fixture.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "levels/documents/document_fields.h"
#include "levels/documents/physics_reader.h"
#include "lib/system/screen.h"

namespace ruxi::levels {

namespace {

struct DocumentsTest : DocumentsFixture {
    // The trial document, with a change wherever a text stands.
    static std::string changed(const std::string& from, const std::string& to) {
        // Stepping by the length of the new text keeps a replacement that contains the old one
        // from being replaced again without end. The EXPECT catches a text that the document does
        // not hold, with which a case would test nothing.
        std::string text = textOf("trials/nodes.plhs");
        EXPECT_NE(text.find(from), text.npos) << from;
        for (std::size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
            text.replace(at, from.size(), to);
        return text;
    }
    static bool isAt(const Ref<DisplayObject>& object, Vec2 place, double tolerance = 1e-6) {
        return distance({object->x, object->y}, place) < tolerance;
    }
};

TEST_F(DocumentsTest, NumbersThatAreNoneOrHugeAreNeutral) {
    const Json values = Json::parse(R"({"point": "{1.5, -2}", "tight": "{1.5,-2}", "huge": "{1e30, nan}",
        "rect": "{{1, 2}, {3, 4}}", "padded": "007", "list": 3})");
    const DocumentFields fields(values);
    EXPECT_EQ(fields.pointForKey("point"), Vec2(1.5, -2));
    // The separator is a comma with a blank; without the blank nothing is read and the point is
    // (0, 0).
    EXPECT_EQ(fields.pointForKey("tight"), Vec2());
    // Both parts become 0, but only the number out of range gives a line; nan goes without one.
    EXPECT_EQ(linesOf([&] { EXPECT_EQ(fields.pointForKey("huge"), Vec2()); }),
              "the number 1e+30 is too large, and read as 0\n");
    EXPECT_EQ(pointToString(fields.pointForKey("point")), "{1.5, -2}");
    EXPECT_EQ(fields.rectForKey("rect").y * 10 + fields.rectForKey("rect").width, 23);
    EXPECT_EQ(fields.intForKey("padded"), 7);
    EXPECT_EQ(linesOf([&] { fields.floatForKey("x"), fields.arrayForKey("list"); }),
              "Float for key x is not available\nObject for key list is not an array\n");
}

TEST_F(DocumentsTest, BodiesAndJointsAreTurnedIntoTheEnginesUnits) {
    const Json physics = Json::parse(R"({"Type": 2, "SH_ComplexShapes": [
        {"Name": "wings", "Mask": 65535, "Density": 1, "Fixture": [["{10, 10}", "{0, 0}", "{9, 0}"], [], "old", []]},
        {"Mask": 6, "LHWidth": 40, "LHHeight": 20, "LHShapePositionOffset": "{10, 10}", "Fixture": ["{1, 1}"]}]})");
    BodyInfo body;
    linesOf([&] { body = readSpriteBody(DocumentFields(physics)); });
    const std::vector<physics::Fixture>& fixtures = body.properties.body.fixtures;
    ASSERT_EQ(fixtures.size(), 3u);
    // A mask of 65535 becomes 1, while the 6 of the second shape stays as it is.
    EXPECT_EQ(fixtures[0].filter.mask, 1);
    EXPECT_EQ(fixtures[0].density, 0.2197265625);
    // Points of a polygon have y turned over; the centre of the box below keeps its sign.
    EXPECT_EQ(std::get<physics::PolygonShape>(fixtures[0].shape).points[0], Vec2(10, -10));
    EXPECT_EQ(fixtures[2].filter.mask, 6);
    EXPECT_EQ(std::get<physics::BoxShape>(fixtures[2].shape).centre, Vec2(10, 10));
    // last is inclusive: the first shape owns fixtures 0 and 1, the second begins at 2.
    EXPECT_EQ(std::pair(body.fixtures[0].last, body.fixtures[1].first), std::pair(1, 2));

    const std::vector<physics::Fixture> parts =
        polygonPointsFromStrings({{"{0, 0}", "{1, 0}", "{1, 1}"}}, {40, 20}, {.friction = 0.7});
    ASSERT_EQ(parts.size(), 1u);
    // These points are fractions of the size: {1, 1} times 40 x 20, with y turned over, gives (40,
    // -20).
    EXPECT_EQ(std::get<physics::PolygonShape>(parts[0].shape).points[2], Vec2(40, -20));
    EXPECT_EQ(parts[0].friction, 0.7);

    // One entry serves every type, so only the conversion differs: speed 2 becomes -2 for type 1
    // and -20000 for type 5, where torque 3 becomes 30000, and the upper limit of 100 is halved
    // for type 2. Type 7 gives no joint at all.
    const auto joint = [&](int type) {
        const Json entry = {{"Type", type},
                            {"EnableMotor", true},
                            {"MotorSpeed", 2},
                            {"MaxTorque", 3},
                            {"UpperTranslation", 100}};
        JointInfo info;
        linesOf([&] { info = readJoint(DocumentFields(entry)); });
        return info;
    };
    EXPECT_EQ(joint(1).properties.motorSpeed, -2);
    EXPECT_EQ(joint(2).properties.upperLimit, 50);
    EXPECT_EQ(joint(5).properties.motorSpeed, -20000);
    EXPECT_EQ(joint(5).properties.maxMotorTorque, 30000);
    EXPECT_FALSE(joint(7).kind);
}

TEST_F(DocumentsTest, TheFullBuildMakesEverythingWithoutAConsoleLine) {
    Ref<VandemapLoader> level;
    std::vector<double> progress;
    const Subscription watch =
        levelEvents().loadingProgress.subscribe([&](auto&, double share) { progress.push_back(share); });
    EXPECT_EQ(linesOf([&] { level = nodes(); }), "");
    EXPECT_EQ(progress, (std::vector{0.0, 0.05, 0.6, 0.65, 0.7, 0.8, 0.9, 1.0}));
    EXPECT_EQ(physics::gravity(), Vec2(0, 10));
    EXPECT_EQ(physics::jointCount(), 8);
    EXPECT_EQ(level->jointsWithTag(5).size(), 2u);
    EXPECT_EQ(levelObject(level->view()->child("LH_PHYSIC_BOUNDARIES_RIGHT"))->lhTag, 13);

    // The sun has the rock's tag, but lies in a nested layer.
    EXPECT_EQ(level->spritesWithTag(7), std::vector{level->spriteWithUniqueName("rock")});
    EXPECT_TRUE(level->spriteWithUniqueName("sun") && level->batchWithUniqueName("insects"));
    EXPECT_EQ(levelObject(level->spriteWithUniqueName("sun"))->lhUserCustomInfo.size(), 18u);
    EXPECT_EQ(level->nodes().bezierWithUniqueName("ring")->lhPathPoints().size(), 50u);
    EXPECT_EQ(level->nodes().bezierWithUniqueName("zigzag")->lhPathPoints().size(), 3u);
    EXPECT_EQ(physics::bodyOf(*level->spriteWithUniqueName("from_sheet"))->type(),
              physics::BodyType::dynamic);

    engine.advance(3000);
    // From 20 degrees it turns by 180 in the three seconds, 60 a second.
    EXPECT_NEAR(level->spriteWithUniqueName("mill")->rotation, 20 + 180, 2);
    EXPECT_NEAR(level->spriteWithUniqueName("lift")->y, 850, 2);
    EXPECT_GT(level->spriteWithUniqueName("heavy")->y, 800);
    EXPECT_LT(level->spriteWithUniqueName("cart")->x, 2280);

    // Removing the sprite takes its joint along, and neither the level nor the sprite at the other
    // end may still know it. The sprite can then be made anew by its name.
    level->spriteWithUniqueName("mill")->removeSelf();
    EXPECT_FALSE(level->jointWithUniqueName("mill_joint"));
    EXPECT_FALSE(level->nodes().spriteWithUniqueName("hub")->jointWithUniqueName("mill_joint"));
    EXPECT_TRUE(isAt(level->createSpriteWithUniqueName("mill"), {650, 900}));
}

TEST_F(DocumentsTest, FaultyDocumentsGiveALineAndWhatCanBeSaved) {
    struct Case {
        const char *from, *to, *line;
        int lostSprites;  // -1: no piece
    };
    const int all = static_cast<int>(nodes()->allLevelSprites().size());
    // Each case puts one fault into the document, names a part of the line it must give and says
    // how many sprites are lost. The path case matches line breaks and tabs too, so it depends on
    // the document's indentation.
    const Case cases[] = {
        {">Vandemap<", ">Quiltsheet<", "not created with Vandemap", -1},
        {">LHLayer<", ">Other<", "has no layer", -1},
        {">sheep<", ">goat<", "Info for sprite named goat could not be found", 1},
        {">road.pshs<", ">../sprites/road.pshs<", "was not found", all},
        {">road.png<", ">../sprites/road.png<", "Could not load the image",
         all - 3},  // animations name their own
        {"SHSheetName</key>", "Misspelt</key>", "Could not find option table for sheet named", all - 3},
        {">flag<", ">banner<", "Animation info is nil", 0},
        {"PathName</key>\n\t\t\t\t\t\t<string>zigzag", "PathName</key>\n<string>x", "x for path is not valid",
         0},
    };
    for (const auto& [from, to, line, lostSprites] : cases) {
        Ref<VandemapLoader> level;
        const std::string text = changed(from, to), lines = linesOf([&] { level = loadCopy(text); });
        EXPECT_NE(lines.find(line), lines.npos) << to << ": " << lines;
        EXPECT_EQ(level ? all - static_cast<int>(level->allLevelSprites().size()) : -1, lostSprites) << to;
    }
    // levels/copy.plhs exists by now, so the name is turned down for climbing out of its folder
    // and not for want of a file.
    EXPECT_EQ(linesOf([&] { EXPECT_FALSE(loadLevel("../levels/copy", {.settings = copies})); }),
              "VANDEMAP ERROR: Level file not found.\n");
}

TEST_F(DocumentsTest, ACapturedSheetGivesPlaceholdersAndADynamicLoadNoSprites) {
    makeFolder("levels/zcapture");
    // Moved, not deleted: with its sheet in zcapture the rock still loads, hidden but with its
    // size, scale and body.
    renameFile("levels/sprites/road.pshs", "levels/zcapture/road.pshs");
    const Ref<VandemapLoader> level = loadCopy(textOf("trials/nodes.plhs"));
    const Ref<DisplayObject> rock = level->spriteWithUniqueName("rock");
    EXPECT_TRUE(!rock->isVisible && rock->width() == 200 && rock->xScale == -1.5 && physics::bodyOf(*rock));
    EXPECT_TRUE(level->spriteWithUniqueName("endless")->isVisible);

    const Ref<VandemapLoader> deferred = load("assets/levels/road", "level1", {.dynamicLoad = true});
    EXPECT_TRUE(deferred->allLevelSprites().empty());
    const auto& [info, parent] = deferred->dynamicLoadedSprites().front();
    EXPECT_TRUE(LHSprite::spriteWithInfo(*parent, info));
    setLevelPath("assets/levels");
}

TEST_F(DocumentsTest, SpritesAreMadeFromASheetDocumentAlone) {
    const Ref<LHSprite> ball = createSpriteFromSHDocument(stage(), {"ball", "road", "road.pshs"}, shipped);
    ball->createPhysicObjectForSprite(*ball->physicProperties);
    const double mass = physics::bodyOf(*ball)->mass();
    // Scaling by -2 and 2 covers four times the area. The mirrored side counts by its size, so the
    // mass stays positive.
    ball->transformScale(-2, 2);
    EXPECT_NEAR(physics::bodyOf(*ball)->mass(), 4 * mass, 1e-4);

    const Ref<LHSprite> both = createAnimatedSpriteFromSHDocument(stage(), {"ball", "road", "road.pshs"},
                                                                  {"flag", "butterfly"}, shipped);
    EXPECT_TRUE(both->animationName() == "flag" && both->isAnimationPaused());
    EXPECT_NE(both->name, ball->name);
    both->prepareAnimationNamed("butterfly");
    EXPECT_EQ(both->numberOfFrames(), 2);
    // The cached entry has not become an animation.
    EXPECT_EQ(createSpriteFromSHDocument(stage(), {"ball", "road", "road.pshs"}, shipped)->numberOfFrames(),
              0);
}

TEST_F(DocumentsTest, TheLargerVariantOfAnImageIsChosenOnlyIfItLoads) {
    const std::string plain = "levels/sprites/road.png", variant = "levels/sprites/road-hd.png";
    const auto choose = [&] {
        const ImageChoice choice = correctedImageFileAndTextureRect("road.png", true, copies);
        return std::pair(choice.path, choice.ratio);
    };
    writeFile(variant, "damaged");
    EXPECT_EQ(choose(), std::pair(plain, 1));
    // The variant now has the plain image's own bytes, so the ratio of 2 comes from its being the
    // variant and not from its measured size. The failure before is not remembered.
    writeFile(variant, *readFile(plain));
    EXPECT_EQ(choose(), std::pair(variant, 2));
}

TEST_F(DocumentsTest, ASheetImageThatIsCutOffIsReadOnce) {
    const std::string file = "levels/sprites/road.png", whole = *readFile(file);
    const auto makeBall = [&] {
        return createSpriteFromSHDocument(stage(), {"ball", "road", "road.pshs"}, copies);
    };
    const std::string line = "Could not load the image " + file + " of sheet named road\n";
    // Forty bytes hold a PNG's signature and header, 33 bytes together, but no whole picture.
    writeFile(file, whole.substr(0, 40));
    EXPECT_EQ(linesOf([&] { EXPECT_FALSE(makeBall()); }), line);
    // The file is whole again, yet the failure is remembered: until clearTextures the image is not
    // read a second time, and the same line comes.
    writeFile(file, whole);
    EXPECT_EQ(linesOf([&] { EXPECT_FALSE(makeBall()); }), line);
    clearTextures();
    EXPECT_TRUE(makeBall());
}

TEST_F(DocumentsTest, ACustomClassKeepsOnlyItsOwnKeys) {
    const auto layerAs = [&](const std::string& className) {
        Json document = readPropertyList(textOf("trials/nodes.plhs"));
        // Each class is offered both keys. RotateClass takes onLoad and drops onTouch, normalwood
        // takes neither and has just its own key, and default keeps not even its name.
        document["NODES_INFO"][0]["CustomClassInfo"] = {
            {"ClassName", className}, {"ClassRepresentation", {{"onLoad", "a"}, {"onTouch", "b"}}}};
        const Ref<LHLayer> layer = loadCopy(writePropertyList(document))->allLayers().back();
        return std::pair(layer->lhUserClassName, layer->lhUserCustomInfo);
    };
    using Result = std::pair<std::string, CustomInfo>;
    EXPECT_EQ(layerAs("RotateClass"), Result("RotateClass", {{"onLoad", "a"}}));
    EXPECT_EQ(layerAs("normalwood"), Result("normalwood", {{"onRoleCollied", ""}}));
    EXPECT_EQ(layerAs("default"), Result());
}

TEST_F(DocumentsTest, RemovingAJointThroughItsSpriteLeavesTheOtherEntries) {
    Json document = readPropertyList(textOf("trials/nodes.plhs"));
    Json& joints = document["JOINTS_INFO"];
    joints[1]["ObjectA"] = joints[2]["ObjectA"] = "nobody";  // listed, but without a joint
    const Ref<VandemapLoader> level = loadCopy(writePropertyList(document));
    level->nodes().spriteWithUniqueName("hub")->removeJoint(level->allJoints().front().joint);
    // Just the removed joint's entry goes. The two entries without a joint must not be taken for
    // it.
    EXPECT_EQ(level->allJoints().size(), joints.size() - 1);
}

TEST_F(DocumentsTest, ATrackOutsideTheMainLayerMovesWithItsPieceToo) {
    Json document = readPropertyList(textOf("trials/nodes.plhs"));
    // An empty copy of the first layer goes to the end of the list, so that the tracks no longer
    // lie in the last layer.
    Json emptyLayer = document["NODES_INFO"][0];
    emptyLayer["Children"] = Json::array();
    document["NODES_INFO"].push_back(emptyLayer);
    writeFile("levels/copy.plhs", writePropertyList(document));
    const Ref<VandemapLoader> piece =
        loadLevel("copy", {.settings = copies, .offset = {500, 0}, .isPhysics = true});
    EXPECT_EQ(VandemapLoader::findTrack("zigzag", piece.get())->lhPathPoints().front().x, 1700 + 500);
    EXPECT_TRUE(physics::bodyOf(*VandemapLoader::findTrack("floor", piece.get())));
}

TEST_F(DocumentsTest, AFrameBringsItsNotificationsAndItsOwnDelay) {
    Json sheet = readPropertyList(textOf("road/sprites/road.pshs"));
    for (Json& animation : sheet["SH_ANIMATIONS_LIST"]) {
        // With no delay on the first frame, the first tick takes the time and the second already
        // turns to frame 2, which carries the notifications.
        animation["Frames"][0]["delayPerUnit"] = 0;
        animation["Frames"][1]["notifications"] = {{"sound", "flap"}, {"times", 2}, {"list", Json::array()}};
    }
    writeFile("levels/sprites/road.pshs", writePropertyList(sheet));
    const Ref<LHSprite> flag = loadCopy(textOf("trials/nodes.plhs"))->nodes().spriteWithUniqueName("twice");
    UserInfo seen;
    flag->events.animationHasChangedFrame.add([&](LHSprite&, const UserInfo& info) { seen = info; });
    engine.advance(2 * tickTime);
    // Text and numbers come through, whole numbers as double; the list is left out.
    EXPECT_EQ(seen, (UserInfo{{"sound", std::string("flap")}, {"times", 2.0}}));
}

TEST_F(DocumentsTest, WhatALaterOneHidesGoesWithTheLoaderToo) {
    Json document = readPropertyList(textOf("trials/nodes.plhs"));
    // The doubled entries share their unique names. The explicit Json copies the element before
    // push_back can move the array.
    for (const char* list : {"NODES_INFO", "JOINTS_INFO", "PARALLAX_INFO"})
        document[list].push_back(Json(document[list][0]));
    const Ref<VandemapLoader> level = loadCopy(writePropertyList(document));
    // Nine joints exist in physics, but the later one of the same name takes the entry of the
    // first, so eight are listed. The hidden one must still go with the loader, which the count of
    // 0 below checks.
    EXPECT_EQ(physics::jointCount(), 9);
    EXPECT_EQ(level->allJoints().size(), 8u);
    EXPECT_EQ(level->parallaxWithUniqueName("wind"), level->allParallaxes().back());
    level->removeSelf();
    EXPECT_EQ(stage().count() + physics::bodyCount() + physics::jointCount() + enterFrame().count(), 0u);
}

TEST_F(DocumentsTest, AnAnimationPlaysItsPassesAndCountsPausedTime) {
    const Ref<LHSprite> flag = nodes()->nodes().spriteWithUniqueName("twice");
    const Picture first = flag->fill.picture;
    std::string seen;
    flag->events.animationHasChangedFrame.add(
        [&](LHSprite& sprite, auto&) { seen += std::to_string(sprite.currentAnimationFrame()); });
    flag->events.animationHasEnded.add([&](LHSprite&) { seen += "|"; });
    // Six ticks bring five tick times, too few for the first frame's delay; the seventh tick
    // completes it.
    engine.advance(6 * tickTime);
    EXPECT_EQ(seen, "");  // the first tick only takes the time
    engine.tick();
    EXPECT_NE(flag->fill.picture, first);
    engine.advance(2000);
    // Two passes: the first starts on frame 1 without an event, so 1 is missing there and told in
    // the second.
    EXPECT_EQ(seen, "23|123|");
    EXPECT_TRUE(flag->isAnimationPaused() && flag->fill.picture == first);

    // The time it stood still counts, so one tick is enough for frame 2.
    flag->playAnimation();
    engine.tick();
    EXPECT_EQ(flag->currentAnimationFrame(), 2);
    flag->prepareAnimationNamed("butterfly");
    // Back from frame 1 of 2 loops to the last, where going on without a loop stays. Neither turn
    // by hand tells of a change: the 2 seen below comes from playing.
    flag->setPreviousFrameAndLoop();
    flag->setNextFrame();
    EXPECT_TRUE(flag->width() == 120 && flag->isAnimationAtLastFrame() && flag->isAnimationPaused());

    // The sprite removes itself inside its own event, and the update that raised it must get
    // through. The listener added before still adds its bar.
    flag->events.animationHasEnded.add([](LHSprite& sprite) { sprite.removeSelf(); });
    flag->playAnimation();
    engine.advance(1000);
    EXPECT_EQ(seen, "23|123|2|");
    EXPECT_EQ(flag->currentAnimationFrame(), -1);
}

TEST_F(DocumentsTest, AnAnimationIsTurnedOverByHand) {
    const Ref<VandemapLoader> level = nodes();
    const Ref<LHSprite> sprite = level->nodes().spriteWithUniqueName("endless");
    sprite->pauseAnimation();
    ASSERT_EQ(sprite->numberOfFrames(), 3);
    EXPECT_NEAR(sprite->activeAnimation()->animationTime(), 0.48, 1e-9);
    // Starting on frame 1 of 3: back stays at 1, back with loop gives 3, on stays at 3, on with
    // loop gives 1 and then 2. Restart returns to 1 and also ends the pause.
    const std::pair<void (LHSprite::*)(), int> turns[] = {
        {&LHSprite::setPreviousFrame, 1},    {&LHSprite::setPreviousFrameAndLoop, 3},
        {&LHSprite::setNextFrame, 3},        {&LHSprite::setNextFrameAndLoop, 1},
        {&LHSprite::setNextFrameAndLoop, 2}, {&LHSprite::restartAnimation, 1}};
    for (const auto& [turn, frame] : turns) {
        (*sprite.*turn)();
        EXPECT_EQ(sprite->currentAnimationFrame(), frame);
    }
    EXPECT_FALSE(sprite->isAnimationPaused());
}

TEST_F(DocumentsTest, APathIsWalkedStretchByStretchAndBack) {
    const Ref<VandemapLoader> level = nodes();
    const Ref<LHSprite> walker = level->nodes().spriteWithUniqueName("walker");
    std::string seen;
    walker->events.pathMovementHasChangedPoint.add([&](LHSprite&) { seen += "."; });
    walker->events.pathMovementHasEnded.add([&](LHSprite&) { seen += "|"; });
    walker->setPathMovementOrientation(1);
    engine.advance(32 * tickTime);  // one tick takes the time, and the place lags by another
    // Thirty ticks of walking are half a second, half of the first stretch from 1700 to 1800.
    EXPECT_TRUE(isAt(walker, {1750, 300})) << walker->x;
    engine.advance(1000);
    // Both stretches take a second, though the second is longer. After a second and a half, half
    // the slope from (1800, 300) to (1900, 400) is done.
    EXPECT_TRUE(isAt(walker, {1850, 350})) << walker->x;
    EXPECT_NEAR(walker->rotation, 45, 1e-9);
    engine.advance(1000);
    EXPECT_EQ(seen, "...|");
    EXPECT_TRUE(walker->xScale == -1 && walker->x < 1860);

    // From the other end, and from where it stood.
    const Ref<LHSprite> riser = level->nodes().spriteWithUniqueName("riser");
    engine.advance(2000);
    EXPECT_TRUE(isAt(riser, {2700, 800}) && riser->isPathMovementPaused());

    walker->preparePathMovement();
    walker->setPathMovementStartPoint(1);
    walker->startPathMovement();
    // 62 ticks less the same two are a second, one whole stretch, so it stands on the middle
    // point.
    engine.advance(62 * tickTime);
    EXPECT_TRUE(isAt(walker, {1800, 300})) << walker->x;

    walker->events.pathMovementHasChangedPoint.add([](LHSprite& sprite) { sprite.removeSelf(); });
    engine.advance(3000);
    EXPECT_TRUE(walker->isRemoved());
}

TEST_F(DocumentsTest, ParallaxScrollsWrapsAndFollows) {
    const Ref<VandemapLoader> level = nodes();
    std::vector<std::string> wrapped;
    const Subscription watch = levelEvents().parallaxSpriteMovedBack.subscribe(
        [&](auto&, LHSprite& sprite) { wrapped.push_back(sprite.name); });
    level->parallaxWithUniqueName("depth")->setPosition({100, 100});
    engine.advance(6000 + tickTime);
    EXPECT_TRUE(isAt(level->spriteWithUniqueName("far_wisp"), {900, 420}));
    EXPECT_TRUE(isAt(level->spriteWithUniqueName("near_wisp"), {-200 + 1536, 330}));
    // The sun follows half of the sideways position: 100 gives 50, and back at 0 it stands at
    // 1300.
    EXPECT_TRUE(isAt(level->spriteWithUniqueName("sun"), {1350, 380}));
    EXPECT_EQ(wrapped, std::vector<std::string>{"near_wisp"});

    // What it is told during a pause it does afterwards.
    const Ref<LHParallaxNode> depth = level->parallaxWithUniqueName("depth");
    depth->setPaused(true);
    depth->setPosition({0, 100});
    engine.tick();
    EXPECT_TRUE(isAt(level->spriteWithUniqueName("sun"), {1350, 380}));
    depth->setPaused(false);
    engine.tick();
    EXPECT_TRUE(isAt(level->spriteWithUniqueName("sun"), {1300, 380}));
}

TEST_F(DocumentsTest, ParallaxWrapsInEveryDirectionAndRestsWithoutSprites) {
    const double width = screen().W, height = screen().H;
    struct Case {
        int direction;
        Vec2 from, to;
    };
    // A speed of 60 moves one unit a tick, on both axes. Direction 0 goes from width + 100 to
    // width + 101 and is set back by twice the width, to 101 - width; direction 1 goes from -100
    // to -101 and gains one width. Directions 2 and 3 do the same with the height.
    const Case cases[] = {{0, {width + 100, 0}, {101 - width, 1}},
                          {1, {-100, 0}, {width - 101, -1}},
                          {2, {0, height + 100}, {1, 101 - height}},
                          {3, {0, -100}, {-1, height - 101}}};
    for (const auto& [direction, from, to] : cases) {
        const Ref<LHSprite> ball =
            createSpriteFromSHDocument(stage(), {"ball", "road", "road.pshs"}, shipped);
        const Ref<LHParallaxNode> node =
            new LHParallaxNode({.isContinuous = true, .direction = direction, .speed = 60}, {});
        node->addChild(ball, {1, 1});
        ball->translate(from.x, from.y);
        engine.advance(2 * tickTime);  // the first tick moves nothing
        EXPECT_TRUE(isAt(ball, to)) << direction << ": " << ball->x << ", " << ball->y;
        ball->removeSelf();
        engine.tick();
        EXPECT_EQ(enterFrame().count(), 0u);
    }
}

TEST_F(DocumentsTest, APauseStopsAllListeningAndResumesOnlyWhatItStopped) {
    const Ref<VandemapLoader> level = nodes();
    const auto sprite = [&](const char* name) { return level->nodes().spriteWithUniqueName(name); };
    engine.advance(200);
    sprite("flyer")->pausePathMovement();
    const double x = sprite("walker")->x;
    level->setPaused(true);
    // The second call finds everything stopped already. It must not make the level forget what to
    // resume, or nothing would start again.
    level->setPaused(true);
    EXPECT_EQ(enterFrame().count(), 0u);
    engine.advance(5000);
    level->setPaused(false);
    engine.tick();
    // One tick's way at 100 a second. The five seconds of the pause are not made up.
    EXPECT_NEAR(sprite("walker")->x, x + 100 / 60.0, 1e-6);
    EXPECT_TRUE(sprite("flyer")->isPathMovementPaused());
    EXPECT_FALSE(sprite("endless")->isAnimationPaused() || level->parallaxWithUniqueName("wind")->isPaused());
}

TEST_F(DocumentsTest, CollisionsAreReportedByTagsWithTheirFixtures) {
    const Ref<VandemapLoader> level = nodes();
    std::set<std::string> seen;
    level->collisions.useVandemapCollisionHandling();
    // a is the side with the first tag given, b the other. The set folds repeated contacts into
    // one entry.
    level->collisions.registerCallbackBetweenTags(
        TagCollisions::beginOrEnd, 8, 3, [&](const TagCollision& event) {
            seen.insert(event.a.lhFixtureName + std::to_string(event.a.lhFixtureId) + " " +
                        event.b.lhFixtureName);
        });
    int impacts = 0;
    // The tags come in the other order, so a is the floor here. The callback cancels itself, and a
    // count of 1 shows that it is not called again while the contact lasts.
    level->collisions.registerCallbackBetweenTags(TagCollisions::post, 3, 8, [&](const TagCollision& event) {
        impacts += event.a.sprite->name == "floor";
        level->collisions.cancelCallbackBetweenTags(TagCollisions::post, 3, 8);
    });
    bool isAboutToHit = false;
    level->collisions.registerCallbackBetweenTags(TagCollisions::pre, 8, 3, [&](const TagCollision& event) {
        isAboutToHit = event.b.sprite->name == "floor";
    });
    engine.advance(1000);
    EXPECT_TRUE(isAboutToHit);
    EXPECT_EQ(seen, std::set<std::string>{"legs2 floor"});
    EXPECT_EQ(impacts, 1);
}

}  // namespace

}  // namespace ruxi::levels
