#include "devtools/scenes.h"

#include "devtools/touch_trial.h"
#include "devtools/tour.h"
#include "engine/scene/scenes.h"

namespace ruxi {

void enterDeveloperScenes() {
    scenes().enter("tour", [] { return Ref<Scene>(new Tour); });
    scenes().enter("touch", [] { return Ref<Scene>(new TouchTrial); });
}

}  // namespace ruxi
