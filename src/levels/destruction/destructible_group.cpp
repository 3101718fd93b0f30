#include "levels/destruction/destructible_group.h"

namespace ruxi::levels {

namespace {

constexpr physics::Filter wallFilter{.category = 1, .mask = 63};
constexpr physics::Filter debrisFilter{.category = 4096, .mask = 4159};
constexpr double pieceFriction = 0.8;
constexpr double fadeDelay = 500, pieceFadeTime = 500, groupFadeTime = 1000;
constexpr double blastFactor = 10;

// One unit larger than its cell, so that no seam shows.
std::vector<MeshVertex> quadOf(Vec2 cellSize, const Bounds& part) {
    const double x = (cellSize.x + 1) / 2, y = (cellSize.y + 1) / 2;
    return {{-x, -y, part.xMin, part.yMin},
            {x, -y, part.xMax, part.yMin},
            {-x, y, part.xMin, part.yMax},
            {x, y, part.xMax, part.yMax}};
}

bool isIntact(const Ref<DestructiblePiece>& piece) {
    return piece && piece->isDestructiblePiece;
}

}  // namespace

DestructiblePiece::DestructiblePiece(const Cutting& cutting, const Cutting::Cell& cell)
    : Mesh(quadOf(cutting.cellSize, cell.part), {0, 1, 2, 2, 1, 3}) {
    fill = cutting.fill;
    tint = cutting.tint;
}

void DestructiblePiece::pushAwayFrom(Vec2 point, double strength) {
    const Ref<physics::Body> body = physics::bodyOf(*this);
    if (!body) return;
    const Vec2 way = Vec2{x, y} - point;
    const double length = way.length();
    const Vec2 direction = length > 0 ? way * (1 / length) : Vec2{0, -1};
    body->applyLinearImpulse(direction * (strength / std::max(length, 1.0)));
}

Ref<DestructibleGroup> DestructibleGroup::replace(const Ref<DisplayObject>& object,
                                                  const DestructibleParams& params,
                                                  TransitionManager& transMgr) {
    if (!object->parent()) return {};
    const Cutting cutting = cut(object, params.gridW);
    physics::dropBody(*object);
    object->isVisible = false;
    Group& parent = *object->parent();
    const Ref<DestructibleGroup> group = createIn<DestructibleGroup>(parent, params.detachable, transMgr);
    parent.insert(parent.indexOf(object.get()), group);

    const physics::Fixture box{.shape = physics::BoxShape{std::abs(object->xScale) * cutting.cellSize.x / 2,
                                                          std::abs(object->yScale) * cutting.cellSize.y / 2},
                               .density = params.density,
                               .friction = pieceFriction,
                               .filter = params.isSolid ? wallFilter : debrisFilter};
    const auto createPiece = [&](const Cutting::Cell& cell) {
        const Ref<DestructiblePiece> piece = createIn<DestructiblePiece>(*group, cutting, cell);
        const Vec2 place = object->transform().apply(cell.centre);
        piece->translate(place.x, place.y);
        piece->scale(object->xScale, object->yScale);
        piece->rotation = object->rotation;
        piece->shapeInfo = box;
        physics::addBody(*piece, {.type = params.bodyType, .fixtures = {box}});
        return piece;
    };
    for (const auto& cells : cutting.rows) {
        Row& row = group->piecesList_.emplace_back();
        for (const std::optional<Cutting::Cell>& cell : cells)
            row.push_back(cell ? createPiece(*cell) : nullptr);
    }
    return group;
}

void DestructibleGroup::checkConnection(const Ref<DestructiblePiece>& piece) {
    removePiece(piece);
    if (!detachable_) return;
    dropUnheldPieces();
    dropRowsAboveGap();
}

void DestructibleGroup::dropUnheldPieces() {
    for (std::size_t i = 0; i + 1 < piecesList_.size(); ++i) {
        const Row& row = piecesList_[i];
        for (std::size_t j = 0; j < row.size(); ++j) {
            const bool isHeld = (j > 0 && isIntact(row[j - 1])) ||
                                (j + 1 < row.size() && isIntact(row[j + 1])) ||
                                isIntact(piecesList_[i + 1][j]);
            if (isIntact(row[j]) && !isHeld) removePiece(row[j]);
        }
    }
}

void DestructibleGroup::dropRowsAboveGap() {
    bool isAboveGap = false;
    for (auto row = piecesList_.rbegin(); row != piecesList_.rend(); ++row) {
        if (std::ranges::none_of(*row, isIntact)) isAboveGap = true;
        for (const Ref<DestructiblePiece>& piece : *row)
            if (isAboveGap && isIntact(piece)) removePiece(piece);
    }
}

void DestructibleGroup::removePiece(const Ref<DestructiblePiece>& piece) {
    piece->isDestructiblePiece = false;
    const Ref<physics::Body> body = physics::bodyOf(*piece);
    if (body && piece->shapeInfo.filter.category == debrisFilter.category) {
        body->setType(physics::BodyType::dynamic);
    } else {
        piece->shapeInfo.filter = debrisFilter;
        physics::addBody(*piece, {.fixtures = {piece->shapeInfo}});
    }
    transMgr_.add(piece, {.time = pieceFadeTime,
                          .delay = fadeDelay,
                          .alpha = 0,
                          .onComplete = [](DisplayObject& faded) { faded.removeSelf(); }});
}

void DestructibleGroup::blast(Vec2 centre, double impulse) {
    for (const Ref<DestructiblePiece>& piece : intactPieces()) {
        removePiece(piece);
        piece->pushAwayFrom(centre, blastFactor * impulse);
    }
}

void DestructibleGroup::removePhysics() {
    for (const Ref<DestructiblePiece>& piece : intactPieces()) {
        piece->isDestructiblePiece = false;
        physics::dropBody(*piece);
    }
}

void DestructibleGroup::dispear() {
    for (const Ref<DestructiblePiece>& piece : intactPieces()) piece->isDestructiblePiece = false;
    transMgr_.add(
        this, {.time = groupFadeTime, .delay = fadeDelay, .alpha = 0, .onComplete = [](DisplayObject& faded) {
                   faded.removeSelf();
               }});
}

DestructibleGroup::Row DestructibleGroup::intactPieces() const {
    Row intact;
    for (const Row& row : piecesList_) std::ranges::copy_if(row, std::back_inserter(intact), isIntact);
    return intact;
}

}  // namespace ruxi::levels
