#include "devtools/scenes.h"

#include "devtools/experiments/bone_views.h"
#include "devtools/experiments/brush_page.h"
#include "devtools/experiments/canvas_scale.h"
#include "devtools/experiments/canvas_stress.h"
#include "devtools/experiments/drawing_probes.h"
#include "devtools/experiments/driven_bars.h"
#include "devtools/experiments/figure_shows.h"
#include "devtools/experiments/finish_page.h"
#include "devtools/experiments/level_pieces.h"
#include "devtools/experiments/lever.h"
#include "devtools/experiments/machine_parts.h"
#include "devtools/experiments/multitouch_bench.h"
#include "devtools/experiments/particle_tuning.h"
#include "devtools/experiments/picture_effects.h"
#include "devtools/experiments/probes.h"
#include "devtools/experiments/region_canvas.h"
#include "devtools/experiments/rope_building.h"
#include "devtools/experiments/sheet_cuts.h"
#include "devtools/experiments/soft_line.h"
#include "devtools/experiments/spline_canvas.h"
#include "devtools/experiments/touch_controls.h"
#include "devtools/experiments/traced_shapes.h"
#include "devtools/generators/gen_record_images.h"
#include "devtools/generators/gen_thumb.h"
#include "devtools/generators/level_capture.h"
#include "devtools/recorder/recorder_parts.h"
#include "devtools/recorder/scene_new.h"
#include "devtools/recorder/scene_select.h"
#include "devtools/scene_list.h"
#include "devtools/test_host.h"
#include "devtools/trials/animaters_trial.h"
#include "devtools/trials/capture_trials.h"
#include "devtools/trials/car_trials.h"
#include "devtools/trials/characters_trial.h"
#include "devtools/trials/director_trial.h"
#include "devtools/trials/drags_trial.h"
#include "devtools/trials/eyes_trial.h"
#include "devtools/trials/free_morphing_trial.h"
#include "devtools/trials/levels_trial.h"
#include "devtools/trials/movie_trial.h"
#include "devtools/trials/old_canvases_trial.h"
#include "devtools/trials/painted_parts_trial.h"
#include "devtools/trials/physics_trial.h"
#include "devtools/trials/popups_trial.h"
#include "devtools/trials/road_shows.h"
#include "devtools/trials/role_views_trial.h"
#include "devtools/trials/services_trial.h"
#include "devtools/trials/splats_trial.h"
#include "devtools/trials/strokes_trial.h"
#include "devtools/trials/touch_trial.h"
#include "devtools/trials/tour.h"
#include "devtools/trials/tray_trial.h"
#include "devtools/trials/widgets_trial.h"
#include "engine/scene/scenes.h"
#include "lib/scenes/scene_info.h"

namespace ruxi::devtools {

namespace {

template <class T>
Ref<Scene> make() {
    return new T;
}

constexpr DeveloperScene table[] = {
    {"tour", "Engine and widgets", "Every kind of display object", make<Tour>},
    {"widgets", "Engine and widgets", "A layout, buttons, popups and steps", make<WidgetsTrial>},
    {"touch", "Engine and widgets", "Lists, stickers and a slider for several fingers", make<TouchTrial>},
    {"splats", "Engine and widgets", "Splashes of ink and paint, and the salute", make<SplatsTrial>},
    {"services", "Engine and widgets", "The maker's services", make<ServicesTrial>},

    {"strokes", "Drawing", "Everything that strokes can do", make<StrokesTrial>},
    {"tray", "Drawing", "The drawing tray over two canvases", make<TrayTrial>},
    {"characters", "Drawing", "Mixtures of every role, drawn by the pen", make<CharactersTrial>},
    {"recorder_parts", "Drawing", "Layers, wheels and a combination for the recorder",
     hosted<recorder::RecorderParts>},
    {"painted_parts", "Drawing", "Parts with shadows, on materials and cut out", make<PaintedPartsTrial>},

    {"physics", "Roads and cars", "Things that fall and bounce", make<PhysicsTrial>},
    {"levels", "Roads and cars", "A cart on every section and yard", make<LevelsTrial>},
    {"car_course", "Roads and cars", "The car page on a random course", make<CarCourseTrial>},
    {"car_tools", "Roads and cars", "The car page with wheels and stickers", make<CarToolsTrial>},
    {"road_show", "Roads and cars", "The cars of the courses cross a street", hosted<RoadShowTrial>},
    {"home_road", "Roads and cars", "Block cars pass a village", hosted<HomeRoadTrial>},

    {"drags", "Spare pieces", "Stroke pads, a gliding list, slots, twins and a plain drag",
     hosted<DragsTrial>},
    {"free_morphing", "Spare pieces", "A figure to cut out of paper, fill and draw on",
     make<FreeMorphingTrial>},
    {"eyes", "Spare pieces", "Eyes that follow a finger, and gestures", hosted<EyesTrial>},
    {"animaters", "Spare pieces", "Sprays, countdowns, a curve, effects and a packed sheet",
     hosted<AnimatersTrial>},
    {"movie", "Spare pieces", "A movie, and a snapshot kept across a suspend", hosted<MovieTrial>},
    {"old_canvases", "Spare pieces", "A canvas for one finger, one with layers, and packed strokes",
     hosted<OldCanvasesTrial>},
    {"role_views", "Spare pieces", "Four views of a role; one from its atlas, and batched",
     hosted<RoleViewsTrial>},
    {"director", "Spare pieces", "A stage with an avatar, a camera and snow", hosted<DirectorTrial>},
    {"capture", "Spare pieces", "A photo from camera or album, cropped", hosted<CaptureTrial>},
    {"frames", "Spare pieces", "Picture frames to pull out of a row", hosted<FramesTrial>},
    {"popups", "Spare pieces", "The redraw card, a grid of levels, and sharing", hosted<PopupsTrial>},

    {"capture_levels", "Generators", "Each changed level as one picture", hosted<CaptureLevels>},
    {"gen_record_images", "Generators", "Pictures, thumbnails and sizes of a role", hosted<GenRecordImages>},
    {"gen_thumb", "Generators", "Thumbnails of the things to draw on", hosted<GenThumb>},
    {"level_capture", "Generators", "One section of the road as a picture", hosted<TestLevelCapture>},

    {"class_static", "Probes", "A static member is counted up", hosted<TestClassStatic>},
    {"config_content", "Probes", "The size of the content, and its scale", hosted<TestConfigContent>},
    {"coordinate", "Probes", "A finger in the frame of a scaled square", hosted<TestCoordinate>},
    {"display_object", "Probes", "An image behind a wrapper that forwards", hosted<TestDisplayObj>},
    {"node", "Probes", "The names of the widgets", hosted<TestNode>},
    {"level_memory", "Probes", "What releasing a section gives back", hosted<TestLevelMemory>},

    {"animation_debug", "Shapes, bodies and effects", "A figure in its setup pose",
     hosted<TestAnimationDebug>},
    {"driving_wheel", "Shapes, bodies and effects", "A figure with its bones drawn",
     hosted<TestDrivingWheel>},
    {"control_joystick", "Shapes, bodies and effects", "A lever turns a bar", hosted<TestControlJoystick>},
    {"box2d_joint", "Shapes, bodies and effects", "Ropes between tapped places", hosted<TestJoint>},
    {"grid_outline", "Shapes, bodies and effects", "The rim of a painted shape, timed",
     hosted<TestGridOutline>},
    {"gen_polygon", "Shapes, bodies and effects", "The polygon traced from a picture", hosted<TestPolygon>},
    {"finish_page", "Shapes, bodies and effects", "The popup at the end of a race", hosted<TestFinishPage>},
    {"loading_effect", "Shapes, bodies and effects", "A circular wipe between two pictures",
     hosted<TestLoadingEffect>},
    {"mesh_cut", "Shapes, bodies and effects", "A picture to try cuts on", hosted<TestMeshCut>},
    {"mesh_fill", "Shapes, bodies and effects", "The outline effect on a mesh", hosted<TestMeshFill>},

    {"brush_test", "Experiments", "The brush presets, by hand", hosted<BrushTest>},
    {"canvas_object", "Experiments", "The same with a list that stands still", hosted<TestCanvasObject>},
    {"canvas", "Experiments", "Squares along a spline, a ribbon and discs", hosted<TestSplineCanvas>},
    {"test_canvas", "Experiments", "A canvas that paints only in a square", hosted<TestRegionCanvas>},
    {"test_canvas_crash", "Experiments", "Endless strokes on a record canvas", hosted<RecordStress>},
    {"test_canvas_crash2", "Experiments", "The same, faster and into a stream", hosted<StreamStress>},
    {"test_canvas_crash3", "Experiments", "Endless shapes in a canvas texture", hosted<TextureStress>},
    {"test_canvas_scale", "Experiments", "Two brushes under one size slider", hosted<TestCanvasScale>},
    {"test_draw_smooth_line", "Experiments", "A soft line as one mesh", hosted<TestDrawSmoothLine>},
    {"test_mulitouch_canvas", "Experiments", "Trace a character, replay and score it",
     hosted<TestMulitouchCanvas>},

    {"particle_editor", "Experiments", "Sliders for a smoke emitter", hosted<TestParticleEditor>},
    {"particle_stack", "Experiments", "Sliders for the car's exhaust", hosted<TestParticleStack>},
    {"test_slot_machine", "Experiments", "The slot machine's layout, and two reels", hosted<TestSlotMachine>},
    {"test_vending_machine", "Experiments", "Shelves of characters", hosted<TestVendingMachine>},
    {"test_combination", "Experiments", "A character from its recordings", hosted<TestCombination>},
    {"physic_joint", "Experiments", "A crank lifts a bar on a piston", hosted<TestPhysicJoint>},
    {"physic_joint2", "Experiments", "A crank turns a bar on a pivot", hosted<PhysicJoint2>},
    {"test_collision", "Experiments", "A bar falls and tells its collisions", hosted<TestTestCollision>},
    {"steering_wheel", "Experiments", "A wheel that tells its turn", hosted<TestSteeringWheel>},
    {"ui_picker_view", "Experiments", "A tap inside a dragged group", hosted<TestUiPickerView>},
    {"spine_canvas", "Experiments", "Painting a figure, without a level", hosted<TestSpineCanvas>},
    {"spine_play", "Experiments", "A game role walks", hosted<TestSpinePlay>},
    {"test_animation", "Experiments", "Splashes of ink", hosted<TestAnimation>},
    {"sprite_shader", "Experiments", "A shadow on a snapshot", hosted<TestSpriteShader>},
    {"split_sprite", "Experiments", "Saves each frame of a sheet", hosted<SplitSprite>},
    {"texture_sheet", "Experiments", "Strips of a canvas texture", hosted<TestTextureSheet>},
    {"stroke", "Experiments", "Outlines of one width at any scale", hosted<TestStroke>},
    {"test_vector_normal", "Experiments", "An arrow and its normal", hosted<TestVectorNormal>},
    {"test_compress_data", "Experiments", "Times of packed strokes and JSON", hosted<TestCompressData>},
};

}  // namespace

std::span<const DeveloperScene> developerScenes() {
    return table;
}

void enterDeveloperScenes() {
    scenes().enter(scene_info::developer.name, make<SceneList>);
    scenes().enter(scene_info::select.name, make<recorder::SceneSelect>);
    scenes().enter(scene_info::recorder.name, make<recorder::SceneNew>);
    for (const DeveloperScene& scene : table) scenes().enter(scene.name, scene.make);
}

}  // namespace ruxi::devtools
