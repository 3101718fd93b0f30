#pragma once

#include <string>
#include <vector>

#include "engine/display/group.h"
#include "lib/scenes/context.h"

namespace ruxi::services {

struct Banner {
    std::string name;  // of its folder: "a.png" the banner, "b.png" the button, "c.png" the picture
    std::string url;
};

// With these defaults nothing is ever shown.
struct AdsConfig {
    double rate = 0;      // chance of a banner at an opening
    int repeatTimes = 0;  // passes through the list
    int coachNums = 0;    // openings before the first banner
    std::vector<Banner> advertisements;
    std::string baseImageDir = "extlib/ruxi_services/ads/images/";
};

// Counts an opening in "ads.data", and may slide a banner up in the bottom right corner. That
// opens a picture, whose button leads through the parental gate to the banner's address.
class Ads : public Group {
  public:
    using Options = AdsConfig;
    explicit Ads(AdsConfig config) : config_(std::move(config)) {}

    Ref<Group> createAdsView(const Banner& banner);

  protected:
    void build() override;

  private:
    const Banner* chooseBanner() const;
    void showBanner(const Banner& banner);
    std::string picture(const Banner& banner, const char* file) const;

    AdsConfig config_;
    Context ctx_;
};

}  // namespace ruxi::services
