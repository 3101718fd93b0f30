#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/display/group.h"
#include "engine/draw/fill.h"

namespace ruxi {

// An object with an area that a fill covers.
class Shape : public DisplayObject {
  public:
    Fill fill;
    Colour tint;  // multiplies the fill; of a plain shape it is the colour
    // An outline centred on the edge, in the object's own units.
    double strokeWidth = 0;
    Colour strokeColour;

    // The same as writing `tint`.
    void setFillColor(double r, double g, double b, double a = 1) { tint = {r, g, b, a}; }
    void setFillColor(const Colour& colour) { tint = colour; }

  protected:
    // Draws the stroke, if there is one, around an outline in the own frame.
    void drawStroke(Painter& painter, std::span<const Vec2> outline, bool hasSharpCorners) const;
};

// A rectangle, white at first; with a corner radius a rounded one.
class Rect : public Shape {
  public:
    Rect(double x, double y, double width, double height, double cornerRadius = 0);

    // Moves the corners on their own, in the order left top, right top, right
    // bottom, left bottom. The picture follows like a card tilted in space.
    std::array<Vec2, 4> corners{};
    double cornerRadius = 0;

    double width() const override { return width_; }
    double height() const override { return height_; }
    void setSize(double width, double height) override;
    const char* kind() const override { return "rect"; }
    bool covers(Vec2 point) const override;

  protected:
    void draw(Painter& painter) override;

  private:
    bool hasMovedCorners() const;
    std::array<Vec2, 4> cornerPlaces() const;
    std::vector<Vec2> roundOutline(Painter& painter, const Bounds& box) const;

    double width_, height_;
};

class Circle : public Shape {
  public:
    Circle(double x, double y, double radius);

    double radius;

    double width() const override { return radius * 2; }
    double height() const override { return radius * 2; }
    void setSize(double width, double height) override;
    const char* kind() const override { return "circle"; }
    bool covers(Vec2 point) const override;

  protected:
    void draw(Painter& painter) override;
};

// A line through two or more points, given in the parent's frame, with round
// corners and ends. Its origin is its first point; set either colour, the other
// stays white. The same point twice gives a dot. Takes no touches.
class Line : public Shape {
  public:
    using Options = std::vector<Vec2>;
    explicit Line(std::vector<Vec2> points, double strokeWidth = 1);

    // In the same frame as the first points, also when the line was moved since.
    void append(Vec2 point);

    double width() const override;
    double height() const override;
    void setSize(double, double) override {}
    std::optional<Bounds> localBounds() const override;
    const char* kind() const override { return "line"; }
    bool covers(Vec2) const override { return false; }

  protected:
    void draw(Painter& painter) override;

  private:
    std::vector<Vec2> points_;  // from the first one
    Vec2 start_;
};

}  // namespace ruxi
