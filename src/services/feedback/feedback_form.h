#pragma once

#include <memory>

#include "engine/widgets/text_box.h"
#include "lib/layout/layout_node.h"
#include "services/popups/service_popup.h"

namespace ruxi::services {

// What has been typed. It is kept in "input_tmp" from a submit attempt until one succeeds.
struct FeedbackInput {
    std::string content, email, name;

    static FeedbackInput load();
    void save() const;
};

// A text box for a suggestion or a complaint, which goes to the maker's server after a
// challenge. A closed form removes itself; removing it cancels its request.
class FeedbackForm : public ServicePopup {
  public:
    // `onSent` comes when the thanks have been read.
    FeedbackForm(std::shared_ptr<FeedbackInput> input, std::string language, Callback<> onSent)
        : input_(std::move(input)), language_(std::move(language)), onSent_(std::move(onSent)) {}

  protected:
    void build() override;
    void onRemove() override;

  private:
    void addTexts(const LayoutNode& layout);
    void addField(const LayoutNode& layout);
    void addSubmitButton(const LayoutNode& layout);
    void submit();
    void thank();
    void complain(const char* textKey);
    void close();

    std::shared_ptr<FeedbackInput> input_;
    std::string language_;
    Callback<> onSent_;
    Ref<TextBox> field_;
    HttpHandle request_;
};

}  // namespace ruxi::services
