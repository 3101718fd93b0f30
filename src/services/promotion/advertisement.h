#pragma once

#include "engine/files/json.h"
#include "services/popups/service_popup.h"

namespace ruxi::services {

struct AdvertisementOptions {
    double x = 0, y = 0;
    double ratio = 1;  // of its size
};

// An icon for the ad that the maker's server names. It pulses until the ad has been looked at,
// opens it behind the parental gate, and hides after the third time. Its state is "ad.cache".
class Advertisement : public Group {
  public:
    using Options = AdvertisementOptions;
    explicit Advertisement(AdvertisementOptions options)
        : Group(options.x, options.y), ratio_(options.ratio) {}

    // Counts one opening; every tenth asks the server, in test mode each one.
    void updateOpenTimes();
    int getOpenTimes() const { return openTimes_; }

    void get();  // asks the server
    void updateIcon();
    void showAd();

  protected:
    void build() override;

  private:
    void take(const Json& ad);
    void openGate();
    void save() const;

    double ratio_;
    Context ctx_;
    int openTimes_ = 0;
    int touchTimes_ = 0;  // passes through the gate for this ad
    Json ad_;             // the last valid one
};

// An ad's page over the whole screen, below a bar with its title.
class Webview : public ServicePopup {
  public:
    Webview(std::string title, std::string url, double ratio)
        : title_(std::move(title)), url_(std::move(url)), ratio_(ratio) {}

  protected:
    void build() override;

  private:
    std::string title_, url_;
    double ratio_;
};

}  // namespace ruxi::services
