#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/display/shape.h"
#include "engine/display/text.h"

namespace ruxi::devtools {

struct ValueRange {
    std::string name;
    double min = 0, max = 1;
};

// A labelled slider of 100 steps over a range, centred on the origin. It starts at the minimum, whatever
// the value that it tunes.
class ValueEditor : public Group {
  public:
    explicit ValueEditor(ValueRange range) : range_(std::move(range)) {}

    Signal<double> valueChange;

  private:
    void build() override;
    void addSlider();
    void slideTo(double share);
    void showValue(const std::string& text);

    ValueRange range_;
    Ref<Rect> box_;
    Ref<Text> valueText_;
};

// A column of value editors, centred on the origin.
class ListEditor : public Group {
  public:
    using OnChange = std::function<void(const std::string& name, double value)>;
    ListEditor(std::vector<ValueRange> ranges, OnChange onChange)
        : ranges_(std::move(ranges)), onChange_(std::move(onChange)) {}

  private:
    void build() override;

    std::vector<ValueRange> ranges_;
    OnChange onChange_;
};

}  // namespace ruxi::devtools
