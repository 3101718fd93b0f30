#pragma once

#include <vector>

#include "skeleton/data/attachment.h"

namespace ruxi {

// Finds places on a path by their distance from its start.
class PathRuler {
  public:
    // The vertices of the path where they are now.
    PathRuler(const PathAttachment& path, const std::vector<Vec2>& vertices);

    struct Place {
        Vec2 point;
        Vec2 direction;  // of no set length
    };
    bool isEmpty() const { return curves_.empty(); }
    double length() const { return isEmpty() ? 0 : curves_.back().end; }
    // A closed path goes round; beyond the ends of an open one it is straight.
    Place at(double distance) const;

  private:
    struct Curve {
        Vec2 from, leave, arrive, to;
        double start = 0, end = 0;
        std::vector<double> chords;  // distances at even steps, for constant speed

        Vec2 at(double share) const;
        Place place(double share) const;
        double shareAt(double distance) const;
    };
    std::vector<Curve> curves_;
    bool isClosed_;
};

}  // namespace ruxi
