/*
 * Takes an order from execute() to the run() of its subclass, at once or through a timer of the
 * context. In between, runNow() checks the nesting, finds the context to work in and fills GAME
 * and ROLE. Two static counts, shared by all contexts, stop orders that set each other off: the
 * depth of direct calls and the number of delayed orders still waiting.
 */
#include "levels/runtime/action.h"

#include "levels/runtime/helper.h"

namespace ruxi::levels {

namespace {

constexpr long mostWaiting = 2000;

// Counts the actions that are running inside each other. Signals catch the error on its way up, so after
// an overflow nothing runs until the outermost action has returned: else each level would try again.
class Nesting {
  public:
    // When it throws, the depth has not been raised; the destructor does not run for an unfinished
    // object, so the count stays balanced.
    explicit Nesting(const Action& action) {
        if (depth_ < deepest) {
            ++depth_;
            return;
        }
        hasOverflowed_ = true;
        throw ProgramError("orders run each other without end, target=" + uniqueNameOf(action.target));
    }
    ~Nesting() {
        if (--depth_ == 0) hasOverflowed_ = false;
    }
    static bool hasOverflowed() { return hasOverflowed_; }

  private:
    static constexpr int deepest = 32;
    inline static int depth_ = 0;
    inline static bool hasOverflowed_ = false;
};

class PlainAction : public Action {
  public:
    using Function = std::function<void(LevelContext&, Action&)>;
    PlainAction(ActionSetup setup, Function function)
        : Action(std::move(setup)), function_(std::move(function)) {}

  private:
    void run(LevelContext& context) override { function_(context, *this); }

    Function function_;
};

}  // namespace

void Action::execute() {
    if (ctx->isRemoved()) return;
    const double delay = number("delay");
    // Without a delay the order runs inside the caller, and its errors reach the caller.
    if (delay == 0) return runNow();
    // Each delayed order holds a copy, so that they can be counted.
    static const auto waiting = std::make_shared<char>();
    // The static pointer counts as one, so 2000 orders can wait and the next one throws.
    if (waiting.use_count() > mostWaiting)
        throw ProgramError("delayed orders multiply without end, target=" + uniqueNameOf(target));
    const Ref<Timer> timer =
        ctx->timerMgr.setTimeout(delay, [self = Ref(this), counted = waiting] { self->runNow(); });
    // An order given during a pause must not run before the pause ends.
    if (ctx->paused) timer->pause();
}

void Action::runNow() {
    if (Nesting::hasOverflowed()) return;
    const Nesting nesting(*this);
    // What run() does may drop the last other reference to this action.
    const Ref<Action> alive = this;
    const std::string place = text("context");
    const bool isOwn = place == "self";
    const Ref<LevelContext> named = contextNamed(place);
    // Filled only while empty, so a value set before or by an earlier run stays. The `game` and
    // `role` properties count only if `context` is "self"; otherwise both come from the named
    // context.
    if (!GAME) GAME = (isOwn ? contextNamed(text("game")) : named)->game;
    if (!ROLE) ROLE = (isOwn ? contextNamed(text("role")) : named)->car;
    // For "root" only GAME and ROLE come from the root; the work is still done in the action's own
    // context.
    run(place == "root" ? *ctx : *named);
}

Ref<LevelContext> Action::contextNamed(const std::string& name) const {
    if (name == "self") return ctx;
    if (name == "root") return &ctx->root();
    if (Ref<LevelContext> found = findContext(*ctx, name, piece())) return found;
    throw missingError("context", name, target);
}

LevelPiece* Action::piece() const {
    return pieceOf(target);
}

Ref<DisplayObject> Action::find(const std::string& name) const {
    return findLevelObject(*ctx, name, piece());
}

Ref<DisplayObject> Action::require(const std::string& name) const {
    return requireLevelObject(*ctx, name, target);
}

ActionFactory runs(std::function<void(LevelContext&, Action&)> function) {
    return makes<PlainAction>(std::move(function));
}

}  // namespace ruxi::levels
