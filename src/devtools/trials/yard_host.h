#pragma once

#include "engine/display/text.h"
#include "levels/runtime/cart.h"
#include "levels/runtime/level_context.h"

namespace ruxi::devtools {

struct YardOptions {
    // Paths below the levels folder: documents, which are chained, or one scene export with its ".json".
    std::vector<std::string> levelNames;
    bool admitsAllActions = true;
};

// Runs a level with a cart, a plain camera and three buttons, in a world that ends with the view. It
// writes the orders of the nearest station at the top, and below them the last call that nothing answers.
// An error in the level is thrown when the view is made, and leaves nothing behind.
class YardHost : public Group {
  public:
    using Options = YardOptions;
    explicit YardHost(YardOptions options) : options_(std::move(options)) {}

    levels::LevelContext& context() const { return *ctx_; }
    levels::Cart& cart() const { return *cart_; }
    bool isCarControllable() const { return isControllable_; }
    // Such as "gameFailed" or "healing 20", oldest first.
    const std::vector<std::string>& unansweredCalls() const { return unansweredCalls_; }

    void togglePause();

  private:
    class TrialCart;
    class TrialGame;

    void build() override;
    void onRemove() override;
    void makeContext();
    void loadRoad();
    void makeCart();
    void makeCamera();
    void addControls();
    void addSpade();
    void addPedal(const std::string& name, double x, int direction);
    void setControllable(bool isControllable);
    void jump();
    void tick();
    void showNearestStation();
    void note(const std::string& call);

    YardOptions options_;
    Ref<levels::LevelContext> ctx_;
    Ref<levels::Cart> cart_;
    Ref<Group> controls_;
    Ref<DisplayObject> pauseCover_, station_;
    Ref<Text> orders_, lastCall_;
    std::vector<std::string> unansweredCalls_;
    bool isControllable_ = true;
    int ticks_ = 0;
    Subscription everyTick_;
};

}  // namespace ruxi::devtools
