#pragma once

#include "engine/display/container.h"
#include "engine/display/shape.h"

namespace ruxi {

// A window onto something taller, scrolled by the wheel. A thin bar shows that there is more.
class ScrollView : public Container {
  public:
    double scrollTop() const { return -content_->y; }

  protected:
    using Container::Container;
    void build() override;
    void onRemove() override { wheel_.reset(); }

    // Its origin is the top left of all that scrolls.
    Group& content() const { return *content_; }
    void setContentHeight(double height);
    double mostScroll() const { return std::max(0.0, contentHeight_ - height()); }
    void scrollTo(double top);
    // The same in a motion that slows down.
    void glideTo(double top);

    virtual void onScroll() {}
    virtual bool touch(TouchEvent& event) = 0;

  private:
    bool wheel(Vec2 place, double notches);
    double barTop(double top) const;

    Ref<Group> content_;
    Ref<Rect> bar_;
    double contentHeight_ = 0;
    Subscription wheel_;
};

}  // namespace ruxi
