#pragma once

#include <vector>

#include "devtools/test_base.h"
#include "spare/skeletons/role_views.h"

namespace ruxi::devtools {

// The stage in the four spare views of a role, and the walker from its pictures, from its atlas and
// batched.
class RoleViewsTrial : public TestBase {
  public:
    RoleViewsTrial() : TestBase("role_views") {}

  protected:
    void init(const std::any& params) override;

  private:
    void addStages();
    void addWalkers();
    void addCaption(const std::string& text, Vec2 place);
    void analyse();

    Ref<spare::SpinePlaceholder> placeholder_;
    Ref<spare::SpineLayout> layout_;
    std::vector<Ref<SpineAnimation>> walkers_;
};

}  // namespace ruxi::devtools
