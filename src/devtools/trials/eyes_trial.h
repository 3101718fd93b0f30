#pragma once

#include "devtools/trials/button_trial.h"
#include "spare/touch/gesture.h"

namespace ruxi::devtools {

// A face whose two tied eyes watch the finger, while its strokes get a tail and a name.
class EyesTrial : public ButtonTrial {
  protected:
    void fill() override;

  private:
    void startGestures(bool timerFlag);

    Ref<spare::Gesture> gesture_;
};

}  // namespace ruxi::devtools
