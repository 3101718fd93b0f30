/*
 * Asks the gate once, then hands this and later images straight to the sheet, except on the
 * simulator.
 */
#include "spare/popups/share.h"

#include "lib/config/app.h"
#include "lib/popups/calculater.h"

namespace ruxi::spare {

Share::~Share() {
    if (gate_) gate_->removeSelf();
}

void Share::share(const SharedImage& image) {
    if (hasPassed_) {
        if (!app().pf.isSimulator) sheet_(image);
        return;
    }
    // A new request replaces an open gate, so only the latest image waits.
    if (gate_) gate_->removeSelf();
    gate_ = create<Calculater>([this, image] {
        hasPassed_ = true;
        share(image);
    });
}

}  // namespace ruxi::spare
