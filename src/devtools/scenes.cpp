#include "devtools/scenes.h"

#include "devtools/tour.h"
#include "engine/scene/scenes.h"

namespace ruxi {

void enterDeveloperScenes() {
    scenes().enter("tour", [] { return Ref<Scene>(new Tour); });
}

}  // namespace ruxi
