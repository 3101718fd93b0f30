/*
 * Makes sprites from sheets whose frames stand in a single column. Each maker gives the measures
 * of its sheet, and createFrom() turns them into frames and one sequence that runs a single time.
 */
#include "spare/animations/sprays.h"

namespace ruxi::spare {

namespace {

struct SpraySheet {
    std::string name;
    PictureSize sheet, frame;
    std::vector<double> tops;  // not evenly spaced
    double time;
};

Ref<Sprite> createFrom(Group& parent, const SpraySheet& spray) {
    constexpr double left = 8;
    std::vector<Frame> frames;
    // Frames share the left edge and the size, and differ in their top. The last one must still
    // fit: in "ani_spray" it ends at 1708 + 162 = 1870 of 1872.
    for (const double top : spray.tops) frames.push_back({left, top, spray.frame.width, spray.frame.height});
    const Ref<Sheet> sheet = new Sheet(loadTexture("assets/images/scene/penguin/" + spray.name + ".png"),
                                       std::move(frames), spray.sheet.width, spray.sheet.height);
    // The time is for the whole run, so 11 frames in 900 get about 82 each.
    const Sequence once{.name = "spray", .count = sheet->count(), .time = spray.time, .loopCount = 1};
    return createIn<Sprite>(parent, sheet, std::vector{once});
}

}  // namespace

Ref<Sprite> createSpray(Group& parent) {
    return createFrom(parent, {"ani_spray",
                               {400, 1872},
                               {392, 162},
                               {8, 180, 348, 520, 688, 860, 1028, 1200, 1368, 1540, 1708},
                               900});
}

Ref<Sprite> createSpray1(Group& parent) {
    return createFrom(parent, {"sea_spray", {408, 1096}, {397, 211}, {8, 228, 448, 668, 884}, 500});
}

Ref<Sprite> createSpray2(Group& parent) {
    return createFrom(
        parent, {"spray_sheet", {356, 1428}, {348, 170}, {8, 188, 364, 544, 720, 900, 1076, 1256}, 600});
}

}  // namespace ruxi::spare
