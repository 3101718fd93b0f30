#pragma once

#include <algorithm>

namespace ruxi {

enum class StepMove { none, forward, backward };

// Counts the steps of a drawing page, from 1.
class StepControl {
  public:
    explicit StepControl(int maxStep) : maxStep_(maxStep) {}

    void forward() {
        status_ = StepMove::forward;
        setStep(step_ + 1);
    }
    void backward() {
        status_ = StepMove::backward;
        setStep(step_ - 1);
    }
    StepMove status() const { return status_; }  // the last of these two
    bool canForward() const { return step_ < maxStep_; }
    bool canBackward() const { return step_ > 1; }
    void setStep(int step) { step_ = std::max(1, std::min(step, maxStep_)); }
    int getStep() const { return step_; }

  private:
    int maxStep_;
    int step_ = 1;
    StepMove status_ = StepMove::none;
};

}  // namespace ruxi
