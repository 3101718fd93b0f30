/*
 * Checks that a faulty level section is refused with a reason that can be understood. One sound
 * section serves as the base, each case patches a copy of it, and the copy goes through
 * compileLevel and checkSection. The message of the exception, or its absence, is compared with
 * what the case expects.
 */
#include <gtest/gtest.h>

#include "level_compiler.h"
#include "test_run.h"

namespace content {
namespace {

TEST(Levels, FaultsOfASectionNameTheirReason) {
    Kits kits;
    // Read from the project's own content, so the cases depend on the pictures of that drawing and
    // their sizes.
    kits.emplace("road", ruxi::sourceFile("content/levels/road.svg"));
    // The row starts at y 1400 and must come back to it: "-road/slope" undoes what "road/slope"
    // did. The case with a single slope shows what happens otherwise.
    const Json sound = Json::parse(R"({"tracks": [{"name": "way", "along": "M2990 0 L500 0"}], "ground": [
        {"row": ["road/flat", "road/slope", "-road/slope", "road/flat", "road/flat"], "from": [0, 1400], "body": "static"},
        {"sprite": "road/crate", "name": "crate", "at": [900, 900], "body": "dynamic"}]})");
    // An empty reason means that the patched section must pass. The piston's upper limit of 600000
    // becomes 1200000 when doubled and is refused, while a density of 1e6 is accepted.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"front": [{"sprite": "road/cloud", "path": {"track": "way", "from_end": true}}]})", ""},
        {R"({"front": [{"sprite": "road/cloud", "at": [900, 0], "path": "way"}]})", "sticks out"},
        {R"({"front": [{"sprite": "road/mark", "at": [5, 0], "hidden": true}]})", "sticks out"},
        {R"({"front": [{"sprite": "road/cloud", "path": "lane"}]})", R"(no track "lane")"},
        {R"({"front": [{"sprite": "road/dragon"}]})", R"(no picture "dragon")"},
        {R"({"front": [{"sprite": "road/sun", "angel": 3}]})", R"(unknown key "angel")"},
        {R"({"front": [{"sprite": "road/sun", "angle": "left"}]})", R"("angle" must be)"},
        {R"({"front": [{"sprite": "road/sun", "body": {"bouncy": 1}}]})", R"(unknown key "bouncy")"},
        {R"({"front": [{"sprite": "road/sun", "on": {"onTuch": "destroy"}}]})",
         R"(unknown trigger "onTuch")"},
        {R"({"front": [{"sprite": "road/sun", "on": {"onLoad": "if,cond={$a==b},order={x};if,order={y,z={a,b}}"}}]})",
         "braces within braces"},
        {R"({"front": [{"layer": "sky", "on": {"onTouch": "destroy"}, "children": []}]})",
         R"(unknown key "on")"},
        {R"({"front": [{"sprite": "road/mark", "at": [900, 0], "tag": 2}]})", "has the tag 2"},
        {R"({"tracks": [{"name": "way", "along": "M0 0 L9 0"}, {"name": "way", "along": "M0 9 L9 9"}]})",
         R"("way" is taken)"},
        {R"({"front": [{"sprite": "road/sun", "at": [900, -2e6]}]})", "a coordinate is too large"},
        {R"({"front": [{"sprite": "road/crate", "at": [900, 0], "body": {"density": 1e6}}]})", ""},
        // A piston's limits are doubled in the document.
        {R"({"front": [{"sprite": "road/crate", "name": "lid", "at": [900, 0], "body": "static"}],
            "joints": [{"type": "piston", "a": "lid", "b": "crate", "limits": [0, 600000]}]})",
         "UpperTranslation is too large"},
        {R"({"joints": [{"type": "weld", "a": "crate", "b": "nobody"}]})", R"(no sprite "nobody")"},
        {R"({"ground": [{"row": ["road/flat"], "from": [0, 1400], "body": "static"}]})", "3000 to 5000"},
        {R"({"ground": [{"row": ["road/flat", "road/flat", "road/slope", "road/flat", "road/flat"], "from": [0, 1400],
            "body": "static"}]})",
         "top is not at y = 1400"},
    };
    for (const auto& [patch, reason] : cases) {
        Json source = sound;
        // A merge patch replaces a list as a whole. A patch with "front" adds to the sound
        // section, but one with "ground" also takes away the row and the crate, and one with
        // "tracks" the old track.
        source.merge_patch(Json::parse(patch));
        std::string fault;
        try {
            // Either call may throw: some faults show while the section is compiled, others when
            // the finished sprites are checked.
            checkSection("level3", compileLevel(source, kits).sprites);
        } catch (const std::runtime_error& error) {
            fault = error.what();
        }
        // The first character tells an empty reason from a real one. For an empty one the fault
        // must be empty too, so a surplus complaint fails as well.
        EXPECT_TRUE(*reason ? fault.find(reason) != fault.npos : fault.empty()) << patch << ": " << fault;
    }
}

}  // namespace
}  // namespace content
