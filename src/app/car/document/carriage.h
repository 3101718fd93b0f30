#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "strokes/drawing/sticker.h"

namespace ruxi::car {

// A part of a carriage: a picture with an outline of its own.
class Cutoff : public Sticker {
  public:
    using Sticker::Sticker;

    std::vector<Vec2> shapeVertices;  // in its own frame, plus `initPos`
    Vec2 initPos;

    std::vector<Vec2> outline() const;  // in content coordinates
    bool shapeContains(Vec2 point) const;
    Fill getPaint() const;
};

// Parts that are moved and tested as one thing, such as the pictures of a component wheel. Any
// object can be moved with it; shapes, paints and records are those of its Cutoffs.
class Carriage : public Group {
  public:
    explicit Carriage(std::string typeName) : typeName(std::move(typeName)) {}

    std::string typeName;
    Ref<DisplayObject> selectedOutline;  // a child that is no part
    std::optional<double> initScaleValue;

    // Puts a part on top. With `keepCoordinates` its x and y stay the same numbers, in the carriage's frame;
    // else it keeps its place on the screen, and the carriage is centred anew.
    void addCutoff(const Ref<DisplayObject>& part, bool keepCoordinates = false);
    std::vector<Ref<Cutoff>> cutoffs() const;  // back to front
    void clearSelectedOutline();

    // Moves the origin under the middle of the contents, which stay where they are.
    void centering();
    // Puts the middle of the contents at a place in the parent.
    void translateTo(Vec2 place);
    // Centres the carriage and moves its contents this far.
    void translateBy(Vec2 way);
    double getScaleValue(std::optional<double> scale = {}) const {
        return initScaleValue ? scale.value_or(xScale) - *initScaleValue : 0;
    }

    void setDraggable(bool isDraggable);
    bool shapeContains(Vec2 point) const;
    // The middle of the box around all corners that pass a test against one edge of the carriage's
    // content bounds, such as `&Bounds::yMax`. Nothing when none does.
    std::optional<Vec2> getShapeBoundaryPoint(double Bounds::*edge,
                                              const std::function<bool(Vec2, double)>& test) const;
    std::vector<Fill> getPaints() const;
    std::vector<AttachmentRecord> toData() const;
};

}  // namespace ruxi::car
