#pragma once

#include <any>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/device/viewport.h"
#include "engine/scene/scene.h"

namespace ruxi {

enum class SceneEffect {
    none,
    fade,       // the old view fades out while the new one fades in
    fromRight,  // the new view slides in over the old one
    fromLeft,
    slideLeft,  // the new view pushes the old one out in that direction
    slideRight,
};

struct SceneChange {
    SceneEffect effect = SceneEffect::none;
    double time = 400;
    std::any params = {};
    std::optional<Viewport> viewport = {};  // to lay it out for; else for the window as it is then
};

// Shows one screen at a time and moves between them.
class Scenes {
  public:
    using Factory = std::function<Ref<Scene>()>;

    // Enters a screen under its name. Only entered names can be gone to.
    void enter(const std::string& name, Factory factory);
    bool isKnown(const std::string& name) const { return factories_.contains(name); }
    std::vector<std::string> names() const;

    // Refused, with a log line, for an unknown name and for the screen that is
    // shown. Asked for during a change, or from inside a screen's hook, it is
    // made when that is over; of several, the last.
    bool gotoScene(const std::string& name, SceneChange change = {});

    const std::string& currentName() const { return currentName_; }  // empty before the first
    // Where the child came from. A screen that is entered anew keeps it.
    const std::string& previousName() const { return previousName_; }
    Ref<Scene> current() const { return current_; }

    // Holds the views; it can be hidden as a whole.
    Group& stage();

    // Values by name that live until the program ends; unset ones are empty.
    std::any& variable(const std::string& name) { return variables_[name]; }

    void clear();

  private:
    struct Wish {
        std::string name;
        SceneChange change;
    };
    void change(const Wish& wish);
    void move(const Ref<Scene>& old, const SceneChange& change);
    void finish(const Ref<Scene>& old);
    Ref<Scene> scene(const std::string& name);

    std::map<std::string, Factory> factories_;
    std::map<std::string, Ref<Scene>> scenes_;
    std::map<std::string, std::any> variables_;
    Ref<Group> stage_;
    Ref<Scene> current_;
    std::string currentName_, previousName_;
    std::optional<Wish> next_;
    bool isChanging_ = false;
};

Scenes& scenes();

}  // namespace ruxi
