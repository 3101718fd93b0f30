/*
 * Opens the walker on the morphing screen in free mode, with a button that goes back to a saved
 * figure.
 */
#include "devtools/trials/free_morphing_trial.h"

#include "devtools/trials/trial_button.h"
#include "lib/system/screen.h"
#include "spare/free_morphing/custom_page_free.h"

namespace ruxi::devtools {

FreeMorphingTrial::FreeMorphingTrial() : SceneMorphing(spare::newFreePage) {}

void FreeMorphingTrial::openFigure(const std::string& dataDir) {
    open({.roleName = "walker", .dataDir = dataDir, .isFreeMode = true});
    // Takes the first saved entry whose name begins with free_; without one, a press does nothing.
    addTrialButton(view(), "reopen", {screen().CX, screen().T + 70}, [this] {
        const SavedDrawings saved;
        for (const SavedDrawing& entry : saved.all())
            if (entry.name().starts_with("free_")) return openFigure(entry.dataDir);
    });
}

}  // namespace ruxi::devtools
