#include "app/connect/scene_request.h"

#include <charconv>
#include <cmath>

#include "app/courses/role_config.h"
#include "app/courses/tutorial_draw_params.h"
#include "engine/files/json.h"
#include "engine/link/device_link.h"
#include "lib/system/screen.h"
#include "strokes/sharing/paint_budget.h"

namespace ruxi::connect {

namespace {

constexpr double smallestSide = 100, largestSide = 10000;
constexpr std::size_t longestRequest = 8192;

bool isSize(Vec2 size) {
    return std::min(size.x, size.y) >= smallestSide && std::max(size.x, size.y) <= largestSide;
}

bool isPlace(Vec2 place) {
    return std::max(std::abs(place.x), std::abs(place.y)) <= largestSide;
}

std::string moduleOf(Mode mode) {
    return "app.ui.scene_" + screenOf(mode);
}

// --- Writing

Json screenData(Vec2 size) {
    return {{"w", size.x}, {"h", size.y}};
}

Json sheetData(const std::optional<Vec2>& sheet) {
    Json data = {{"isRemote", true}, {"isDualDraw", true}, {"isFreeMode", true}};
    if (sheet) data["screen"] = screenData(*sheet);
    return data;
}

Json gameData(Mode mode, const RemoteDrawParams& game) {
    const Vec2 size = game.partnerScreen;
    Json data = {{"isRemote", true},
                 {"isFreeMode", true},
                 {"screen", screenData({std::floor(size.x), std::floor(size.y)})}};
    if (mode == Mode::tutorial) data["isStudent"] = game.isStudent;
    if (!game.courseInfo) return data;
    Json& course = data["courseInfo"] = {{"typeName", game.courseInfo->typeName}};
    if (game.courseInfo->spineJsonPath.empty())
        course["combinationKey"] = game.courseInfo->combinationKey;
    else
        course["spineJsonPath"] = game.courseInfo->spineJsonPath;
    if (mode == Mode::cooperation) course["configIndex"] = game.configIndex;
    return data;
}

Json monitorData(const MonitorParams& monitor) {
    Json data = {{"sceneName", prefixOf(monitor.sceneName)},
                 {"screenWH", {monitor.screenWH.x, monitor.screenWH.y}},
                 {"centre", {monitor.centre.x, monitor.centre.y}}};
    if (monitor.sceneName == Mode::drawTogether)
        data["canvasPos"] = {monitor.canvasPos.x, monitor.canvasPos.y, monitor.canvasScale};
    return data;
}

Json sceneData(const SceneRequest& request) {
    if (request.mode == Mode::drawTogether) return sheetData(request.sheet);
    return request.mode == Mode::monitor ? monitorData(request.monitor)
                                         : gameData(request.mode, request.game);
}

// --- Reading. A missing key or a value of the wrong kind throws, a value out of range returns false.

Vec2 pairOf(const Json& list) {
    return {list.at(0).get<double>(), list.at(1).get<double>()};
}

Vec2 screenIn(const Json& data) {
    const Json& size = data.at("screen");
    return {size.at("w").get<double>(), size.at("h").get<double>()};
}

// Both devices must show the same character, so a random mixture is none.
bool readCourse(const Json& course, Mode mode, RemoteDrawParams& game) {
    const Character& character = game.courseInfo.emplace(
        Character{course.at("typeName").get<std::string>(), course.value("combinationKey", CombinationKey()),
                  course.value("spineJsonPath", "")});
    if (character.combinationKey.empty() && character.spineJsonPath.empty()) return false;
    if (mode == Mode::cooperation) {
        const Json& index = course.at("configIndex");
        if (index != 1 && index != 2) return false;
        game.configIndex = index.get<int>();
    }
    return roleConfig().contains(character.typeName) && character.fault().empty();
}

bool readGame(const Json& data, Mode mode, RemoteDrawParams& game) {
    game.partnerScreen = screenIn(data);
    game.isStudent = mode == Mode::tutorial && data.value("isStudent", false);
    if (!isSize(game.partnerScreen)) return false;
    const bool hasCourse = mode != Mode::pingpong && (mode != Mode::tutorial || data.contains("courseInfo"));
    return !hasCourse || readCourse(data.at("courseInfo"), mode, game);
}

bool readMonitor(const Json& data, MonitorParams& monitor) {
    constexpr double smallestScale = 0.1, largestScale = 10;
    const std::optional<Mode> mirrored = modeOfPrefix(data.at("sceneName").get<std::string>());
    if (!mirrored || mirrored == Mode::monitor) return false;
    monitor.sceneName = *mirrored;
    monitor.screenWH = pairOf(data.at("screenWH"));
    monitor.centre = pairOf(data.at("centre"));
    if (mirrored == Mode::drawTogether) {
        monitor.canvasPos = pairOf(data.at("canvasPos"));
        monitor.canvasScale = data.at("canvasPos").at(2).get<double>();
    }
    return isSize(monitor.screenWH) && isPlace(monitor.centre) && isPlace(monitor.canvasPos) &&
           monitor.canvasScale >= smallestScale && monitor.canvasScale <= largestScale;
}

bool readSheet(const Json& data, std::optional<Vec2>& sheet) {
    if (data.contains("screen")) sheet = screenIn(data);
    return !sheet || isSize(*sheet);
}

bool readBody(const Json& json, SceneRequest& request) {
    if (json.at("name") != moduleOf(request.mode)) return false;
    request.originalDeviceId = json.at("originalDeviceId").get<std::string>();
    request.isOnContinue = json.value("isOnContinue", false);
    const Json& data = json.at("params").at("sceneData");
    if (request.mode == Mode::drawTogether) return readSheet(data, request.sheet);
    return request.mode == Mode::monitor ? readMonitor(data, request.monitor)
                                         : readGame(data, request.mode, request.game);
}

}  // namespace

bool isModest(const SceneRequest& request) {
    const double scale = request.mode == Mode::monitor ? request.monitor.canvasScale : 1;
    return request.bytesData.size() <= LinkMessage::mostBytes &&
           PaintBudget(PaintBudget::wholeDrawing(scale)).allows(request.bytesData);
}

std::string encodeRequest(const SceneRequest& request) {
    return encodeJson({{"originalDeviceId", request.originalDeviceId},
                       {"name", moduleOf(request.mode)},
                       {"signalPrefix", prefixOf(request.mode)},
                       {"params", {{"pageNo", 1}, {"sceneData", sceneData(request)}}},
                       {"isOnContinue", request.isOnContinue}});
}

ReadRequest readRequest(std::string_view json, std::string bytesData) {
    ReadRequest read;
    const JsonResult decoded = json.size() <= longestRequest ? decodeJson(json) : JsonResult();
    if (!decoded) return read;
    try {
        read.mode = modeOfPrefix(decoded.value->at("signalPrefix").get<std::string>());
        if (!read.mode) return read;
        SceneRequest request{.mode = *read.mode, .bytesData = std::move(bytesData)};
        if (readBody(*decoded.value, request)) read.request = std::move(request);
    } catch (const Json::exception&) {
        // It stays without a request.
    }
    return read;
}

SceneDescription SceneRequest::screen() const {
    if (mode == Mode::drawTogether)
        return scene_info::tutorial_draw(
            {.isDualDraw = true, .originalDeviceId = originalDeviceId, .bytesData = bytesData});
    if (mode == Mode::monitor) {
        MonitorParams params = monitor;
        params.bytesData = bytesData;
        params.originalDeviceId = originalDeviceId;
        return scene_info::monitor(std::move(params));
    }
    RemoteDrawParams params = game;
    params.originalDeviceId = originalDeviceId;
    params.isRemote = true;
    return {screenOf(mode), std::move(params)};
}

std::string yesEvent(Vec2 size) {
    const auto whole = [](double side) { return "," + std::to_string(static_cast<int>(side)); };
    return event::yes + whole(size.x) + whole(size.y);
}

std::optional<Vec2> readYes(std::string_view event) {
    const auto take = [&event]() -> double {
        const std::size_t comma = event.find(',');
        event.remove_prefix(comma == event.npos ? event.size() : comma + 1);
        int side = 0;
        std::from_chars(event.data(), event.data() + event.size(), side);
        return side;
    };
    const Vec2 size{take(), take()};
    return isSize(size) ? std::optional(size) : std::nullopt;
}

}  // namespace ruxi::connect
