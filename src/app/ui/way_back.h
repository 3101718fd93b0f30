#pragma once

namespace ruxi {

// Leaves a drawing screen for where the child came from: the gallery or the catalogue, on
// that page, or else the home screen.
void gotoPrevScene(int pageNo);

// Leaves a screen of the car game for where that began, or else for the home screen.
void gotoGameBackScene(int pageNo);

}  // namespace ruxi
