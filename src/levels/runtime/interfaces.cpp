/*
 * Holds the shared behaviour of games and vehicles: calling a game's method by name, and setting
 * speed, body type and gravity through the physics bodies of a vehicle's members. Members without
 * a body are passed over.
 */
#include "levels/runtime/interfaces.h"

namespace ruxi::levels {

namespace {

constexpr double wheelGravity = 1.2;

}  // namespace

void Game::callMethod(std::string_view name) {
    if (name == "start") start();
    if (name == "stop") stop();
    if (name == "gameFailed") gameFailed();
}

double Vehicle::getLinearSpeed() const {
    const Ref<physics::Body> body = physics::bodyOf(*getBody());
    return body ? body->linearVelocity().x : 0;
}

void Vehicle::setLinearSpeed(Vec2 velocity) {
    for (const Ref<DisplayObject>& member : members())
        if (const Ref<physics::Body> body = physics::bodyOf(*member)) body->setLinearVelocity(velocity);
}

void Vehicle::changeHeadPhysicType(physics::BodyType type) {
    if (const Ref<physics::Body> body = physics::bodyOf(*getChassis())) body->setType(type);
}

void Vehicle::setGravityScale(double factor) {
    const auto apply = [](const Ref<DisplayObject>& member, double scale) {
        const Ref<physics::Body> body = physics::bodyOf(*member);
        if (!body) return;
        body->setGravityScale(scale);
        // A sleeping body would not react to the new gravity until something else woke it.
        body->wake();
    };
    apply(getChassis(), factor);
    // A factor of -1 gives the chassis -1 and each wheel -1.2.
    for (const Ref<DisplayObject>& wheel : wheels()) apply(wheel, factor * wheelGravity);
}

}  // namespace ruxi::levels
