#pragma once

#include <array>
#include <string_view>

#include "engine/display/group.h"

// Places an object against an edge, a corner or the centre: of the `parent` that is passed, else of
// its own group, whose origin is taken to be its centre. An object that lies on the stage or in the
// view of the screen is placed against the whole window. Offsets lead away from the edge.
//
// `right` and `bottom` count the anchor from that edge, so an object touches it only with a centred
// anchor.
namespace ruxi::spare::magnet {

bool isRelativeToParent(const DisplayObject& object);

void top(DisplayObject& object, double offset = 0, const Group* parent = nullptr);
void bottom(DisplayObject& object, double offset = 0, const Group* parent = nullptr);
void left(DisplayObject& object, double offset = 0, const Group* parent = nullptr);
void right(DisplayObject& object, double offset = 0, const Group* parent = nullptr);
void center(DisplayObject& object, Vec2 offset = {}, const Group* parent = nullptr);

void topLeft(DisplayObject& object, Vec2 offset = {}, const Group* parent = nullptr);
void topCenter(DisplayObject& object, Vec2 offset = {}, const Group* parent = nullptr);
void topRight(DisplayObject& object, Vec2 offset = {}, const Group* parent = nullptr);
void centerLeft(DisplayObject& object, Vec2 offset = {}, const Group* parent = nullptr);
void centerRight(DisplayObject& object, Vec2 offset = {}, const Group* parent = nullptr);
void bottomLeft(DisplayObject& object, Vec2 offset = {}, const Group* parent = nullptr);
void bottomCenter(DisplayObject& object, Vec2 offset = {}, const Group* parent = nullptr);
void bottomRight(DisplayObject& object, Vec2 offset = {}, const Group* parent = nullptr);

struct Margins {
    double top = 0, right = 0, bottom = 0, left = 0;
};
// Stretches the object over its group or the window, less the margins.
void snapToParent(DisplayObject& object, const Margins& margins = {}, const Group* parent = nullptr);

// One of the above by its name, with its offsets or first margins. An unknown name does nothing.
void alignTo(std::string_view name, DisplayObject& object, const std::array<double, 3>& numbers = {},
             const Group* parent = nullptr);

// Of the window's width and height, in content units.
double getPercentX(double percentage);
double getPercentY(double percentage);

}  // namespace ruxi::spare::magnet
