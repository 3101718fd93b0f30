/*
 * Converts the short records of sprites, bodies, paths, tracks, boundaries and joints into the
 * longer dictionaries of a level document. The plain words go through translate, which removes
 * them from the record, fills in defaults and checks the kind of value; words that need arithmetic
 * or a choice are taken out singly. Whatever then remains is unknown, so expectNothingLeft has to
 * come after the last word is taken. Points and colours become text in formText, which refuses
 * numbers too large to load. Input that cannot be converted throws.
 */
#include "level_words.h"

#include <algorithm>

// The room is not linked, and these two need nothing of it.
#include "../../src/levels/documents/document_limits.h"
#include "../../src/levels/documents/trigger_keys.h"
#include "engine/files/json.h"
#include "engine/geometry/polygon.h"
#include "export_shapes.h"

using ruxi::Vec2;

namespace content {

namespace {

// The first six categories, the debris (4096) and the vehicles (32768).
constexpr int kDefaultMask = 36927;
// Follows the three real body types in bodyType's table; spriteBody also gives it to sprites of
// type "sheet".
constexpr int kNoBody = 3;
// The loader halves a piston's limits, multiplies a wheel's motor, and negates all speeds.
constexpr double kPistonLimitFactor = 2, kWheelMotorFactor = 1e-4;

const Json kOrigin = {0, 0}, kWhiteTint = {1, 1, 1};
// Shared by shapes, tracks and boundaries. The defaults written with a point make translate store
// a floating number, the others keep the number as it was given.
const std::vector<Word> kMaterial = {{"density", "Density", 5.0},    {"friction", "Friction", 1.0},
                                     {"bounce", "Restitution", 0.0}, {"category", "Category", 1},
                                     {"mask", "Mask", kDefaultMask}, {"group", "Group", 0}};

// Hands the number back unchanged, so that it can stand inside an expression. The comparison is
// false for an undefined number, which therefore throws as well.
double loadable(double number, const std::string& what) {
    if (std::abs(number) <= ruxi::levels::largestNumber) return number;
    throw std::runtime_error(what + " is too large to be loaded: " + ruxi::encodeJson(number));
}

std::string pointText(Vec2 point) {
    return formText(flatList({point}));
}

// Lets a lone string stand for a record with one word: "dynamic" with the word "type" becomes
// {"type": "dynamic"}. Null becomes an empty record, so callers that treat null differently must
// look at the value they were given.
Json asRecord(const Json& value, const char* word) {
    return value.is_string() ? Json{{word, value}} : value.is_null() ? Json::object() : value;
}

int bodyType(const Json& word) {
    return numberOf(word, {{"static", 0}, {"kinematic", 1}, {"dynamic", 2}, {"none", kNoBody}});
}

// Of such orders only the outer braces would be read.
bool hasBracesInBraces(const std::string& orders) {
    const std::size_t open = orders.find('{');
    if (open == orders.npos) return false;
    const std::size_t next = orders.find_first_of("{}", open + 1);
    // The next brace after an opening one decides: another opening brace is nesting, a closing one
    // ends the pair and the search goes on from there. "{a} {b}" passes and "{a {b}}" does not.
    return next != orders.npos && (orders[next] == '{' || hasBracesInBraces(orders.substr(next)));
}

// Convex pieces of a figure, as lists of point texts.
Json convexPieces(const std::vector<Vec2>& figure, double ySign) {
    const auto textAt = [&](std::size_t i) { return pointText({figure[i].x, figure[i].y * ySign}); };
    Json pieces = Json::array();
    const Json corners = triangleList(figure, 0);
    if (ruxi::isConvex(figure)) {
        for (std::size_t i = 0; i < figure.size(); ++i) pieces[0].push_back(textAt(i));
        return pieces;
    }
    // Each run of three corner numbers is one triangle: entries 0 to 2 go to piece 0, entries 3 to
    // 5 to piece 1. Indexing one past the end of a Json array adds a null, which the first
    // push_back turns into a list.
    for (std::size_t i = 0; i < corners.size(); ++i) pieces[i / 3].push_back(textAt(corners[i]));
    return pieces;
}

// Expects the shape already merged with the defaults of its body, and takes its own copy apart.
Json fixture(Json shape) {
    Json out =
        translate(shape, {{"name", "Name", "shape"}, {"tag", "Tag", 0}, {"sensor", "IsSensor", false}});
    out.update(translate(shape, kMaterial));
    if (out["Mask"] == 65535) throw std::runtime_error("the mask 65535 would be read as 1");
    const Json circle = take(shape, "circle"), outline = take(shape, "outline"),
               box = take(shape, "box", {0, 0});
    // A circle is given by its radius and doubled, so a radius of 20 gives a width of 40. Without
    // a circle the box gives the size, and its default of zero makes a shape with neither fail
    // below unless it has an outline.
    const Vec2 size = circle.is_null() ? toPoint(box) : toPoint(circle) * 2;
    if (outline.is_null() && !(size.x > 0 && size.y > 0)) throw std::runtime_error("a shape has no area");
    out.update({{"IsCircle", !circle.is_null()},
                {"LHWidth", size.x},
                {"LHHeight", size.y},
                {"LHShapePositionOffset", formText(box.size() == 4 ? Json{box[2], box[3]} : kOrigin)},
                {"Fixture", outline.is_null() ? Json::array() : convexPieces(outlineCorners(outline), -1)}});
    expectNothingLeft(shape);
    return out;
}

Json trackBody(Json body, const Json& along) {
    // A track with no body words has no body, but one that names only a friction, say, is static.
    Json out = {{"Type", bodyType(take(body, "type", body.empty() ? "none" : "static"))}};
    out.update(translate(body, kMaterial));
    out.update(translate(body, {{"fixed_rotation", "FixedRot", false}, {"sensor", "IsSensor", false}}));
    if (take(body, "solid", false).get<bool>()) out["TileVertices"] = convexPieces(outlineCorners(along), 1);
    expectNothingLeft(body);
    return out;
}

// Takes the speed and the strongest torque or force, named by `word`, out of the joint. Without a
// speed the motor is off, yet the strength is still written. The factor applies to both: a wheel's
// speed of 20 and torque of 1000 become -0.002 and 0.1.
Json motor(Json& joint, const char* word, const char* key, double factor = 1) {
    const Json speed = take(joint, "motor");
    return {{"EnableMotor", !speed.is_null()},
            {"MotorSpeed", speed.is_null() ? 0.0 : -speed.get<double>() * factor},
            {key, take(joint, word, 1000).get<double>() * factor}};
}

Json limits(Json& joint, const std::string& of, double factor = 1) {
    // Has to be asked before take removes the word, since the default range of zero looks the same
    // as a given one.
    const bool isLimited = joint.contains("limits");
    // For a piston the factor is 2, so limits of [-10, 30] are written as -20 and 60.
    const Vec2 range = toPoint(take(joint, "limits", 0)) * factor;
    return {{"EnableLimit", isLimited}, {"Lower" + of, range.x}, {"Upper" + of, range.y}};
}

Json spring(Json& joint, double frequency = 0) {
    return translate(joint, {{"frequency", "Frequency", frequency}, {"damping", "Damping", 0.0}});
}

// Takes only the words that belong to the joint's type. A word of another type, such as "over" on
// a weld, stays in the record and makes jointInfo throw.
void addJointValues(Json& out, Json& joint, const std::string& type, const JointEnd& a, const JointEnd& b) {
    if (type == "distance" || type == "weld") {
        out.update(spring(joint));
    } else if (type == "pivot") {
        out.update(motor(joint, "torque", "MaxTorque"));
        out.update(limits(joint, "Angle"));
    } else if (type == "piston") {
        out.update(translate(joint, {{"axis", "Axis", {0, 1}}}));
        out.update(motor(joint, "force", "MaxMotorForce"));
        out.update(limits(joint, "Translation", kPistonLimitFactor));
    } else if (type == "wheel") {
        // The loader stretches the axis by the carrier's size.
        const Vec2 axis = toPoint(take(joint, "axis", {0, 1})) * (1000 / a.scale.x);
        // Dividing by the size undoes the loader's stretching: with a scale of 2 and a size of 100
        // by 50, the axis (0, 1) becomes (0, 500) and then (0, 10). A size of zero gives an
        // infinite or undefined number, which formText refuses.
        out["Axis"] = pointText({axis.x / a.size.x, axis.y / a.size.y});
        out.update(spring(joint, 4));
        out.update(motor(joint, "torque", "MaxTorque", kWheelMotorFactor));
    } else if (type == "pulley") {
        // Has no default: a pulley without its two fixed points throws at the first access. These
        // points are written relative to the sprites' places but, unlike the anchors in jointInfo,
        // not divided by their scale.
        const Json over = take(joint, "over");
        out["GroundAnchorRelativeA"] = pointText(toPoint(over.at(0)) - a.place);
        out["GroundAnchorRelativeB"] = pointText(toPoint(over.at(1)) - b.place);
        out.update(translate(joint, {{"ratio", "Ratio", 1.0}}));
    } else {
        // Only friction gets here, because jointInfo has already refused unknown types.
        out.update(translate(joint, {{"force", "MaxForce", 0.0}, {"torque", "MaxTorque", 0.0}}));
    }
}

}  // namespace

Json translate(Json& record, const std::vector<Word>& words) {
    Json out = Json::object();
    for (const auto& [word, key, otherwise] : words) {
        const Json value = take(record, word, otherwise);
        // Numbers are compared loosely because a parsed 5 is unsigned and a default of 1 is
        // signed, which Json counts as different types. Comparing sizes as well makes a colour
        // need exactly three numbers and a rectangle four.
        const bool fits = otherwise.is_number() ? value.is_number() : value.type() == otherwise.type();
        if (!fits || value.size() != otherwise.size())
            throw std::runtime_error(std::string("\"") + word + "\" must be something like " +
                                     otherwise.dump());
        // The default decides the form, not the value: a density given as 5 is stored as a
        // floating 5.0.
        out[key] = value.is_array()              ? Json(formText(value))
                   : otherwise.is_number_float() ? Json(value.get<double>())
                                                 : value;
    }
    return out;
}

int numberOf(const Json& word, const std::map<std::string, int>& numbers) {
    const auto found = numbers.find(word.get<std::string>());
    if (found == numbers.end()) throw std::runtime_error(word.dump() + " is none of the known choices");
    return found->second;
}

// An empty record and null both pass.
void expectNothingLeft(const Json& record) {
    if (!record.empty()) throw std::runtime_error("unknown key \"" + record.begin().key() + "\"");
}

void expectLoadableNumbers(const Json& document) {
    for (const auto& [key, value] : document.items()) {
        // Inside a list the key is the position, so that is what the message names. Numbers
        // already turned into text are not seen here; formText has checked those itself.
        if (value.is_number()) loadable(value, key);
        if (value.is_structured()) expectLoadableNumbers(value);
    }
}

std::string formText(const Json& numbers) {
    const auto text = [](double number) { return ruxi::encodeJson(loadable(number, "a coordinate")); };
    const auto pair = [&](const Json& a, const Json& b) { return "{" + text(a) + ", " + text(b) + "}"; };
    const std::string first = pair(numbers.at(0), numbers.at(1));
    if (numbers.size() == 2) return first;
    // A list of three gets 1 as its fourth number, so the colour [1, 0.5, 0] becomes the pairs (1,
    // 0.5) and (0, 1).
    return "{" + first + ", " + pair(numbers[2], numbers.size() > 3 ? numbers[3] : Json(1)) + "}";
}

std::vector<Vec2> outlineCorners(const Json& outline) {
    // Path data is flattened into straight stretches first, so curves arrive as corners too.
    if (outline.is_string()) return ExportCurve(outline.get<std::string>()).flattened();
    std::vector<Vec2> corners;
    for (const Json& corner : outline) corners.push_back(toPoint(corner));
    return corners;
}

// Leaves words it does not know in the sprite for the caller to take or to refuse.
Json textureProperties(Json& sprite) {
    Json out = translate(sprite, {{"at", "Position", kOrigin},
                                  {"scale", "Scale", {1, 1}},
                                  {"angle", "Angle", 0.0},
                                  {"opacity", "Opacity", 1.0},
                                  {"flip_x", "FlipX", false},
                                  {"flip_y", "FlipY", false},
                                  {"colour", "Color", kWhiteTint},
                                  {"tag", "Tag", 0}});
    out.update({{"IsDrawable", !take(sprite, "hidden", false).get<bool>()}, {"ZOrder", 0}});
    return out;
}

Json spriteBody(Json given, const Json& drawnShapes) {
    Json body = asRecord(given, "type");
    // Asks `given` rather than `body`, because asRecord has made null an empty record. Null means
    // no body, while a record without a type means a static one.
    const Json type = take(body, "type", given.is_null() ? "none" : "static");
    const int number = type == "sheet" ? kNoBody : bodyType(type);
    Json out = translate(body, {{"fixed_rotation", "FixedRot", false},
                                {"bullet", "IsBullet", false},
                                {"can_sleep", "CanSleep", true},
                                {"linear_damping", "LinearDamping", 0.0},
                                {"angular_damping", "AngularDamping", 0.0},
                                {"spin", "AngularVelocity", 0.0},
                                {"gravity_scale", "GravityScale", 1.0},
                                {"velocity", "LinearVelocity", kOrigin}});
    out.update({{"HandledBySH", type == "sheet"}, {"Type", number}, {"SH_ComplexShapes", Json::array()}});
    // The body's other words are the defaults of its shapes.
    const Json shapes = take(body, "shapes", drawnShapes);
    // With no shapes to inherit them, leftover words such as a density would have no effect, so
    // here they are errors. Otherwise fixture checks them with each shape.
    if (number == kNoBody || shapes.empty()) {
        expectNothingLeft(body);
        return out;
    }
    for (const Json& shape : shapes) {
        Json whole = body;
        // The shape's own words win: with a density of 2 on the body and 1 on the second of two
        // shapes, the shapes get 2 and 1.
        whole.update(shape);
        out["SH_ComplexShapes"].push_back(fixture(whole));
    }
    return out;
}

// A lone string is the name of the track to follow; all other words then have their defaults.
Json pathProperties(Json given) {
    Json path = asRecord(given, "track");
    Json out = translate(path, {{"track", "PathName", ""},
                                {"time", "PathSpeed", 10.0},
                                {"cyclic", "PathIsCyclic", true},
                                {"jumps_back", "PathOtherEnd", false},
                                {"relative", "PathMoveDelta", false},
                                {"start", "PathStartAtLaunch", true},
                                {"flip_x", "PathFlipX", false},
                                {"flip_y", "PathFlipY", false}});
    out["PathStartPoint"] = take(path, "from_end", false).get<bool>() ? 1 : 0;
    out["PathOrientation"] = numberOf(take(path, "facing", "none"), {{"none", 0}, {"x", 1}, {"y", 2}});
    expectNothingLeft(path);
    return out;
}

// Only checks the orders and passes them on unchanged. Each must be a string under a known
// trigger.
Json customClassInfo(const Json& orders) {
    for (const auto& [key, order] : orders.items()) {
        if (std::ranges::count(ruxi::levels::triggerKeys, key) == 0)
            throw std::runtime_error("unknown trigger \"" + key + "\"");
        const std::string text = order.get<std::string>();
        if (text.find('\n') != text.npos) throw std::runtime_error("orders stand on one line");
        if (hasBracesInBraces(text))
            throw std::runtime_error("braces within braces: what the inner ones hold belongs in a variable");
    }
    return {{"ClassName", "Default"}, {"ClassRepresentation", orders}};
}

Json trackPoints(const Json& track) {
    // Path data goes before a list of points. If a track has both, trackNode leaves "curve" in the
    // record and throws.
    if (track.contains("along")) return ExportCurve(track["along"].get<std::string>()).points();
    if (!track.contains("curve") || track["curve"].size() < 2)
        throw std::runtime_error("a track needs \"along\" or \"curve\"");
    return track["curve"];
}

Json trackNode(Json track) {
    // The points must be read first, since take then removes the word they come from. The raw line
    // is kept for trackBody, which makes the solid shape from it.
    const Json points = trackPoints(track), line = take(track, track.contains("along") ? "along" : "curve");
    const Json body = asRecord(take(track, "body"), "type");
    Json texture = translate(track, {{"name", "UniqueName", ""},
                                     {"tag", "Tag", 0},
                                     {"is_path", "IsPath", true},
                                     {"straight", "IsSimpleLine", false},
                                     {"colour", "Color", kWhiteTint},
                                     {"line_colour", "LineColor", kWhiteTint},
                                     {"line_width", "LineWidth", 1.0}});
    texture.update({{"ZOrder", 0},
                    {"IsClosed", toPoint(points.front()) == toPoint(points.back())},
                    {"IsTile", body.value("solid", false)}});
    for (std::size_t i = 1; i < points.size(); ++i) {
        const Json &from = points[i - 1], &to = points[i];
        // Each curve joins two neighbours, so four points give three. The control points are
        // stored as offsets: from [0, 0, 0, 0, 10, 5] to [100, 0, -10, 5, 0, 0] they lie at (10,
        // 5) and (90, 5).
        texture["Curves"].push_back(
            {{"StartPoint", pointText(toPoint(from))},
             {"StartControlPoint", pointText(toPoint(from) + Vec2{from.at(4), from.at(5)})},
             {"EndControlPoint", pointText(toPoint(to) + Vec2{to.at(2), to.at(3)})},
             {"EndPoint", pointText(toPoint(to))}});
    }
    Json node = {{"NodeType", "LHBezier"},
                 {"TextureProperties", texture},
                 {"PhysicsProperties", trackBody(body, line)}};
    expectNothingLeft(track);
    return node;
}

Json boundariesInfo(Json boundaries) {
    Json out = translate(boundaries, {{"rect", "WBRect", {0, 0, 0, 0}},
                                      {"tag_top", "TagTop", 0},
                                      {"tag_left", "TagLeft", 0},
                                      {"tag_right", "TagRight", 0},
                                      {"tag_bottom", "TagBottom", 0}});
    out.update(translate(boundaries, kMaterial));
    expectNothingLeft(boundaries);
    return out;
}

Json jointInfo(Json joint, const JointEnd& a, const JointEnd& b) {
    const std::string type = take(joint, "type", "");
    // Without a name the joint is called after its second sprite and its type, as in "lamp_weld".
    Json out = translate(
        joint,
        {{"name", "UniqueName", b.name + "_" + type}, {"tag", "Tag", 0}, {"centred", "CenterOfMass", false}});
    out["Type"] = numberOf(type, {{"distance", 0},
                                  {"pivot", 1},
                                  {"piston", 2},
                                  {"pulley", 3},
                                  {"wheel", 5},
                                  {"weld", 6},
                                  {"friction", 8}});

    // These two types join two separate points, by default the places of the sprites. The others
    // have one point for both sprites, by default the place of the second, and "to" is then an
    // unknown word.
    const bool hasTwoEnds = type == "distance" || type == "pulley";
    const Vec2 first = toPoint(take(joint, "at", flatList({hasTwoEnds ? a.place : b.place})));
    const Vec2 second = hasTwoEnds ? toPoint(take(joint, "to", flatList({b.place}))) : first;
    const auto anchor = [](const JointEnd& end, Vec2 point) {
        // Anchors are measured from the sprite's place in its unscaled size: the point (130, 50)
        // on a sprite at (100, 50) with a scale of 2 is (15, 0).
        return pointText({(point.x - end.place.x) / end.scale.x, (point.y - end.place.y) / end.scale.y});
    };
    out.update({{"ObjectA", a.name},
                {"ObjectB", b.name},
                {"AnchorA", anchor(a, first)},
                {"AnchorB", anchor(b, second)}});
    addJointValues(out, joint, type, a, b);
    expectNothingLeft(joint);
    return out;
}

}  // namespace content
