#pragma once

#include <any>
#include <deque>
#include <sstream>

#include "engine/display/shape.h"
#include "engine/display/text.h"
#include "lib/scenes/context.h"

namespace ruxi::devtools {

// A small experiment or tool, shown by a `TestHost`. It builds itself in init(). Its objects, timers,
// transitions and sounds end with it; a listener on a long-lived signal needs a `Subscription` member.
class TestBase : public Group, public Context {
  public:
    const std::string title;

    // Prints the banner and calls init().
    void start(const std::any& params);
    // Adds a line to those on the screen, without printing it.
    void showLine(const std::string& line);

  protected:
    explicit TestBase(std::string title) : title(std::move(title)) {}

    virtual void init(const std::any& params) = 0;
    void onRemove() override;

    // Holds what the test shows, in content coordinates.
    Group& layer() const { return *layer_; }
    // Fills the screen behind the layer, and gets the touches that nothing else takes.
    Rect& backdrop() const { return *backdrop_; }
    // A button that shows its name, above the layer. They fill rows from the bottom of the screen.
    Ref<Group> addControl(const std::string& name, std::function<void()> onTap);
    // Loads a group of sounds until the test ends.
    void loadSounds(const std::string& group);

    static std::string res(const std::string& file) { return "assets/test/" + file; }
    // Prints "[title]a, b", and shows it.
    template <class... Values>
    void log(const Values&... values) {
        std::ostringstream line;
        [[maybe_unused]] const char* separator = "";
        line << std::boolalpha << '[' << title << ']';
        ((line << std::exchange(separator, ", ") << values), ...);
        print(line.str());
    }
    // Prints a line as it stands, and shows it.
    void print(const std::string& line);

    std::size_t linesShown_ = 6;  // the latest ones
    Subscription everyTick_;      // for a frame listener; it ends with the test

  private:
    Ref<Rect> backdrop_;
    Ref<Group> layer_, controls_;
    Ref<Text> console_;
    std::deque<std::string> lines_;
    std::vector<std::string> soundGroups_;
};

}  // namespace ruxi::devtools
