#include "app/courses/attachment_objects.h"

#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/display/capture.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "lib/graphics/material.h"
#include "skeleton/view/spine_animation.h"

namespace ruxi {

namespace {

struct AttachmentObjectsTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-attachment-objects"}};

    static PartSettings head(const std::string& slot, const std::string& role = "") {
        return {"assets/spine/shape/walker/images/head.png", {400, 400}, CustomData(slot), CustomData(role)};
    }
    // The upper left half of a square of 100.
    static Cutout triangle() {
        return {.textureFile = "texture12", .vertices = {{0, 0}, {100, 0}, {0, 100}}, .wh = {100, 100}};
    }
};

TEST_F(AttachmentObjectsTest, ASettingComesFromTheSlotTheRoleOrTheDefaults) {
    EXPECT_EQ(head("head;allowance=9", "walker;allowance=5").valueByKey("allowance"), "9");
    EXPECT_EQ(head("head", "walker;allowance=5").valueByKey("allowance"), "5");
    EXPECT_EQ(head("head").valueByKey("allowance"), "3");
    EXPECT_EQ(head("head;material=texture12").valueByKey("material"), "texture12");
    EXPECT_EQ(head("head", "walker;material=img_300").valueByKey("material"), "large/img_300");
}

TEST_F(AttachmentObjectsTest, SettingsChooseShadowMaterialAndCutout) {
    const struct {
        const char* slot;
        bool isCut;
        bool hasShadow, hasMaterial, showsCutout;
    } cases[] = {
        {"head", false, true, true, false},
        {"head", true, true, false, true},
        {"head;shadow=0", true, false, true, false},
        {"head;env=1", true, false, false, false},
        {"head;material=0", false, true, false, false},
        {"head;material=../../bg_texture", false, true, false, false},
    };
    for (const auto& each : cases) {
        CutoutData cutouts;
        if (each.isCut) cutouts.dict[each.slot] = triangle();
        const Ref<BaseSpineNode> node = createCustomAttachmentObject(stage(), head(each.slot), cutouts);
        EXPECT_EQ(node->count() == 2, each.hasShadow) << each.slot;
        EXPECT_EQ(static_cast<bool>(node->view().fill.second), each.hasMaterial) << each.slot;
        EXPECT_EQ(node->view().width() == 100, each.showsCutout) << each.slot;
    }
}

TEST_F(AttachmentObjectsTest, APaintingStaysOnItsPaperAndInItsFolder) {
    Pixels black{100, 100, std::vector<unsigned char>(100 * 100 * 4)};
    for (std::size_t i = 3; i < black.rgba.size(); i += 4) black.rgba[i] = 255;
    makeFolder("data/morph/inner");
    writeFile("data/morph/paint.png", encodePng(black).value());
    writeFile("data/morph/inner/paint.png", encodePng(black).value());

    for (const auto& [path, isShown] : {std::pair{"paint.png", true}, {"inner/paint.png", false}}) {
        CutoutData cutouts{"data/morph/", {{"head", triangle()}}};
        cutouts.dict["head"].paintPath = path;
        const Pixels cut = capturePixels(*createCutoff(cutouts, "head", "")).value();
        const auto at = [&cut](int x, int y) { return &cut.rgba[(y * cut.width + x) * 4]; };
        EXPECT_EQ(at(20, 20)[3], 255) << path;
        EXPECT_EQ(at(20, 20)[0] == 0, isShown) << path;
        EXPECT_EQ(at(80, 80)[3], 0) << path;
    }
}

TEST_F(AttachmentObjectsTest, AnOverlayLiesBetweenShadowAndPicture) {
    const std::string knob = "assets/images/scene/draw/tabs/images/top.png";  // there is a "top-2.png"
    const Ref<BaseSpineNode> node = createAttachmentObject(stage(), {knob, {88, 88}, CustomData("knob")});
    ASSERT_EQ(node->count(), 3);
    EXPECT_EQ(node->child(2).get(), &node->view());
    EXPECT_EQ(createAttachmentObject(stage(), head("head"))->count(), 2);
}

TEST_F(AttachmentObjectsTest, ACompositePartNeedsAnEffectAndAKnownPaper) {
    const std::string role = "walker;composite=multiply;paper=textures/texture12.jpg";
    EXPECT_TRUE(compositePaint(head("head", role))->second);
    EXPECT_FALSE(compositePaint(head("head;composite=0", role)));
    EXPECT_FALSE(compositePaint(head("head;paper=../../secret.png", role))->second);
    EXPECT_FALSE(compositePaint(head("head;composite=multiply"))->second);
}

TEST_F(AttachmentObjectsTest, BakedMeshesFollowTheBones) {
    const auto plain = create<SpineAnimation>("walker");
    const auto baked =
        create<SpineAnimation>("walker", SpineOptions{.parts = userMeshGroupAttachments("walker")});
    plain->play(0, "walk");
    baked->play(0, "walk");
    engine.advance(300);
    for (const Ref<DisplayObject>& part : plain->getSpineGroup()->children())
        EXPECT_LT(distance(part->worldPlace(), baked->getSpineGroup()->child(part->name)->worldPlace()), 3)
            << part->name;
}

TEST_F(AttachmentObjectsTest, OnlyZoomEvenShrinksATexture) {
    const std::string texture = "assets/images/textures/texture12.jpg";  // 1024 square
    EXPECT_DOUBLE_EQ(create<Material>(texture, 512, 256)->zoomValue(), 0.5);
    EXPECT_DOUBLE_EQ(create<Material>(texture, 512, 256, MaterialOptions{TextureScale::clamp})->fill.scaleY,
                     4);
    EXPECT_DOUBLE_EQ(create<Material>(texture, 512, 2048, MaterialOptions{TextureScale::clamp})->fill.scaleX,
                     4);
}

}  // namespace

}  // namespace ruxi
