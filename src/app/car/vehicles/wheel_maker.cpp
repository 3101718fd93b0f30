#include "app/car/vehicles/wheel_maker.h"

#include "app/car/document/car_config.h"
#include "app/car/document/carriage.h"
#include "app/car/document/course_layout.h"
#include "engine/display/helpers.h"
#include "engine/files/file.h"
#include "lib/system/path_info.h"
#include "skeleton/view/spine_json_importer.h"

namespace ruxi::car {

namespace {

constexpr double courseWheelTyre = 0.95;

void place(DisplayObject& object, const Placement& placement, double scale) {
    Placement{placement.position * scale, placement.scale * scale, placement.rotation}.applyTo(object);
}

double diameterOf(const DisplayObject& wheel) {
    return std::min(std::abs(wheel.width() * wheel.xScale), std::abs(wheel.height() * wheel.yScale));
}

// "component-100.png" and "component-100-2" are both made of the parts of "100".
std::string exportOf(const std::string& name) {
    const std::string stem = pathinfo(name).basename, id = stem.substr(stem.find('-') + 1);
    return "assets/images/components/" + id.substr(0, id.find('-')) + "/export/psd.json";
}

std::vector<MadeWheel> makeComponent(const WheelRecord& record, double height, double scale, Group& vehicle,
                                     Group& body) {
    const std::string path = exportOf(record.name);
    if (!fileExists(path, Folder::resource)) return {};
    const SpineJsonImporter importer(path);
    const Ref<Carriage> carriage = createIn<Carriage>(vehicle, "wheel_component");
    for (const SpineJsonImporter::Layer& layer : importer.attachments())
        createIn<Image>(*carriage, Picture(layer.image), layer.size.x, layer.size.y, layer.place.x,
                        layer.place.y)
            ->name = record.name + "-" + layer.name;
    carriage->centering();
    const double fit = height / carriage->height();
    place(*carriage, record.transform, scale);
    carriage->scale(fit, fit);

    std::vector<MadeWheel> wheels;
    for (const SpineJsonImporter::Layer& layer : importer.attachments()) {
        const Ref<DisplayObject> part = carriage->child(0);
        const bool isWheel = layer.name.starts_with("wheel");
        changeParent(part, isWheel ? vehicle : body);
        const double tyre = std::atof(importer.getConfigValue("wheel_scale", layer.customData).c_str());
        if (isWheel) wheels.push_back({part, diameterOf(*part) * (tyre > 0 ? tyre : 1)});
    }
    carriage->removeSelf();
    return wheels;
}

}  // namespace

std::vector<MadeWheel> makeWheels(const WheelRecord& record, const Ref<Texture>& painting, double scale,
                                  Group& vehicle, Group& body) {
    const Vec2 size = record.size * (1 / std::abs(record.transform.scale.x));
    if (record.name.starts_with("component")) return makeComponent(record, size.y, scale, vehicle, body);

    const WheelOptions options{record.name, record.filename, size.y};
    const bool isFromCourse = painting && record.expandValue;
    Ref<DisplayObject> wheel;
    if (isFromCourse) {
        const double side =
            std::min(size.x, size.y) - *record.expandValue / 2 / std::abs(record.transform.scale.x);
        wheel = createIn<Image>(vehicle, Picture(painting), side, side);
        wheel->name = record.name;
    } else if (painting) {
        wheel = createIn<WheelCustom>(vehicle, options, painting);
    } else {
        wheel = createIn<Wheel>(vehicle, options);
    }
    place(*wheel, record.transform, scale);
    return {{wheel, diameterOf(*wheel) * (isFromCourse ? courseWheelTyre : 1)}};
}

std::vector<WheelRecord> courseWheels(const std::string& courseDir) {
    std::vector<WheelRecord> wheels;
    for (const CourseElement& element : loadCourseLayout(courseDir + "layout.json")) {
        if (!element.isWheel()) continue;
        const std::string picture = wheelImages + element.name + ".png";
        wheels.push_back({.name = element.name,
                          .filename = isStockWheel(picture) ? picture : std::string(course::defaultWheelPath),
                          .transform = {element.localPos.value_or(Vec2{})},
                          .size = element.size});
    }
    return wheels;
}

}  // namespace ruxi::car
