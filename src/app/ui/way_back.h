#pragma once

namespace ruxi {

// Leaves a drawing screen for where the child came from: the gallery or the catalogue, on
// that page, or else the home screen.
void gotoPrevScene(int pageNo);

}  // namespace ruxi
