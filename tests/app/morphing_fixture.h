/*
 * Opens the morphing screen without the rest of a normal start and moves variants from the tray to
 * the character with scripted fingers. open() has to come before the helpers that touch the page.
 * pull() leaves its finger down, so a test can go on with the drag, and putOn() finishes it.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "app/scenes.h"
#include "app/ui/scene_morphing/custom_page.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "lib/ui/views/dragable_scroll_view.h"

namespace ruxi::morphing {

// The morphing screen, and fingers for its tray.
struct ScreenTest : testing::Test {
    static std::string emptyHome() {
        const std::string home = testing::TempDir() + "ruxi-morphing";
        std::filesystem::remove_all(home);
        return home;
    }
    // As a member, the engine exists before the constructor's body enters the scenes.
    Engine engine{{.headless = true, .home = emptyHome()}};

    ScreenTest() {
        enterScenes();
        setUpApp({});
    }
    void play(const std::string& line) { Play(engine).line(line); }
    void open(const MorphingParams& params) {
        // Passing through home makes a repeated open() build a new screen.
        gotoScene(scene_info::home());
        engine.tick();
        gotoScene(scene_info::morphing(params));
        engine.advance(2000);
    }
    static CustomPage& page() { return *findShown("morphing page").as<CustomPage>(); }
    static bool hasCell(const std::string& variant) { return findShown("attach/" + variant) != nullptr; }

    // Brings a variant to the middle of the tray, and pulls it out with a finger that stays down.
    void pull(const std::string& variant, const std::string& finger = "1") {
        play("tap \"tabs/" + variantType(variant) + "\"");
        const Ref<DisplayObject> cell = findShown("attach/" + variant);
        if (!cell) throw PlayError(variant + " is not in the tray");
        Ref<DisplayObject> row = cell;
        while (!Ref(row->parent()).as<DragableScrollView>()) row = row->parent();
        // The whole row is shifted, not the cell: with the cell's centre at 900, the row moves by
        // -132 and the cell lies at 768, where the finger goes down.
        row->x += 768 - cell->contentBounds().centre().x;
        for (const char* step : {"press 768,1940", "move 768,1800", "move 768,1500"})
            play(step + (" finger " + finger));
    }
    void putOn(const std::string& variant) {
        pull(variant);
        play("move 768,900");
        play("release");
    }
};

}  // namespace ruxi::morphing
