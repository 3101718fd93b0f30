#include "engine/geometry/region.h"

#define GEOS_USE_ONLY_R_API
#include <geos_c.h>

#include <memory>

#include "engine/base/error.h"

namespace ruxi {

namespace {

using Ring = Region::Ring;
using Part = Region::Part;

// A part with more corners is halved before it is triangulated, which takes quadratic time.
constexpr int mostCorners = 48;
constexpr int mostHalvings = 24;

GEOSContextHandle_t geos() {
    static const std::unique_ptr<GEOSContextHandle_HS, void (*)(GEOSContextHandle_t)> context(GEOS_init_r(),
                                                                                              GEOS_finish_r);
    return context.get();
}

struct Destroy {
    void operator()(GEOSGeometry* geometry) const { GEOSGeom_destroy_r(geos(), geometry); }
};
using Geometry = std::unique_ptr<GEOSGeometry, Destroy>;

Geometry checked(GEOSGeometry* result) {
    if (!result) throw ProgramError("an operation on a region has failed");
    return Geometry(result);
}

// For the constructors that take their arguments over.
std::vector<GEOSGeometry*> released(std::vector<Geometry> geometries) {
    std::vector<GEOSGeometry*> plain;
    for (Geometry& geometry : geometries) plain.push_back(geometry.release());
    return plain;
}

Geometry polygonOf(const Part& part) {
    std::vector<Geometry> rings;
    for (const Ring& ring : part) {
        GEOSCoordSequence* points = GEOSCoordSeq_create_r(geos(), ring.size() + 1, 2);
        for (std::size_t i = 0; i <= ring.size(); ++i)
            GEOSCoordSeq_setXY_r(geos(), points, i, ring[i % ring.size()].x, ring[i % ring.size()].y);
        rings.push_back(checked(GEOSGeom_createLinearRing_r(geos(), points)));
    }
    std::vector<GEOSGeometry*> plain = released(std::move(rings));
    return checked(GEOSGeom_createPolygon_r(geos(), plain[0], plain.data() + 1, plain.size() - 1));
}

Geometry geometryOf(const std::vector<Part>& parts) {
    std::vector<Geometry> polygons;
    for (const Part& part : parts) polygons.push_back(polygonOf(part));
    std::vector<GEOSGeometry*> plain = released(std::move(polygons));
    return checked(GEOSGeom_createCollection_r(geos(), GEOS_MULTIPOLYGON, plain.data(), plain.size()));
}

Ring ringOf(const GEOSGeometry* line) {
    const GEOSCoordSequence* points = GEOSGeom_getCoordSeq_r(geos(), line);
    Ring ring(GEOSGetNumCoordinates_r(geos(), line) - 1);
    for (std::size_t i = 0; i < ring.size(); ++i)
        GEOSCoordSeq_getXY_r(geos(), points, i, &ring[i].x, &ring[i].y);
    return ring;
}

// Adds the polygons of a result; its lines and points are left out.
void collect(const GEOSGeometry& geometry, std::vector<Part>& parts) {
    const int type = GEOSGeomTypeId_r(geos(), &geometry);
    if (type == GEOS_MULTIPOLYGON || type == GEOS_GEOMETRYCOLLECTION)
        for (int i = 0; i < GEOSGetNumGeometries_r(geos(), &geometry); ++i)
            collect(*GEOSGetGeometryN_r(geos(), &geometry, i), parts);
    if (type != GEOS_POLYGON || GEOSisEmpty_r(geos(), &geometry)) return;
    Part& part = parts.emplace_back(Part{ringOf(GEOSGetExteriorRing_r(geos(), &geometry))});
    for (int i = 0; i < GEOSGetNumInteriorRings_r(geos(), &geometry); ++i)
        part.push_back(ringOf(GEOSGetInteriorRingN_r(geos(), &geometry, i)));
}

std::vector<Part> partsOf(const Geometry& geometry) {
    std::vector<Part> parts;
    collect(*geometry, parts);
    return parts;
}

double areaOf(const Geometry& geometry) {
    double area = 0;
    GEOSArea_r(geos(), geometry.get(), &area);
    return area;
}

// What lies on either side of a line across the longer side of a part.
std::vector<Part> halvesOf(const Geometry& polygon, const Ring& border) {
    Bounds first{border[0].x, border[0].y, border[0].x, border[0].y};
    for (const Vec2 point : border) first = first.united(point);
    first = {first.xMin - 1, first.yMin - 1, first.xMax + 1, first.yMax + 1};
    Bounds second = first;
    if (first.width() > first.height())
        first.xMax = second.xMin = first.centre().x;
    else
        first.yMax = second.yMin = first.centre().y;
    std::vector<Part> halves;
    for (const Bounds& side : {first, second}) {
        const Geometry box =
            checked(GEOSGeom_createRectangle_r(geos(), side.xMin, side.yMin, side.xMax, side.yMax));
        collect(*checked(GEOSIntersection_r(geos(), polygon.get(), box.get())), halves);
    }
    return halves;
}

// The library fails on some arrangements of holes, or covers one of them. The halves have other ones.
void addTriangles(const Part& part, int halvings, std::vector<Region::Triangle>& triangles) {
    constexpr double rounding = 1e-3;
    const Geometry polygon = polygonOf(part);
    if (GEOSGetNumCoordinates_r(geos(), polygon.get()) <= mostCorners || halvings == mostHalvings) {
        const Geometry mesh(GEOSConstrainedDelaunayTriangulation_r(geos(), polygon.get()));
        if (mesh && std::abs(areaOf(mesh) - areaOf(polygon)) < rounding) {
            for (const Part& found : partsOf(mesh))
                triangles.push_back({found[0][0], found[0][1], found[0][2]});
            return;
        }
    }
    if (halvings == mostHalvings) return;
    for (const Part& half : halvesOf(polygon, part[0])) addTriangles(half, halvings + 1, triangles);
}

// Whether a ray to the right crosses the ring an odd number of times.
bool surrounds(const Ring& ring, Vec2 point) {
    bool isInside = false;
    Vec2 from = ring.back();
    for (const Vec2 to : ring) {
        if ((from.y > point.y) != (to.y > point.y) &&
            point.x - from.x < (point.y - from.y) * (to.x - from.x) / (to.y - from.y))
            isInside = !isInside;
        from = to;
    }
    return isInside;
}

}  // namespace

Region Region::of(std::span<const Ring> figures) {
    const auto isFinite = [](Vec2 point) { return std::isfinite(point.x) && std::isfinite(point.y); };
    std::vector<Part> parts;
    for (const Ring& figure : figures)
        if (figure.size() >= 3 && std::ranges::all_of(figure, isFinite))
            collect(*checked(GEOSMakeValid_r(geos(), polygonOf({figure}).get())), parts);
    if (figures.size() == 1) return Region(std::move(parts));
    return Region(partsOf(checked(GEOSUnaryUnion_r(geos(), geometryOf(parts).get()))));
}

bool Region::contains(Vec2 point) const {
    return std::ranges::any_of(parts_, [&](const Part& part) {
        return std::ranges::count_if(part, [&](const Ring& ring) { return surrounds(ring, point); }) % 2 == 1;
    });
}

Region Region::minus(const Region& other) const {
    return Region(
        partsOf(checked(GEOSDifference_r(geos(), geometryOf(parts_).get(), geometryOf(other.parts_).get()))));
}

std::vector<Region::Triangle> Region::triangles() const {
    std::vector<Triangle> all;
    for (const Part& part : parts_) addTriangles(part, 0, all);
    return all;
}

}  // namespace ruxi
