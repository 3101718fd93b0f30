#include "app/car/document/carriage.h"

#include <algorithm>
#include <utility>

#include "engine/display/helpers.h"
#include "engine/display/shape.h"
#include "engine/geometry/polygon.h"

namespace ruxi::car {

std::vector<Vec2> Cutoff::outline() const {
    std::vector<Vec2> points;
    for (const Vec2 vertex : shapeVertices) points.push_back(localToContent(vertex - initPos));
    return points;
}

bool Cutoff::shapeContains(Vec2 point) const {
    const std::optional<SimplePolygon> shape = SimplePolygon::make(outline());
    return shape && shape->contains(point);
}

Fill Cutoff::getPaint() const {
    const Ref<Shape> picture = child(0).as<Shape>();
    return picture ? picture->fill : Fill::none();
}

void Carriage::addCutoff(const Ref<DisplayObject>& part, bool keepCoordinates) {
    if (keepCoordinates) return insert(part);
    changeParent(part, *this);
    centering();
}

std::vector<Ref<Cutoff>> Carriage::cutoffs() const {
    std::vector<Ref<Cutoff>> parts;
    for (const Ref<DisplayObject>& each : children())
        if (const Ref<Cutoff> part = each.as<Cutoff>(); part && each != selectedOutline)
            parts.push_back(part);
    return parts;
}

void Carriage::clearSelectedOutline() {
    if (selectedOutline) std::exchange(selectedOutline, nullptr)->removeSelf();
}

void Carriage::centering() {
    resetGroupCenter(*this);
}

void Carriage::translateTo(Vec2 place) {
    centering();
    x = place.x;
    y = place.y;
}

void Carriage::translateBy(Vec2 way) {
    centering();
    translate(way.x, way.y);
}

void Carriage::setDraggable(bool isDraggable) {
    for (const Ref<Cutoff>& part : cutoffs()) part->setDraggable(isDraggable);
}

bool Carriage::shapeContains(Vec2 point) const {
    return std::ranges::any_of(cutoffs(),
                               [point](const Ref<Cutoff>& part) { return part->shapeContains(point); });
}

std::optional<Vec2> Carriage::getShapeBoundaryPoint(double Bounds::*edge,
                                                    const std::function<bool(Vec2, double)>& test) const {
    const double line = contentBounds().*edge;
    std::optional<Bounds> box;
    for (const Ref<Cutoff>& part : cutoffs())
        for (const Vec2 point : part->outline())
            if (test(point, line))
                box = box.value_or(Bounds{point.x, point.y, point.x, point.y}).united(point);
    return box ? std::optional(box->centre()) : std::nullopt;
}

std::vector<Fill> Carriage::getPaints() const {
    std::vector<Fill> paints;
    for (const Ref<Cutoff>& part : cutoffs()) paints.push_back(part->getPaint());
    return paints;
}

std::vector<AttachmentRecord> Carriage::toData() const {
    std::vector<AttachmentRecord> records;
    for (const Ref<Cutoff>& part : cutoffs()) records.push_back(part->toRecord());
    return records;
}

}  // namespace ruxi::car
