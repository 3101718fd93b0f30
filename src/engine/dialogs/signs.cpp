#include "engine/dialogs/signs.h"

#include <map>

#include "engine/dialogs/house_look.h"
#include "engine/display/shape.h"

namespace ruxi {

namespace {

void line(Group& group, const Colour& colour, double width, std::vector<Vec2> points) {
    createIn<Line>(group, std::move(points), width)->setFillColor(colour);
}

void dot(Group& group, const Colour& colour, double x, double y, double radius) {
    createIn<Circle>(group, x, y, radius)->setFillColor(colour);
}

Ref<Rect> block(Group& group, const Colour& colour, const Bounds& box, double cornerRadius) {
    const Vec2 middle = box.centre();
    const Ref<Rect> rect = createIn<Rect>(group, middle.x, middle.y, box.width(), box.height(), cornerRadius);
    rect->setFillColor(colour);
    return rect;
}

void drawCross(Group& group) {
    line(group, house::cloud, 18, {{-28, -28}, {28, 28}});
    line(group, house::cloud, 18, {{28, -28}, {-28, 28}});
}

void drawTick(Group& group) {
    line(group, house::ink, 18, {{-34, 4}, {-10, 28}, {34, -24}});
}

void drawThumb(Group& group) {
    block(group, house::ink, {-42, -8, -24, 38}, 6);
    block(group, house::ink, {-16, -8, 40, 38}, 16);
    line(group, house::ink, 22, {{-4, 4}, {6, -34}});
}

void drawThumbDown(Group& group) {
    const Ref<Group> turned = createIn<Group>(group);
    drawThumb(*turned);
    turned->yScale = -1;
}

// A face with ink eyes and a smile, `size` from its middle to its edge.
void drawFace(Group& group, Vec2 middle, double size) {
    const Ref<Group> face = createIn<Group>(group, middle.x, middle.y);
    face->scale(size / 40, size / 40);
    dot(*face, house::skin, 0, 0, 40);
    dot(*face, house::ink, -15, 4, 5);
    dot(*face, house::ink, 15, 4, 5);
    dot(*face, house::bubblegum, -25, 16, 6);
    dot(*face, house::bubblegum, 25, 16, 6);
    line(*face, house::ink, 5, {{-9, 17}, {-4, 21}, {4, 21}, {9, 17}});
}

void drawChild(Group& group) {
    dot(group, house::cocoa, 0, -6, 44);
    drawFace(group, {0, 6}, 39);
    line(group, house::cocoa, 14, {{-24, -22}, {-6, -16}, {22, -24}});
    line(group, house::cocoa, 9, {{0, -46}, {10, -56}});
}

void drawTeacher(Group& group) {
    const Ref<Rect> board = block(group, house::leaf, {-50, -44, 50, 20}, 8);
    board->strokeWidth = 7;
    board->strokeColour = house::ink;
    line(group, house::cloud, 6, {{14, -24}, {34, -24}});
    line(group, house::cloud, 6, {{14, -8}, {28, -8}});
    dot(group, house::cocoa, -14, 4, 32);
    drawFace(group, {-14, 14}, 29);
    for (const double x : {-25.0, -3.0}) {
        const Ref<Circle> glass = createIn<Circle>(group, x, 17, 9);
        glass->fill = Fill::none();
        glass->strokeWidth = 4;
        glass->strokeColour = house::ink;
    }
}

}  // namespace

const Sign* findSign(std::string_view label) {
    static const std::map<std::string_view, Sign> signs = {
        {"❌", {house::tomato, drawCross}},       {"✔️", {house::leaf, drawTick}},
        {"🧒", {house::sunflower, drawChild}}, {"👨‍🏫", {house::sky, drawTeacher}},
        {"👍", {house::leaf, drawThumb}},         {"👎", {house::sunflower, drawThumbDown}},
    };
    const auto found = signs.find(label);
    return found == signs.end() ? nullptr : &found->second;
}

}  // namespace ruxi
