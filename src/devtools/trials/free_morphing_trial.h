#pragma once

#include "app/ui/scene_morphing/scene_morphing.h"

namespace ruxi::devtools {

// The free morphing page with the walker. Leaving it starts a new figure; "reopen" opens the newest saved
// one.
class FreeMorphingTrial : public morphing::SceneMorphing {
  public:
    FreeMorphingTrial();

    void back() override { openFigure(""); }

  protected:
    void onCreate() override { openFigure(""); }

  private:
    void openFigure(const std::string& dataDir);
};

}  // namespace ruxi::devtools
