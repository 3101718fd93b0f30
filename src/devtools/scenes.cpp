/*
 * Holds the table of developer screens and ties each to the code that builds it. A row joins a
 * name, a heading, a description and a pointer to a function that makes the screen. The same table
 * feeds two readers: enterDeveloperScenes() puts names and makers in the scene registry, and
 * developerScenes() lends the rows to the list that draws a card for each. A card passes on only
 * the name, so a tap reaches the maker by way of the registry. Registration therefore has to come
 * before the list is used.
 */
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

// Turns a scene class into a plain function, so that different classes fit the one pointer type in
// a row. T has to be a scene that can be built without arguments. Each call makes a new object and
// hands it over in a `Ref`, so what a scene remembers in its members, such as the place in the
// list, lasts only as long as that object. A `TestBase` is no scene, so its rows use hosted<>()
// instead, which does the same job but puts a `TestHost` around the test.
template <class T>
Ref<Scene> make() {
    return new T;
}

// Row order is screen order: the list fills lines of three from left to right and starts a new
// block whenever the heading differs from that of the row before. A new row thus belongs beside
// the others of its heading, spelled the same to the letter; placed elsewhere, it would open a
// second block with that title. The name is caption, registry key and target of the tap at once,
// so two rows with one name would lead to the same screen. The names entered separately below must
// stay free as well.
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

    {"brush_test", "Canvases and brushes", "The brush presets, by hand", hosted<BrushTest>},
    {"canvas_object", "Canvases and brushes", "The same with a list that stands still",
     hosted<TestCanvasObject>},
    {"canvas", "Canvases and brushes", "Squares along a spline, a ribbon and discs",
     hosted<TestSplineCanvas>},
    {"test_canvas", "Canvases and brushes", "A canvas that paints only in a square",
     hosted<TestRegionCanvas>},
    {"test_canvas_crash", "Canvases and brushes", "Endless strokes on a record canvas", hosted<RecordStress>},
    {"test_canvas_crash2", "Canvases and brushes", "The same, faster and into a stream",
     hosted<StreamStress>},
    {"test_canvas_crash3", "Canvases and brushes", "Endless shapes in a canvas texture",
     hosted<TextureStress>},
    {"test_canvas_scale", "Canvases and brushes", "Two brushes under one size slider",
     hosted<TestCanvasScale>},
    {"test_mulitouch_canvas", "Canvases and brushes", "Trace a character, replay and score it",
     hosted<TestMulitouchCanvas>},
    {"test_compress_data", "Canvases and brushes", "Times of packed strokes and JSON",
     hosted<TestCompressData>},
    {"spine_canvas", "Canvases and brushes", "Painting a figure, without a level", hosted<TestSpineCanvas>},

    {"grid_outline", "Shapes and lines", "The rim of a painted shape, timed", hosted<TestGridOutline>},
    {"gen_polygon", "Shapes and lines", "The polygon traced from a picture", hosted<TestPolygon>},
    {"test_draw_smooth_line", "Shapes and lines", "A soft line as one mesh", hosted<TestDrawSmoothLine>},
    {"stroke", "Shapes and lines", "Outlines of one width at any scale", hosted<TestStroke>},
    {"test_vector_normal", "Shapes and lines", "An arrow and its normal", hosted<TestVectorNormal>},

    {"box2d_joint", "Bodies and controls", "Ropes between tapped places", hosted<TestJoint>},
    {"physic_joint", "Bodies and controls", "A crank lifts a bar on a piston", hosted<TestPhysicJoint>},
    {"physic_joint2", "Bodies and controls", "A crank turns a bar on a pivot", hosted<PhysicJoint2>},
    {"test_collision", "Bodies and controls", "A bar falls and tells its collisions",
     hosted<TestTestCollision>},
    {"control_joystick", "Bodies and controls", "A lever turns a bar", hosted<TestControlJoystick>},
    {"steering_wheel", "Bodies and controls", "A wheel that tells its turn", hosted<TestSteeringWheel>},
    {"ui_picker_view", "Bodies and controls", "A tap inside a dragged group", hosted<TestUiPickerView>},

    {"animation_debug", "Figures, machines and popups", "A figure in its setup pose",
     hosted<TestAnimationDebug>},
    {"driving_wheel", "Figures, machines and popups", "A figure with its bones drawn",
     hosted<TestDrivingWheel>},
    {"spine_play", "Figures, machines and popups", "A game role walks", hosted<TestSpinePlay>},
    {"test_combination", "Figures, machines and popups", "A character from its recordings",
     hosted<TestCombination>},
    {"test_slot_machine", "Figures, machines and popups", "The slot machine's layout, and two reels",
     hosted<TestSlotMachine>},
    {"test_vending_machine", "Figures, machines and popups", "Shelves of characters",
     hosted<TestVendingMachine>},
    {"finish_page", "Figures, machines and popups", "The popup at the end of a race", hosted<TestFinishPage>},

    {"particle_editor", "Pictures and effects", "Sliders for a smoke emitter", hosted<TestParticleEditor>},
    {"particle_stack", "Pictures and effects", "Sliders for the car's exhaust", hosted<TestParticleStack>},
    {"test_animation", "Pictures and effects", "Splashes of ink", hosted<TestAnimation>},
    {"loading_effect", "Pictures and effects", "A circular wipe between two pictures",
     hosted<TestLoadingEffect>},
    {"sprite_shader", "Pictures and effects", "A shadow on a snapshot", hosted<TestSpriteShader>},
    {"mesh_fill", "Pictures and effects", "The outline effect on a mesh", hosted<TestMeshFill>},
    {"mesh_cut", "Pictures and effects", "A picture to try cuts on", hosted<TestMeshCut>},
    {"split_sprite", "Pictures and effects", "Saves each frame of a sheet", hosted<SplitSprite>},
    {"texture_sheet", "Pictures and effects", "Strips of a canvas texture", hosted<TestTextureSheet>},
};

}  // namespace

// Lends a view of the table without copying it. The array is static and constant and its strings
// are literals, so the span and the pointers in its rows stay valid for the whole run. The list
// relies on this when it keeps a heading as a string_view and goes through the rows by reference.
// The length comes from the array itself, so an added row reaches the list with no count to
// adjust.
std::span<const DeveloperScene> developerScenes() {
    return table;
}

// Enters names and makers only; no scene is built here. It has to run before a jump to one of
// these names, since a card gives gotoScene() nothing but the name. A jump that fails adds no back
// tab, as the card looks at the result first. The three screens entered ahead of the loop stand
// outside the table, so the list shows no card for them.
void enterDeveloperScenes() {
    // The name comes from scene_info because the back tab and the back button of a `TestHost` go
    // to the same entry, and the tab also compares the current scene with this name to know when
    // to vanish. A name typed by hand here could drift from theirs.
    scenes().enter(scene_info::developer.name, make<SceneList>);
    scenes().enter(scene_info::select.name, make<recorder::SceneSelect>);
    scenes().enter(scene_info::recorder.name, make<recorder::SceneNew>);
    // Hands over the pointer from the row, whichever template it came from. For "tour" that is
    // make<Tour>, whose result is the scene itself; for "eyes" it is hosted<EyesTrial>, whose
    // result is a `TestHost` that builds the test only in its own onCreate(). Both have the same
    // signature, so the loop needs no special case.
    for (const DeveloperScene& scene : table) scenes().enter(scene.name, scene.make);
}

}  // namespace ruxi::devtools
