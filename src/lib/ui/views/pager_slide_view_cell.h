#pragma once

namespace ruxi {

// One place in a paged grid.
struct PagerSlideViewCell {
    int index = 0;  // of the record that it shows, from 0
    int pageNo = 1;
    bool isBlank = false;  // lies behind the last record
    double x = 0, y = 0;   // its centre in the paged group
    double width = 0, height = 0;
};

}  // namespace ruxi
