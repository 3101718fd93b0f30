#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/net/http.h"
#include "engine/widgets/page.h"
#include "engine/widgets/scroll_view.h"

namespace ruxi {

struct PageViewOptions {
    double x = 0, y = 0, width = 1000, height = 1000;
    bool hasBackground = true;
};

struct PageEvent {
    std::string url;    // of the link that was tapped, or of the page that failed
    std::string error;  // why it failed; empty for a link
};

// Shows a page of headings, paragraphs, lists, pictures and links, scrolled by finger or
// wheel. Played files find a link by its address as it is written.
class PageView : public ScrollView {
  public:
    using Options = PageViewOptions;
    explicit PageView(PageViewOptions options);

    // Returns true when it has taken a link; the others open in the system's browser.
    std::function<bool(const PageEvent&)> onEvent;

    // An http or https address, or else a file of the resource folder.
    void request(const std::string& url);
    // Shows some words in place of a page.
    void showNote(const std::string& text);

  protected:
    void build() override;
    void onRemove() override;

  private:
    void show(std::vector<PageBlock> blocks);
    void addText(Group& row, const PageBlock& block);
    void addRun(Group& row, const PageBlock& block, TextRange run, const Bounds& box);
    void loadPicture(const Ref<Group>& row, const std::string& source);
    void addPicture(Group& row, const Ref<Texture>& picture);
    void stackRows();
    bool touch(TouchEvent& event) override;
    void follow(Vec2 place);
    bool report(const PageEvent& event);
    std::string resolve(const std::string& link) const;
    void cancelRequests();

    PageViewOptions options_;
    std::string url_;
    std::vector<PageBlock::Kind> kinds_;  // of the rows of the content
    std::vector<Ref<Rect>> links_;        // each named by its address
    std::vector<HttpHandle> requests_;
    // Of the finger that scrolls.
    double lastY_ = 0, lastTime_ = 0, speed_ = 0;
    bool isDragged_ = false;
};

}  // namespace ruxi
