#pragma once

#include "devtools/test_base.h"
#include "spare/popups/share.h"

namespace ruxi::devtools {

// Opens the spare popups, and logs what was chosen in them.
class PopupsTrial : public TestBase {
  public:
    PopupsTrial() : TestBase("popups") {}

  protected:
    void init(const std::any& params) override;
    void onRemove() override;

  private:
    void openCard();

    spare::Share share_{[this](const spare::SharedImage& image) { log("shared", image.filename); }};
    Ref<Group> popup_;  // on the stage, above the controls
};

}  // namespace ruxi::devtools
