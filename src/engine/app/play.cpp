#include "engine/app/play.h"

#include <charconv>
#include <chrono>
#include <cmath>
#include <fstream>
#include <iostream>
#include <map>
#include <thread>
#include <vector>

#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/base/error.h"
#include "engine/base/random.h"
#include "engine/device/events.h"
#include "engine/display/layer.h"
#include "engine/display/touches.h"
#include "engine/input/keys.h"
#include "engine/scene/scenes.h"
#include "engine/time/clock.h"

namespace ruxi {

namespace {

struct Word {
    std::string text;
    bool isQuoted = false;
};

std::vector<Word> split(std::string_view line) {
    std::vector<Word> words;
    std::size_t at = 0;
    while (at < line.size()) {
        if (std::isspace(static_cast<unsigned char>(line[at]))) {
            ++at;
            continue;
        }
        const bool isQuoted = line[at] == '"';
        if (isQuoted) ++at;
        const std::size_t end = isQuoted ? line.find('"', at) : line.find_first_of(" \t\r", at);
        if (isQuoted && end == line.npos) throw PlayError("a quotation mark is missing");
        words.push_back({std::string(line.substr(at, end - at)), isQuoted});
        at = end == line.npos ? line.size() : end + isQuoted;
    }
    return words;
}

// The words of one line, taken one by one.
class Words {
  public:
    explicit Words(std::string_view line) : words_(split(line)) {}

    bool isEmpty() const { return at_ == words_.size(); }
    const Word& next(const char* what) {
        if (isEmpty()) throw PlayError(std::string(what) + " is missing");
        return words_[at_++];
    }
    bool take(std::string_view word) {
        const bool isIt = !isEmpty() && !words_[at_].isQuoted && words_[at_].text == word;
        at_ += isIt;
        return isIt;
    }
    bool isPoint() const {
        return !isEmpty() && !words_[at_].isQuoted && words_[at_].text.find(',') != std::string::npos;
    }
    void end() const {
        if (!isEmpty()) throw PlayError("there is no sense in \"" + words_[at_].text + "\"");
    }

  private:
    std::vector<Word> words_;
    std::size_t at_ = 0;
};

double number(std::string_view text) {
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value))
        throw PlayError("\"" + std::string(text) + "\" is no number");
    return value;
}

double readMilliseconds(Words& words) {
    const std::string& text = words.next("a time").text;
    if (!text.ends_with("ms")) throw PlayError("a time is written as 500ms");
    return number(std::string_view(text).substr(0, text.size() - 2));
}

Vec2 point(Words& words) {
    const std::string& text = words.next("a point").text;
    const std::size_t comma = text.find(',');
    if (comma == text.npos) throw PlayError("a point is written as x,y");
    return {number(std::string_view(text).substr(0, comma)),
            number(std::string_view(text).substr(comma + 1))};
}

Vec2 target(Words& words) {
    if (words.isPoint()) return point(words);
    const std::string& name = words.next("a name").text;
    if (const Ref<DisplayObject> object = findTouchable(name)) return object->contentBounds().centre();
    throw PlayError("\"" + name + (findShown(name) ? "\" cannot be touched" : "\" is not there"));
}

long finger(Words& words) {
    return words.take("finger") ? static_cast<long>(number(words.next("a finger's number").text)) : 1;
}

void tap(Engine& engine, Words& words) {
    const Vec2 place = target(words);
    words.end();
    touches().press(1, place, engineTime());
    engine.advance(50);
    touches().release(1, place, engineTime());
    engine.tick();
}

void press(Engine& engine, Words& words) {
    const Vec2 place = target(words);
    const long which = finger(words);
    words.end();
    touches().press(which, place, engineTime());
    engine.tick();
}

void mustBePressed(long finger) {
    if (!touches().isPressed(finger)) throw PlayError("finger " + std::to_string(finger) + " is not pressed");
}

void move(Engine& engine, Words& words) {
    const Vec2 place = point(words);
    const long which = finger(words);
    words.end();
    mustBePressed(which);
    touches().move(which, place, engineTime());
    engine.tick();
}

void release(Engine& engine, Words& words) {
    const long which = finger(words);
    words.end();
    mustBePressed(which);
    touches().release(which, touches().placeOf(which), engineTime());
    engine.tick();
}

// Goes along the points at an even speed, one step a tick.
void drag(Engine& engine, Words& words) {
    std::vector<Vec2> points = {target(words)};
    double length = 0;
    while (words.isPoint()) {
        points.push_back(point(words));
        length += distance(points[points.size() - 2], points.back());
    }
    if (points.size() < 2) throw PlayError("a drag needs two points");
    if (!words.take("over")) throw PlayError("a drag is told its time: over 400ms");
    const int steps = std::max(1, static_cast<int>(std::ceil(readMilliseconds(words) / tickTime - 1e-9)));
    const long which = finger(words);
    words.end();

    touches().press(which, points[0], engineTime());
    engine.tick();
    std::size_t leg = 1;
    double passed = 0;  // length of the legs before this one
    for (int step = 1; step <= steps; ++step) {
        const double way = length * step / steps;
        double whole = distance(points[leg - 1], points[leg]);
        while (leg + 1 < points.size() && way > passed + whole) {
            passed += whole;
            ++leg;
            whole = distance(points[leg - 1], points[leg]);
        }
        const double share = step == steps || whole == 0 ? 1 : (way - passed) / whole;
        touches().move(which, points[leg - 1] + (points[leg] - points[leg - 1]) * share, engineTime());
        engine.tick();
    }
    touches().release(which, points.back(), engineTime());
    engine.tick();
}

// Returns what is wrong now; empty when the expectation is met.
using Expectation = std::function<std::string()>;

Expectation expectation(Words& words) {
    const bool isScene = words.take("scene"), isText = !isScene && words.take("text");
    const bool isWanted = isScene || isText || !words.take("no");
    const std::string name = words.next(isText ? "a text" : "a name").text;
    words.end();
    return [=]() -> std::string {
        if (isScene) {
            const std::string& current = scenes().currentName();
            return current == name ? "" : "the screen is " + current + ", not " + name;
        }
        if (isText) return isTextShown(name) ? "" : "no text says \"" + name + "\"";
        if (static_cast<bool>(findShown(name)) == isWanted) return "";
        return "\"" + name + (isWanted ? "\" is not there" : "\" is there");
    };
}

void waitFor(Engine& engine, Words& words) {
    const Expectation complaint = expectation(words);
    if (!tickUntil(engine, [&] { return complaint().empty(); })) throw PlayError(complaint());
}

void wait(Engine& engine, Words& words) {
    if (words.take("for")) return waitFor(engine, words);
    const double time = readMilliseconds(words);
    words.end();
    engine.advance(time);
}

void seed(Engine&, Words& words) {
    random().seed(static_cast<std::uint64_t>(std::clamp(number(words.next("a number").text), 0.0, 1e15)));
    words.end();
}

void writeTo(const std::string& file, const std::string& bytes) {
    std::ofstream out(file, std::ios::binary);
    out << bytes;
    if (!out.flush()) throw PlayError("cannot write " + file);
}

void shot(Engine& engine, Words& words) {
    const std::string file = words.next("a file").text;
    words.end();
    const std::optional<std::string> png = encodePng(engine.picture());
    if (!png) throw PlayError("the picture could not be made");
    writeTo(file, *png);
}

void tree(Engine&, Words& words) {
    const std::string text = treeText(stage()) + treeText(dialogLayer());
    if (words.isEmpty())
        std::cout << text << std::flush;
    else
        writeTo(words.next("a file").text, text);
    words.end();
}

void expect(Engine&, Words& words) {
    if (const std::string complaint = expectation(words)(); !complaint.empty()) throw PlayError(complaint);
}

void key(Engine& engine, Words& words) {
    std::string_view name = words.next("a key's name").text;
    words.end();
    const auto take = [&](std::string_view modifier) {
        const bool isHeld = name.starts_with(modifier);
        if (isHeld) name.remove_prefix(modifier.size());
        return isHeld;
    };
    KeyEvent event{.ctrl = take("ctrl+"), .command = take("command+"), .shift = take("shift+")};
    event.keyName = name;
    sendKey(event);
    event.isDown = false;
    sendKey(event);
    engine.tick();
}

void type(Engine& engine, Words& words) {
    const std::string& text = words.next("a text").text;
    words.end();
    if (!sendText(text)) throw PlayError("no text box has the keyboard");
    engine.tick();
}

void wheel(Engine& engine, Words& words) {
    const Vec2 place = target(words);
    const double notches = number(words.next("a number of notches").text);
    words.end();
    sendWheel(place, notches);
    engine.tick();
}

void quit(Engine& engine, Words& words) {
    words.end();
    engine.exit();
}

const std::map<std::string, void (*)(Engine&, Words&), std::less<>> actions = {
    {"tap", tap},   {"press", press}, {"move", move},   {"release", release}, {"drag", drag},
    {"wait", wait}, {"shot", shot},   {"tree", tree},   {"key", key},         {"expect", expect},
    {"quit", quit}, {"type", type},   {"wheel", wheel}, {"seed", seed},
};

}  // namespace

bool tickUntil(Engine& engine, const std::function<bool()>& condition) {
    using Clock = std::chrono::steady_clock;
    const auto step = std::chrono::duration<double, std::milli>(tickTime);
    const Clock::time_point end = Clock::now() + std::chrono::seconds(10);
    while (!condition()) {
        const Clock::time_point start = Clock::now();
        if (start > end || engine.isEnding()) return false;
        engine.tick();
        std::this_thread::sleep_until(start + step);
    }
    return true;
}

void Play::line(std::string_view text) {
    const std::size_t start = text.find_first_not_of(" \t\r");
    if (start == text.npos || text[start] == '#') return;
    Words words(text);
    const std::string& name = words.next("an action").text;
    const auto action = actions.find(name);
    if (action == actions.end()) throw PlayError("there is no action \"" + name + "\"");
    action->second(engine_, words);
}

int Play::run(std::istream& lines) {
    std::string text;
    for (int count = 1; !engine_.isEnding() && std::getline(lines, text); ++count) {
        const bool isTry = text.starts_with("try ");
        const std::int64_t before = detail::tickCount();
        std::string complaint;
        try {
            line(isTry ? text.substr(4) : text);
        } catch (const PlayError& error) {
            complaint = error.what();
        }
        if (&lines == &std::cin)
            std::cout << "= " << detail::tickCount() - before << " " << complaint << std::endl;
        if (complaint.empty() || isTry) continue;
        logLine("line " + std::to_string(count) + ": " + text);
        logLine("  " + complaint);
        return 1;
    }
    if (!lines.bad()) return 0;
    logLine("what is to be played cannot be read");  // a folder, for example
    return 1;
}

}  // namespace ruxi
