#include "devtools/scenes.h"

#include "devtools/car_trials.h"
#include "devtools/characters_trial.h"
#include "devtools/level_capture.h"
#include "devtools/levels_trial.h"
#include "devtools/painted_parts_trial.h"
#include "devtools/physics_trial.h"
#include "devtools/services_trial.h"
#include "devtools/splats_trial.h"
#include "devtools/strokes_trial.h"
#include "devtools/touch_trial.h"
#include "devtools/tour.h"
#include "devtools/tray_trial.h"
#include "devtools/widgets_trial.h"
#include "engine/scene/scenes.h"

namespace ruxi::devtools {

void enterDeveloperScenes() {
    scenes().enter("tour", [] { return Ref<Scene>(new Tour); });
    scenes().enter("widgets", [] { return Ref<Scene>(new WidgetsTrial); });
    scenes().enter("strokes", [] { return Ref<Scene>(new StrokesTrial); });
    scenes().enter("car_course", [] { return Ref<Scene>(new CarCourseTrial); });
    scenes().enter("car_tools", [] { return Ref<Scene>(new CarToolsTrial); });
    scenes().enter("characters", [] { return Ref<Scene>(new CharactersTrial); });
    scenes().enter("painted_parts", [] { return Ref<Scene>(new PaintedPartsTrial); });
    scenes().enter("services", [] { return Ref<Scene>(new ServicesTrial); });
    scenes().enter("splats", [] { return Ref<Scene>(new SplatsTrial); });
    scenes().enter("physics", [] { return Ref<Scene>(new PhysicsTrial); });
    scenes().enter("levels", [] { return Ref<Scene>(new LevelsTrial); });
    scenes().enter("capture_levels", [] { return Ref<Scene>(new TestLevelCapture); });
    scenes().enter("touch", [] { return Ref<Scene>(new TouchTrial); });
    scenes().enter("tray", [] { return Ref<Scene>(new TrayTrial); });
}

}  // namespace ruxi::devtools
