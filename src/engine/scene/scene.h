#pragma once

#include <any>
#include <string>

#include "engine/display/group.h"

namespace ruxi {

// A change of screens has two moments: before and after the new view is in place.
enum class ScenePhase { will, did };

// One screen. The object is made on the first visit and lives for the whole run;
// its view is made anew for each visit and removed afterwards, with all in it.
class Scene : public RefCounted {
  public:
    const std::string& name() const { return name_; }
    Group& view() const { return *view_; }
    // What the screen was opened with, of the type that it expects. A visit
    // without parameters keeps those of the last one.
    const std::any& params() const { return params_; }
    // It only leads to another one, and is no place to come back to.
    virtual bool isPassage() const { return false; }

  protected:
    // In the order of a visit. After hide(will) the listeners of the view and
    // all touch focus are dropped.
    virtual void create() {}
    virtual void show(ScenePhase) {}
    virtual void hide(ScenePhase) {}
    virtual void destroy() {}

  private:
    friend class Scenes;
    std::string name_;
    Ref<Group> view_;
    std::any params_;
};

}  // namespace ruxi
