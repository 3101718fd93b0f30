#pragma once

#include "services/feedback/feedback_form.h"

namespace ruxi::services {

struct RateOptions {
    Callback<> onLike;
    Callback<> onDislikeCompelte;  // a suggestion was sent
};

// Asks whether the user likes the app; who doesn't gets the feedback form. What was typed
// stays with this object while the form is closed.
class LocalRate {
  public:
    // Shows the prompt of the one that the whole program shares.
    static LocalRate& create(RateOptions options);

    // In the first five days after the build date there is no question: it counts as liked.
    void showPopup(RateOptions options);
    // Opens the form, unless it is open.
    void onDislike(const std::string& language);
    // For a screen that is left.
    void removeForm();

  private:
    std::shared_ptr<FeedbackInput> input_ = std::make_shared<FeedbackInput>(FeedbackInput::load());
    RateOptions options_;
    Ref<FeedbackForm> form_;
};

// A view that has a rate button.
class BaseRateView : public Group {
  public:
    // Shows the prompt; a user who likes the app goes on to rateApp().
    void onRateButtonPressed(const std::string& where);

  protected:
    virtual void rateApp(const std::string& /*where*/) {}
};

}  // namespace ruxi::services
