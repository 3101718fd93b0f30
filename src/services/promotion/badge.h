#pragma once

#include <string>

#include "engine/display/group.h"
#include "lib/scenes/context.h"

namespace ruxi::services {

enum class BadgeKind {
    moreApps,  // leads to the maker's website
    rate,      // asks whether the app is liked: from the eleventh try on, for four uses
};

struct BadgeOptions {
    BadgeKind kind = BadgeKind::moreApps;
    std::string url;  // where it leads; empty: the website of the settings
};

// A badge at the right edge of the screen, behind the parental gate. Chance and its saved record
// decide whether it is built at all; once it has been used, the chance is halved.
class Badge : public Group {
  public:
    using Options = BadgeOptions;
    explicit Badge(BadgeOptions options) : options_(std::move(options)) {}

    bool isShowed() const { return static_cast<bool>(view_); }
    // Slides it in, if it was built.
    void show();
    // Of a rate badge: whether the more-apps badge may take its place.
    bool checkCanShowMoreApps() const;

  protected:
    void build() override;

  private:
    bool isDue() const;
    void addView();
    void act();
    void countUse();
    void save() const;

    BadgeOptions options_;
    int times_ = 0, tryTimes_ = 0;  // uses, and constructions of the rate badge
    double rate_ = 0;
    Ref<Group> view_;
    Context ctx_;
};

}  // namespace ruxi::services
