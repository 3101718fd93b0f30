/*
 * A controller with three steps is placed on a page, and the notes it writes are compared with
 * what was tapped. A move is announced first, the buttons slide away and return, and the arrival
 * is told at the end; between the two the page takes no touches. The tests also cover removal in
 * the middle of a move and jumps that are only noted.
 */
#include "lib/ui/step_controller.h"

#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "ui_fixture.h"

namespace ruxi {

namespace {

// Three steps, with the finish button elsewhere. Notes what it hears.
struct Steps : StepController {
    explicit Steps(MyScene& scene)
        : StepController(scene, {.steps = {{}, {.canLeave = false}, {.waitsForPage = false}}}) {}
    std::string heard;

    void placeButtons() override {
        // The base class goes first, because it places the buttons and would otherwise undo the
        // new height.
        StepController::placeButtons();
        finishButton().y = 900;
    }
    // The number is already that of the new step, although the change is still to be seen.
    void onStepImmediately() override { heard += "leaving for " + std::to_string(getCurrentStep()) + ", "; }
    void onStep() override {
        StepController::onStep();
        heard += "in " + std::to_string(getCurrentStep()) + ", ";
    }
    void onFinish() override { heard += "finished, "; }
};

struct StepControllerTest : UiTest {
    Ref<Steps> steps;

    StepControllerTest() {
        setUpApp({});
        scenes().enter("page", [] { return Ref<Scene>(new MyScene); });
        gotoScene({"page"});
        MyScene& scene = *scenes().current().as<MyScene>();
        // Lies on the page beside the controller and shows whether touches get through. It reads
        // the member only when touched, so it can be built before the controller exists.
        createIn<Rect>(scene.view(), 768, 1024, 400, 400)->addTouchListener([this](TouchEvent& event) {
            if (event.phase == TouchPhase::began) steps->heard += "touched, ";
            return true;
        });
        steps = createIn<Steps>(scene.view(), scene);
        engine.advance(700);
    }
    // Hands over the notes and empties them, so each check sees only what came since the last one.
    std::string take() { return std::exchange(steps->heard, ""); }
};

TEST_F(StepControllerTest, AButtonChangesTheStepWhileNothingCanBeTouched) {
    EXPECT_FALSE(steps->checkNextStep());
    steps->setCanGoToNextStep(true);
    const Ref<DisplayObject> next = findShown("next");
    const double restX = next->x;
    Play(engine).line("tap \"next\"");
    tap({768, 1024});
    // The tap on the page right after the button left no note, so the cover was there at once.
    EXPECT_EQ(take(), "leaving for 2, ");
    engine.advance(290);
    EXPECT_GT(next->x, restX + 0.9 * next->contentWidth());  // out in 300 ms
    engine.advance(500);
    tap({768, 1024});
    EXPECT_EQ(take(), "in 2, touched, ");
    EXPECT_EQ(next->x, restX);
    EXPECT_TRUE(steps->checkStatus(StepMove::forward));

    tap(steps->getBackstepButton().worldPlace());
    EXPECT_TRUE(steps->checkStatus(StepMove::backward));
    steps->removeSelf();  // in the middle of the change
    engine.advance(500);
    tap({768, 1024});
    // The arrival at step 1 is never told, since the controller was gone by then, and the page can
    // be touched again. The Ref of the fixture keeps the notes readable.
    EXPECT_EQ(take(), "leaving for 1, touched, ");
}

TEST_F(StepControllerTest, AStepThatIsOnlyNotedIsWhereTheNextMoveStarts) {
    steps->setCurrentStep(2, false);
    EXPECT_EQ(steps->getCurrentStep(), 1);
    // Counts from the noted 2 and not from the 1 that getCurrentStep still gives, so it leads to
    // step 3.
    steps->next();
    EXPECT_EQ(findShown("finish")->y, 900);
    Play(engine).line("tap \"finish\"");
    // A number below the first step becomes 1. Such a jump reports only the arrival, without a
    // note of leaving.
    steps->setCurrentStep(-5);
    EXPECT_EQ(take(), "leaving for 3, in 3, finished, in 1, ");
    EXPECT_FALSE(findShown("finish"));
}

}  // namespace

}  // namespace ruxi
