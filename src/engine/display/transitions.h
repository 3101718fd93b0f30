#pragma once

#include <concepts>
#include <functional>
#include <optional>
#include <vector>

#include "engine/base/ref.h"
#include "engine/time/easing.h"

namespace ruxi {

class DisplayObject;

// Takes `[] { … }` as well as `[](DisplayObject& object) { … }`.
class TransitionCallback {
  public:
    TransitionCallback() = default;
    TransitionCallback(std::nullptr_t) {}
    template <class F>
    requires(!std::same_as<std::remove_cvref_t<F>, TransitionCallback>) TransitionCallback(F function) {
        if constexpr (std::invocable<F, DisplayObject&>)
            function_ = std::move(function);
        else
            function_ = [function = std::move(function)](DisplayObject&) mutable { function(); };
    }
    explicit operator bool() const { return static_cast<bool>(function_); }
    void operator()(DisplayObject& object) const { function_(object); }

  private:
    std::function<void(DisplayObject&)> function_;
};

// Any other number that a transition drives. It must live as long as the object
// of the transition, or as what `holder` holds.
struct Drive {
    double* value;
    double target;
    Ref<RefCounted> holder;
};

enum class TransitionKind {
    to,     // from the values at the start to the given ones
    from,   // jumps to the given values and moves back to those at the call
    blink,  // alpha to 0 and back once per `time`, until cancelled
};

struct TransitionOptions {
    double time = 500;  // ms
    double delay = 0;
    Easing transition = Easing::linear;
    std::optional<double> x, y, rotation, xScale, yScale, alpha, width, height;
    std::vector<Drive> values;  // e.g. {{&bar->level, 0.5}}
    bool delta = false;         // targets are added to the values at the start
    TransitionKind kind = TransitionKind::to;
    TransitionCallback onStart, onComplete, onRepeat;
};

// One running transition. All calls are allowed at any time, also when it is over.
class Transition : public RefCounted {
  public:
    void cancel();  // without callbacks; they are released
    void pause();
    void resume();  // goes on with the rest of its delay and time
    bool isOver() const { return isOver_; }
    const Ref<DisplayObject>& object() const { return object_; }  // nothing when it is over
    const TransitionOptions& options() const { return options_; }

  private:
    friend class Transitions;
    // One animated value. Width and height go through the object's setSize().
    struct Track {
        enum class Kind { number, width, height } kind = Kind::number;
        double* number = nullptr;
        double from = 0, to = 0;

        bool isSame(const Track& other) const { return kind == other.kind && number == other.number; }
        double read(DisplayObject& object) const;
        void write(DisplayObject& object, double value) const;
    };
    Transition(Ref<DisplayObject> object, TransitionOptions options);
    void step(double now);
    void begin();
    void move(double share);
    void blink(double played);
    void finish();
    void end();

    Ref<DisplayObject> object_;
    TransitionOptions options_;
    std::vector<Track> tracks_;
    double startTime_;  // engine clock; while paused, what was played
    int rounds_ = 0;
    bool hasBegun_ = false, isOver_ = false, isPaused_ = false;
};

// Moves numbers of display objects over time. Several may run on one object; on
// the same value the later one wins.
class Transitions {
  public:
    // On a removed object nothing starts; the returned transition is already over.
    Ref<Transition> add(const Ref<DisplayObject>& object, TransitionOptions options);
    // All of one object.
    void cancel(const DisplayObject* object);
    void pause(const DisplayObject* object);
    void resume(const DisplayObject* object);

    // For the engine's loop.
    void tick(double now);
    void clear();

  private:
    friend class Transition;
    std::vector<Ref<Transition>> of(const DisplayObject* object) const;
    std::vector<Ref<Transition>> running_;  // in the order they were added
};

Transitions& transitions();

}  // namespace ruxi
