#include "engine/app/options.h"

#include <charconv>
#include <cstdio>
#include <functional>
#include <map>

#include "engine/base/error.h"

namespace ruxi {

const char* const optionsHelp =
    "  --headless      run without a window\n"
    "  --play FILE     with --headless: do what the file says, line by line; - reads standard input\n"
    "  --scene NAME    open this screen first\n"
    "  --size WxH      size of the window in pixels\n"
    "  --home DIR      folder for everything the program writes\n"
    "  --seed N        the same chance in every run\n"
    "  --settings FILE settings in place of the user's own\n"
    "  --monitor       wait to serve as the big screen of another device\n"
    "  --link REACH    from where other devices find this one: off, machine or network\n"
    "  --link-group G  see only the copies of this group\n"
    "  --device-id ID  the name of this copy among the others: letters, digits, - and _\n"
    "  --simulator     lay screens out as a phone or tablet of the window's shape\n";

namespace {

template <class Number>
bool readNumber(std::string_view text, Number& number) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

bool readSize(std::string_view text, Options& options) {
    const std::size_t cross = text.find('x');
    return cross != std::string_view::npos && readNumber(text.substr(0, cross), options.width) &&
           readNumber(text.substr(cross + 1), options.height) && options.width >= 64 &&
           options.height >= 64 && options.width <= 8192 && options.height <= 8192;
}

// "ID:PORT"
bool readOpener(const std::string& text, Options& options) {
    const std::size_t colon = text.find(':');
    return colon != text.npos && isLinkName(options.openerId = text.substr(0, colon)) &&
           readNumber(std::string_view(text).substr(colon + 1), options.openerPort);
}

}  // namespace

std::optional<Options> readOptions(const std::vector<std::string>& arguments) {
    Options options;
    const std::map<std::string, std::function<void()>> switches = {
        {"--headless", [&] { options.headless = true; }},
        {"--help", [&] { options.help = true; }},
        {"--monitor", [&] { options.monitor = true; }},
        {"--simulator", [&] { options.simulator = true; }},
    };
    const std::map<std::string, std::function<bool(const std::string&)>> values = {
        {"--size", [&](const std::string& text) { return readSize(text, options); }},
        {"--home", [&](const std::string& text) { return !(options.home = text).empty(); }},
        {"--seed", [&](const std::string& text) { return readNumber(text, options.seed.emplace()); }},
        {"--scene", [&](const std::string& text) { return !(options.scene = text).empty(); }},
        {"--settings", [&](const std::string& text) { return !(options.settings = text).empty(); }},
        {"--link", [&](const std::string& text) { return (options.link = readReach(text)).has_value(); }},
        {"--link-group", [&](const std::string& text) { return isLinkName(options.linkGroup = text); }},
        {"--device-id", [&](const std::string& text) { return isLinkName(options.deviceId = text); }},
        {"--opened-by", [&](const std::string& text) { return readOpener(text, options); }},
        {"--play", [&](const std::string& text) { return !(options.play = text).empty(); }},
    };
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string& name = arguments[i];
        if (const auto found = switches.find(name); found != switches.end()) {
            found->second();
            continue;
        }
        const auto found = values.find(name);
        const bool isKnown = found != values.end() && i + 1 < arguments.size();
        if (!isKnown || !found->second(arguments[++i])) {
            logLine("cannot make sense of " + name + (isKnown ? " " + arguments[i] : ""));
            std::fprintf(stderr, "%s\n", optionsHelp);
            return std::nullopt;
        }
    }
    if (!options.play.empty() && !options.headless) {
        logLine("--play goes with --headless");
        return std::nullopt;
    }
    return options;
}

}  // namespace ruxi
