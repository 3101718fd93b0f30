/*
 * Translates the physics fields of a document into body, fixture and joint properties. Sprites,
 * tracks and boundaries share readMaterial(), but sprite fixtures then get their own density
 * factor and mask rule. Each sprite fixture record may become several physics fixtures, and the
 * range of their numbers is kept with its name and tag. Nothing is created in the physics world
 * here; the results are plain values, with nullopt where no body, joint kind or boundary results.
 */
#include "levels/documents/physics_reader.h"

namespace ruxi::levels {

namespace {

using physics::JointKind;

// About 0.2197, so a sprite fixture with a density of 2 gets about 0.439. Tracks and boundaries
// keep their density as it stands.
constexpr double spriteDensityFactor = 0.46875 * 0.46875;
constexpr double wheelMotorFactor = 10000;

std::optional<physics::BodyType> readBodyType(const DocumentFields& fields) {
    const int type = fields.intForKey("Type");
    // 3 means no body at all, which is not the same as fixed: 0 and any number not named here give
    // a fixed body.
    if (type == 3) return std::nullopt;
    return type == 1   ? physics::BodyType::kinematic
           : type == 2 ? physics::BodyType::dynamic
                       : physics::BodyType::fixed;
}

// The shape is left for the caller to fill in. Category and mask become unsigned 16-bit values,
// while the group stays signed, so a group of -1 is kept as -1.
physics::Fixture readMaterial(const DocumentFields& fields) {
    return {.density = fields.floatForKey("Density"),
            .friction = fields.floatForKey("Friction"),
            .bounce = fields.floatForKey("Restitution"),
            .filter = {static_cast<std::uint16_t>(fields.intForKey("Category")),
                       static_cast<std::uint16_t>(fields.intForKey("Mask")),
                       static_cast<std::int16_t>(fields.intForKey("Group"))}};
}

// Polygons are stored with y up; the offset of a box is not.
physics::PolygonShape readPolygon(const Json& list, Vec2 size) {
    std::vector<Vec2> points = DocumentFields::points(list);
    // With a size of 100 by 40 the point (0.5, 0.25) becomes (50, -10). A size of 1 by 1 only
    // turns y over.
    for (Vec2& point : points) point = {point.x * size.x, -point.y * size.y};
    return {std::move(points)};
}

std::vector<physics::FixtureShape> readShapes(const DocumentFields& fields) {
    const Json::array_t& polygons = fields.arrayForKey("Fixture");
    // Without a list of polygons the shape is a circle or a box. Both take half sizes: a width of
    // 64 gives a radius or half width of 32. The circle uses neither the height nor the offset.
    if (polygons.empty() || !polygons[0].is_array()) {
        const double halfWidth = fields.floatForKey("LHWidth") / 2;
        if (fields.boolForKey("IsCircle")) return {physics::CircleShape{halfWidth}};
        return {physics::BoxShape{halfWidth, fields.floatForKey("LHHeight") / 2,
                                  fields.pointForKey("LHShapePositionOffset")}};
    }
    std::vector<physics::FixtureShape> shapes;
    for (const Json& polygon : polygons) {
        if (!polygon.is_array()) {
            logLine(
                "ERROR: Please update to Quiltsheet 1.8.1 and resave all your scenes. "
                "Body will be created without a shape.");
            // Reading ends at the first entry that is not a list; polygons before it are kept.
            break;
        }
        shapes.push_back(readPolygon(polygon, {1, 1}));
    }
    return shapes;
}

void addFixture(BodyInfo& body, const DocumentFields& fields) {
    physics::Fixture fixture = readMaterial(fields);
    fixture.density *= spriteDensityFactor;
    fixture.isSensor = fields.boolForKey("IsSensor");
    // Applies to sprite fixtures only: a mask of all categories is narrowed to category 1, and
    // other masks stay as they are.
    if (fixture.filter.mask == allCategories) fixture.filter.mask = 1;

    std::vector<physics::Fixture>& all = body.properties.body.fixtures;
    // The range goes by position in the body's fixture list. If 2 fixtures exist and 3 shapes are
    // added, it is 2 to 4. Without shapes the last number is one below the first, which makes an
    // empty range. Reordering the list later would break these numbers.
    const int first = static_cast<int>(all.size());
    for (physics::FixtureShape& shape : readShapes(fields))
        all.emplace_back(fixture).shape = std::move(shape);
    body.fixtures.push_back(
        {fields.stringForKey("Name"), fields.intForKey("Tag"), first, static_cast<int>(all.size()) - 1});
}

void readMotor(physics::JointProperties& joint, const DocumentFields& fields, double factor = 1) {
    joint.isMotorEnabled = fields.boolForKey("EnableMotor");
    // The direction is turned over: 90 becomes -90, and with the wheel factor 2 becomes -20000.
    joint.motorSpeed = -fields.floatForKey("MotorSpeed") * factor;
}

void readLimits(physics::JointProperties& joint, const DocumentFields& fields, const std::string& of,
                double factor) {
    joint.isLimitEnabled = fields.boolForKey("EnableLimit");
    // The limits keep their sign, unlike the motor speed. For a piston the factor is 0.5, so -40
    // to 100 becomes -20 to 50.
    joint.lowerLimit = fields.floatForKey("Lower" + of) * factor;
    joint.upperLimit = fields.floatForKey("Upper" + of) * factor;
}

// Fills in the values that belong to info.type, which must be set before the call, and returns the
// matching kind. A number without a case, such as 7, gives nullopt and leaves the properties
// untouched.
std::optional<JointKind> readJointValues(JointInfo& info, const DocumentFields& fields) {
    physics::JointProperties& joint = info.properties;
    switch (info.type) {
        // Distance and weld joints read the same two fields and differ only in the kind returned.
        case 0:
        case 6:
            joint.frequency = fields.floatForKey("Frequency");
            joint.dampingRatio = fields.floatForKey("Damping");
            return info.type == 0 ? JointKind::distance : JointKind::weld;
        case 1:
            readMotor(joint, fields);
            joint.maxMotorTorque = fields.floatForKey("MaxTorque");
            readLimits(joint, fields, "Angle", 1);
            return JointKind::pivot;
        case 2:
            info.axis = fields.pointForKey("Axis");
            readMotor(joint, fields);
            joint.maxMotorForce = fields.floatForKey("MaxMotorForce");
            readLimits(joint, fields, "Translation", 0.5);
            return JointKind::piston;
        case 3:
            info.groundAnchorA = fields.pointForKey("GroundAnchorRelativeA");
            info.groundAnchorB = fields.pointForKey("GroundAnchorRelativeB");
            joint.ratio = fields.floatForKey("Ratio");
            return JointKind::pulley;
        case 4:
            return JointKind::gear;
        case 5:
            info.axis = fields.pointForKey("Axis");
            joint.springFrequency = fields.floatForKey("Frequency");
            joint.springDampingRatio = fields.floatForKey("Damping");
            readMotor(joint, fields, wheelMotorFactor);
            // Must follow readMotor(), which sets a speed even when the motor is off.
            if (!joint.isMotorEnabled) joint.motorSpeed = 0;
            joint.maxMotorTorque = fields.floatForKey("MaxTorque") * wheelMotorFactor;
            return JointKind::wheel;
        case 8:
            joint.maxForce = fields.floatForKey("MaxForce");
            joint.maxTorque = fields.floatForKey("MaxTorque");
            return JointKind::friction;
        default:
            return std::nullopt;
    }
}

}  // namespace

BodyInfo readSpriteBody(const DocumentFields& fields) {
    BodyInfo body{.isHandledBySH = fields.boolForKey("HandledBySH")};
    // Without shape records only isHandledBySH is filled in. No object type is read, so these
    // properties alone lead to no body.
    if (!fields.has("SH_ComplexShapes")) return body;
    body.properties.objectType = readBodyType(fields);
    // This assigns the whole options object with an empty fixture list, so it has to come before
    // addFixture() appends to that list.
    body.properties.body = {.fixtures = {},
                            .fixedRotation = fields.boolForKey("FixedRot"),
                            .bullet = fields.boolForKey("IsBullet"),
                            .canSleep = fields.boolForKey("CanSleep"),
                            .linearDamping = fields.floatForKey("LinearDamping"),
                            .angularDamping = fields.floatForKey("AngularDamping"),
                            .gravityScale = fields.floatForKey("GravityScale"),
                            .linearVelocity = fields.pointForKey("LinearVelocity"),
                            .angularVelocity = fields.floatForKey("AngularVelocity")};
    for (const DocumentFields& fixture : fields.dictsForKey("SH_ComplexShapes")) addFixture(body, fixture);
    return body;
}

std::optional<PhysicProperties> readTrackBody(const DocumentFields& fields,
                                              const std::vector<std::vector<Vec2>>& lines) {
    PhysicProperties track{.objectType = readBodyType(fields)};
    // A track of type 3 gets no body, and its shapes are not read.
    if (!track.objectType) return std::nullopt;
    std::vector<physics::Fixture>& all = track.body.fixtures;
    const physics::Fixture material = readMaterial(fields);
    if (fields.has("TileVertices"))
        for (const Json& tile : fields.arrayForKey("TileVertices"))
            all.emplace_back(material).shape = physics::PolygonShape{DocumentFields::points(tile)};
    // The lines are used only when the tiles gave no shape. Each pair of neighbouring points
    // becomes a chain of its own, so a line of 4 points gives 3 fixtures, and a line of one point
    // or none gives nothing.
    if (all.empty())
        for (const std::vector<Vec2>& line : lines)
            for (std::size_t i = 1; i < line.size(); ++i)
                all.emplace_back(material).shape = physics::ChainShape{{line[i - 1], line[i]}};
    if (all.empty()) return std::nullopt;
    track.body.fixedRotation = fields.boolForKey("FixedRot");
    // A track's sensor flag is set on the body options, whereas a sprite's is set on each fixture.
    track.body.isSensor = fields.boolForKey("IsSensor");
    return track;
}

std::vector<physics::Fixture> polygonPointsFromStrings(const Json::array_t& fixtures, Vec2 size,
                                                       const physics::Fixture& material) {
    std::vector<physics::Fixture> parts;
    for (const Json& points : fixtures) {
        // Each polygon gets its own copy of the material, and readPolygon() scales its points by
        // size and turns y over.
        parts.push_back(material);
        parts.back().shape = readPolygon(points, size);
    }
    return parts;
}

JointInfo readJoint(const DocumentFields& fields) {
    JointInfo joint{.uniqueName = fields.stringForKey("UniqueName"),
                    .objectA = fields.stringForKey("ObjectA"),
                    .objectB = fields.stringForKey("ObjectB"),
                    .tag = fields.intForKey("Tag"),
                    .type = fields.intForKey("Type")};
    // With CenterOfMass set, the anchors in the document are not read and keep their initial
    // values.
    if (!fields.boolForKey("CenterOfMass")) {
        joint.anchorA = fields.pointForKey("AnchorA");
        joint.anchorB = fields.pointForKey("AnchorB");
    }
    // Works on the type set above. An unknown type still returns the joint with its names and tag,
    // but without a kind.
    joint.kind = readJointValues(joint, fields);
    return joint;
}

std::optional<BoundariesInfo> readBoundaries(const DocumentFields& fields) {
    const Frame rect = fields.rectForKey("WBRect");
    // A rectangle without width or height encloses nothing, so there are no boundaries.
    if (rect.width == 0 || rect.height == 0) return std::nullopt;
    // The values are given by position, so their order must match the members of BoundariesInfo:
    // top, left, right, bottom.
    return BoundariesInfo{rect,
                          fields.intForKey("TagTop"),
                          fields.intForKey("TagLeft"),
                          fields.intForKey("TagRight"),
                          fields.intForKey("TagBottom"),
                          readMaterial(fields)};
}

}  // namespace ruxi::levels
