#pragma once

#include <optional>
#include <string>

#include "engine/display/group.h"
#include "engine/display/text.h"
#include "lib/popups/popup_motion.h"
#include "lib/scenes/context.h"

namespace ruxi {

// The gate in front of what a young child should not reach alone: a grown-up types
// the answer of a small multiplication. It brings all it needs, and so can lie over
// any screen or popup: `create<Calculater>([this] { share(); })`.
class Calculater : public Group {
  public:
    enum class Kind {
        patient,  // takes as many answers as it needs; many have one digit
        strict,   // no child gets through by pressing 1, 2, 3 …: two digits, and one try
    };

    // A right answer calls both, in this order; closing calls only the second.
    explicit Calculater(Callback<> onPass, Callback<> onClose = {}, Kind kind = Kind::patient)
        : onPass_(std::move(onPass)), onClose_(std::move(onClose)), kind_(kind) {}

    // It is shown at once. This lets it grow out of the button that opened it.
    void popup(PopupFrom from) { popupMotion_->popup(from); }

  protected:
    void build() override;

  private:
    bool canAsk(int answer) const;
    void ask(Vec2 times, Vec2 equals);
    void addKeys(const Bounds& area);
    void type(const std::string& digit);
    void reset();
    void pass();
    void close();

    Callback<> onPass_, onClose_;
    Kind kind_;
    Context ctx_;
    std::optional<PopupMotion> popupMotion_;
    Ref<Group> group_;  // what moves
    Ref<Group> answerGroup_;
    Vec2 answerPlace_;
    std::string ask_, answer_;
};

}  // namespace ruxi
