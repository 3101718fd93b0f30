/*
 * Short checks whose results are read as printed lines: how a static member behaves, how content
 * maps to the window, how points are converted, and what the widget types are called and how large
 * they are. Most scenes do their work once in init; the coordinate scene answers each touch
 * instead. The helpers in the unnamed namespace turn types and fills into text, and wrap an image
 * to show that a forwarding handle acts on the same object.
 */
#include "devtools/experiments/probes.h"

#include <cxxabi.h>
#include <memory>
#include "engine/device/viewport.h"
#include "engine/display/image.h"
#include "engine/widgets/page_view.h"
#include "engine/widgets/text_box.h"
#include "lib/system/screen.h"
#include "lib/ui/picker_view.h"
#include "lib/ui/slider.h"
#include "lib/ui/ui.h"
#include "lib/ui/views/pager_slide_view.h"

namespace ruxi::devtools {

namespace {

struct Counted {
    static inline int num = 0;
};

// A handle on a shared image. Its constness covers just the Ref, so even a const wrapper lets the
// image be changed through the arrow.
class ImageWrapper {
  public:
    explicit ImageWrapper(Ref<Image> image) : image_(std::move(image)) {}

    Image* operator->() const { return image_.get(); }
    void addTo(Group& group, std::optional<int> index = {}, bool resetsTransform = false) const {
        // This insert deals with the transform and the next one with the position in the group, so
        // the image is inserted twice when a reset is asked for.
        if (resetsTransform) group.insertNeutral(image_);
        index ? group.insert(*index, image_) : group.insert(image_);
    }

  private:
    Ref<Image> image_;
};

class TestGroup : public Group {};
class TestNodeTwo : public Group {};

template <class T>
std::string nameOf() {
    // The demangler allocates its result with malloc, so it has to be released with std::free. On
    // failure it returns null, and the raw type name is used below.
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(typeid(T).name(), nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : typeid(T).name();
}

// Expands to one line per type. The size is that of the object itself, without memory it holds
// elsewhere.
template <class... Widgets>
std::vector<std::string> describe() {
    return {nameOf<Widgets>() + " " + std::to_string(sizeof(Widgets)) + " bytes" ...};
}

std::string describe(const Fill& fill) {
    return fill.picture ? "picture" : "colour";
}

}  // namespace

void TestClassStatic::init(const std::any&) {
    Counted::num = 0;  // of an earlier visit
    const Counted instance;
    // Reading through the instance reaches the one shared member, so the two logs show 0 and then
    // 1 although the instance is const.
    log(instance.num);
    ++Counted::num;
    log(instance.num);
}

void TestConfigContent::init(const std::any&) {
    // Pixels per content unit on each axis. With 2048 by 1536 pixels and content of 1024 by 512
    // these are 2 and 3, printed as RATIO 2 and RATIO_MAX 3.
    const double across = viewport().pixelWidth / screen().W, down = viewport().pixelHeight / screen().H;
    std::ostringstream size, ratios;
    size << "_W: " << screen().W << " _H: " << screen().H;
    // Screen() is a default-constructed value, unlike screen(), so the last figure relates the
    // current width to the default one.
    ratios << "RATIO: " << std::min(across, down) << " RATIO_MAX: " << std::max(across, down)
           << " IPAD_SCALE: " << screen().W / Screen().W;
    print(size.str());
    print(ratios.str());
}

void TestCoordinate::init(const std::any&) {
    const Ref<Rect> square = createIn<Rect>(layer(), screen().CX, screen().CY, 1000, 1000);
    square->setFillColor(1, 0, 0, 0.5);
    layer().scale(0.5, 0.5);
    backdrop().addTouchListener([this, square](TouchEvent& event) {
        // At the layer's scale of 0.5 half the square's content width is 250. Adding it before the
        // conversion moves the result by 500 of the square's own units on each axis.
        const Vec2 local = square->contentToLocal(
            {event.x + square->contentWidth() / 2, event.y + square->contentHeight() / 2});
        log(local.x, local.y);
        return true;
    });
}

void TestDisplayObj::init(const std::any&) {
    const Ref<Group> group = createIn<Group>(layer());
    const Ref<Image> image = createIn<Image>(layer(), "character.png");
    log(group->kind(), group->idText(), "no fill", group->width(), group->height());
    log(image->kind(), image->idText(), describe(image->fill), image->width(), image->height());

    const ImageWrapper wrapper(image);
    wrapper.addTo(*group, 0, true);
    log("wrapper", wrapper->x, describe(wrapper->fill));
    // The image was reset when it entered the group, so this moves it from there to the middle of
    // the screen. The log above shows x before the move.
    wrapper->translate(screen().CX, screen().CY);
}

void TestNode::init(const std::any&) {
    // Room for the ten lines printed below, a rule and nine widgets.
    linesShown_ = 16;
    createIn<TestGroup>(layer());
    createIn<TestNodeTwo>(layer());
    print(std::string(31, '-'));
    for (const std::string& line : describe<ScrollView, TextBox, PageView, ui::Button, ui::SwitchButton,
                                            ui::PushButton, Slider, PickerView, PagerSlideView>())
        print(line);
}

}  // namespace ruxi::devtools
