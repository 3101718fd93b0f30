/*
 * Gives each level test a headless engine with physics started and two sources of documents: the
 * shipped ones, and a folder where a test may overwrite a level or its sheet. A test can take the
 * text of a shipped document, change it and load it through loadCopy, with linesOf around the load
 * to catch the complaints.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "engine/files/property_list.h"
#include "engine/physics/world.h"
#include "levels/documents/load_level.h"
#include "levels/documents/loader_manager.h"
#include "levels/documents/sheet_cache.h"

namespace ruxi::levels {

// A running world, the shipped documents, and a folder for changed copies of them.
struct DocumentsFixture : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-documents"}};
    const VandemapSettings shipped{.imagesSubfolder = "assets/levels/road/sprites"};
    const VandemapSettings copies{"levels", "levels/sprites", Folder::documents};

    // The copies replace whatever an earlier test left under the same names.
    DocumentsFixture() {
        physics::start();
        makeFolder("levels/sprites");
        for (const std::string file : {"/road.png", "/road.pshs"})
            copyFile(shipped.imagesSubfolder + file, Folder::resource, copies.imagesSubfolder + file,
                     Folder::documents);
    }
    // Sheets stay cached beyond a test, and the next one could get a changed sheet from memory.
    ~DocumentsFixture() override { clearSheets(); }

    static std::string textOf(const std::string& file) {
        return *readFile("assets/levels/" + file, Folder::resource);
    }
    Ref<VandemapLoader> nodes() {
        return loadLevel("trials/nodes", {.settings = shipped, .isFullBuild = true});
    }
    Ref<VandemapLoader> loadCopy(const std::string& text) {
        writeFile("levels/copy.plhs", text);
        return loadLevel("copy", {.settings = copies, .isFullBuild = true});
    }
    // The console lines that a piece of work writes.
    static std::string linesOf(const std::function<void()>& work) {
        // Only one capture of stderr can run at a time, so calls must not be nested.
        testing::internal::CaptureStderr();
        work();
        return testing::internal::GetCapturedStderr();
    }
};

}  // namespace ruxi::levels
