#pragma once

#include <set>

#include "app/animations/screen_effect.h"
#include "lib/system/callback.h"

namespace ruxi::two_device {

// The pranks of the contest, "art", "octopus" and "tada": the strip from which this child throws
// each once, and the showing of those that the partner throws.
class MagicProps {
  public:
    MagicProps(Context& owner, Group& pickerParent, Group& effectParent,
               Callback<const std::string&> onThrow);
    MagicProps(const MagicProps&) = delete;
    ~MagicProps();

    // In place of the one that is shown. An unknown name, or one that has played, changes nothing.
    void play(const std::string& name);
    void clear();
    void hidePicker() { picker_->isVisible = false; }

  private:
    void use(const std::string& name, DisplayObject& button);

    Context& owner_;
    Group& effectParent_;
    Callback<const std::string&> onThrow_;
    SoundManager sounds_{{animations::ScreenEffect::soundGroup}};
    Ref<Group> picker_;
    Ref<animations::ScreenEffect> shown_;
    std::set<std::string> thrown_, played_;
};

}  // namespace ruxi::two_device
