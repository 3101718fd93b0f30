#pragma once

namespace ruxi {

// Raises the saved count of finished drawings, cars and recorded courses.
void countBuild();

}  // namespace ruxi
