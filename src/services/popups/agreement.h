#pragma once

#include <functional>

#include "engine/display/shape.h"
#include "services/popups/service_popup.h"

namespace ruxi::services {

// Goes on with `then` once the user agreement and the privacy policy are accepted: at once
// when the store doesn't ask or they were accepted before, else after the popup. "Not now"
// ends the program.
void askAgreement(std::function<void()> then);

// The short page with its two buttons. Its links open the long pages above it.
class AgreementAndPrivacyPopup : public ServicePopup {
  public:
    explicit AgreementAndPrivacyPopup(Callback<> onAgree) : onAgree_(std::move(onAgree)) {}

  protected:
    void build() override;

  private:
    Ref<Group> addChoice(const Rect& panel, double side, const std::string& label, const char* colour);
    bool openLink(const std::string& url);
    void accept();

    Callback<> onAgree_;
    Ref<PageView> webview_;
};

// One of the long pages, by its file name.
class AgreementOrPrivacy : public ServicePopup {
  public:
    AgreementOrPrivacy(std::string page, Callback<> onClose)
        : page_(std::move(page)), onClose_(std::move(onClose)) {}

  protected:
    void build() override;

  private:
    std::string page_;
    Callback<> onClose_;
};

}  // namespace ruxi::services
