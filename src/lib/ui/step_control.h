#pragma once

#include <algorithm>

namespace ruxi {

// Counts the steps of a drawing page, from 1.
class StepControl {
  public:
    explicit StepControl(int maxStep) : maxStep_(maxStep) {}

    void forward() { setStep(step_ + 1); }
    void backward() { setStep(step_ - 1); }
    bool canForward() const { return step_ < maxStep_; }
    bool canBackward() const { return step_ > 1; }
    void setStep(int step) { step_ = std::max(1, std::min(step, maxStep_)); }
    int getStep() const { return step_; }

  private:
    int maxStep_;
    int step_ = 1;
};

}  // namespace ruxi
