/*
 * Fetches a page from the resource folder or over HTTP, has parsePage() cut it into blocks, and
 * shows each block as a row of the scrolled content. request() sets url_, the base for relative
 * links and pictures, and ends in show() or in an event that carries an error. show() fills the
 * rows and stackRows() places them; a picture that arrives later joins its own row and the rows
 * are stacked again. touch() scrolls and flings, and on a tap follow() searches links_ and offers
 * the address to the listener before the browser.
 */
#include "engine/widgets/page_view.h"

#include <algorithm>
#include <cmath>

#include "engine/device/desktop.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/image.h"
#include "engine/display/text_layout.h"
#include "engine/display/touches.h"
#include "engine/draw/outside_picture.h"
#include "engine/files/file.h"
#include "engine/net/address.h"

namespace ruxi {

namespace {

using Kind = PageBlock::Kind;

// In a view 1000 wide, text gets 1000 - 2 * 40 = 920, and a list item 56 less, so 864.
constexpr double pageMargin = 40, indent = 56, linkReach = 10;
constexpr double linkTapDistance = 30;
constexpr double restTime = 100;   // a finger that rested so long flings nothing
constexpr double flingTime = 200;  // a fling goes as far as the finger would in this time
constexpr std::size_t mostPageBytes = 1 << 20, mostPictureBytes = 8 << 20, mostPictures = 12;

const Colour linkColour = Colour::fromHex("3566C9");

struct TextLook {
    double size, gapAbove;
    Font font = Font::system;
};

// A picture takes the last line too, so it stands 30 below its neighbour like a paragraph. Items
// stand closer together, at 22.
TextLook lookOf(Kind kind) {
    if (kind == Kind::title) return {68, 40, Font::systemBold};
    if (kind == Kind::heading) return {52, 52, Font::systemBold};
    return {44, kind == Kind::item ? 22.0 : 30.0};
}

// Where the text next turns bold or plain.
std::size_t endOfLook(const PageBlock& block, std::size_t position) {
    // Expects the bold ranges in the order of the text. With 5 to 9 bold in 20 bytes, position 0
    // gives 5, 5 gives 9 and 9 gives 20. The result lies past any position inside the text, so the
    // loop in addText() moves on.
    for (const TextRange& range : block.bold)
        if (range.end > position) return range.contains(position) ? range.end : range.start;
    return block.text.size();
}

// Empty means success: any status from 200 to 299. A 404 gives "404", and a request that got no
// answer gives its own error.
std::string errorOf(const HttpAnswer& answer) {
    return answer.failed() ? answer.error : answer.status / 100 == 2 ? "" : std::to_string(answer.status);
}

}  // namespace

PageView::PageView(PageViewOptions options)
    : ScrollView(options.x, options.y, options.width, options.height), options_(options) {}

void PageView::build() {
    // Made before the scroll view's own parts, so that it lies beneath them.
    if (options_.hasBackground) createIn<Rect>(*this, 0, 0, width(), height());
    ScrollView::build();
}

void PageView::onRemove() {
    ScrollView::onRemove();
    // The answers' callbacks hold a bare pointer to this view, so no request may outlive it.
    cancelRequests();
    onEvent = nullptr;
}

// --- Loading

void PageView::request(const std::string& url) {
    if (isRemoved()) return;
    // Drops the old page and its pictures too, or a late answer could replace the newer page.
    cancelRequests();
    // Must be set before show(), because loadPicture() resolves addresses against it.
    url_ = url;
    if (url.find("://") == url.npos) {
        if (const std::optional<std::string> html = readFile(url, Folder::resource))
            return show(parsePage(*html));
        report({url, "no such file"});
        return;
    }
    requests_.push_back(
        sendHttp({.url = url, .mostBytes = mostPageBytes}, [this, url](const HttpAnswer& answer) {
            // Relative links now start from the address that answered. A failure is still reported
            // under the address that was asked for.
            url_ = answer.url;
            if (errorOf(answer).empty()) return show(parsePage(answer.body));
            report({url, errorOf(answer)});
        }));
}

void PageView::showNote(const std::string& text) {
    // A page still on its way would otherwise replace the words.
    cancelRequests();
    show({{.kind = Kind::heading, .text = text}});
}

void PageView::cancelRequests() {
    for (const HttpHandle& request : requests_) request.cancel();
    // Finished requests stay in the list until here, so this also resets the count that limits
    // pictures.
    requests_.clear();
}

// A page of the resource folder reaches its files; one from a server never does.
std::string PageView::resolve(const std::string& link) const {
    if (link.starts_with("mailto:") || originOf(link)) return link;
    // In "help/index.html" the link "a.png" becomes "help/a.png". Without a slash, rfind() gives
    // npos, npos + 1 wraps to 0, and the link stays as it is.
    return originOf(url_) ? resolveAddress(url_, link) : url_.substr(0, url_.rfind('/') + 1) + link;
}

void PageView::loadPicture(const Ref<Group>& row, const std::string& source) {
    const std::string url = resolve(source);
    // Files are read only when neither the page nor the picture has an origin. A file without a
    // recorded size leaves its row empty.
    if (!originOf(url_) && !originOf(url)) {
        if (recordedSize(url)) addPicture(*row, loadTexture(url));
        return;
    }
    // The page's own request counts as one, so a page from a server may ask for 12 pictures.
    if (requests_.size() > mostPictures) return;
    requests_.push_back(
        sendHttp({.url = url, .mostBytes = mostPictureBytes}, [this, row](const HttpAnswer& answer) {
            // The loader gets its own copy of the bytes, as the answer is only lent to this
            // callback.
            loadOutsidePicture([bytes = answer.body] { return bytes; },
                               [this, row](const Ref<Texture>& picture) {
                                   // Another page may have been shown by now. The row is held by a
                                   // Ref, so it can still be asked, and that comes before any use
                                   // of the view.
                                   if (row->isRemoved() || !picture) return;
                                   addPicture(*row, picture);
                                   // The row has grown, so all rows below it have to move down.
                                   stackRows();
                               });
        }));
}

// --- Laying out

void PageView::show(std::vector<PageBlock> blocks) {
    content().removeChildren();
    kinds_.clear();
    links_.clear();
    for (const PageBlock& block : blocks) {
        const Ref<Group> row = createIn<Group>(content(), pageMargin, 0);
        // Every block adds one row and one kind, even if its row stays empty. stackRows() relies
        // on both having the same index.
        kinds_.push_back(block.kind);
        block.kind == Kind::picture ? loadPicture(row, block.text) : addText(*row, block);
    }
    stackRows();
    // Stacking keeps the old scroll position, so a new page has to be sent to its top.
    scrollTo(0);
}

// The block is broken into lines as a whole, and shown in runs of one look.
void PageView::addText(Group& row, const PageBlock& block) {
    const TextLook look = lookOf(block.kind);
    const double left = block.kind == Kind::item ? indent : 0;
    // The bold ranges go in as well, so that lines break by the widths that are really drawn.
    const TextLayout layout({.text = block.text,
                             .size = look.size,
                             .font = look.font,
                             .width = width() - 2 * pageMargin - left,
                             .align = block.kind == Kind::title ? TextAlign::centre : TextAlign::left},
                            block.bold);
    const std::vector<TextLine> lines = layout.lines();
    if (block.kind == Kind::item)
        createIn<Circle>(row, indent / 3, lines.front().box.centre().y, 9)->setFillColor(house::sky);
    const Ref<Group> runs = createIn<Group>(row, left, 0);
    for (const TextLine& line : lines)
        for (std::size_t start = line.start; start < line.end;) {
            // With bytes 10 to 14 bold in a line of 30, the runs are 0 to 10, 10 to 14 and 14 to
            // 30. A run also ends with its line, so a link over two lines gets two areas to tap.
            const TextRange run{start, std::min(line.end, endOfLook(block, start))};
            const std::vector<Bounds> boxes = layout.boxesOf(line, run);
            if (!boxes.empty()) addRun(*runs, block, run, boxes.front().united(boxes.back()));
            start = run.end;
        }
}

void PageView::addRun(Group& row, const PageBlock& block, TextRange run, const Bounds& box) {
    // A run has one look throughout, so its first byte is enough to find its link and its weight.
    const auto link = std::ranges::find_if(
        block.links, [&](const PageLink& each) { return each.range.contains(run.start); });
    const bool isLink = link != block.links.end();
    const bool isBold =
        std::ranges::any_of(block.bold, [&](TextRange range) { return range.contains(run.start); });
    const TextLook look = lookOf(block.kind);
    const Vec2 centre = box.centre();
    createIn<Text>(row, {.text = block.text.substr(run.start, run.end - run.start),
                         .x = box.xMin,
                         .y = centre.y,
                         .size = look.size,
                         .font = isBold ? Font::systemBold : look.font,
                         .colour = isLink ? linkColour : house::ink})
        ->anchorX = 0;
    if (!isLink) return;
    createIn<Rect>(row, centre.x, centre.y + 0.6 * look.size, box.width(), 3)->setFillColor(linkColour);
    // An unfilled area over the words, for follow() to find. It keeps the address as written,
    // which is resolved only at the tap.
    links_.push_back(createIn<Rect>(row, centre.x, centre.y, box.width(), box.height()));
    links_.back()->fill = Fill::none();
    links_.back()->name = link->url;
}

void PageView::addPicture(Group& row, const Ref<Texture>& picture) {
    // Pictures shrink to fit but never grow. With room for 920, one of 1840 by 1000 is halved to
    // 920 by 500. The max() keeps a width of 0 from dividing.
    const double room = width() - 2 * pageMargin,
                 scale = std::min(1.0, room / std::max(1, picture->pixelWidth()));
    createIn<Image>(row, Picture(picture), picture->pixelWidth() * scale, picture->pixelHeight() * scale,
                    room / 2)
        ->anchorY = 0;
}

void PageView::stackRows() {
    double bottom = 0;
    for (int i = 0; i < content().count(); ++i) {
        const Ref<DisplayObject> row = content().child(i);
        // A title comes first at 40; if it is 80 high, it ends at 120 and a paragraph after it
        // starts at 150.
        row->y = bottom + lookOf(kinds_[i]).gapAbove;
        bottom = row->y + row->height();
    }
    setContentHeight(bottom + pageMargin);
}

// --- Fingers

bool PageView::touch(TouchEvent& event) {
    const double y = contentToLocal({event.x, event.y}).y, elapsed = event.time - lastTime_;
    if (event.phase == TouchPhase::began) {
        // A further finger is swallowed, so it can't disturb the speed and position of the first.
        if (!touches().touchesOf(*this).empty()) return true;  // one finger scrolls
        touches().setFocus(*this, event.id);
        scrollTo(scrollTop());  // stops a fling
        isDragged_ = false;
        speed_ = 0;
    } else if (!event.isFocused || event.phase == TouchPhase::cancelled) {
        return true;
    } else if (event.phase == TouchPhase::moved) {
        // Stays true once set: a finger that returns to its start after a drag doesn't tap a link.
        isDragged_ |= distance({event.xStart, event.yStart}, {event.x, event.y}) > linkTapDistance;
        // A finger that moves up from 500 to 480 scrolls 20 further down. lastY_ follows even
        // before the drag counts, so the content doesn't jump by the first 30.
        if (isDragged_) scrollTo(scrollTop() + lastY_ - y);
        // Two events of the same time would divide by zero; the earlier speed is kept.
        if (elapsed > 0) speed_ = (lastY_ - y) / elapsed;
    } else if (!isDragged_) {
        follow({event.x, event.y});
    } else if (elapsed < restTime) {
        // A speed of 2 carries the page 2 * 200 = 400 further, and glideTo() stops it at the ends.
        glideTo(scrollTop() + speed_ * flingTime);
    }
    lastY_ = y;
    lastTime_ = event.time;
    return true;
}

void PageView::follow(Vec2 place) {
    // The finger counts as a square of 20 by 20, so a near miss still hits. The first link it
    // meets wins.
    const Bounds finger{place.x - linkReach, place.y - linkReach, place.x + linkReach, place.y + linkReach};
    const auto link = std::ranges::find_if(
        links_, [&](const Ref<Rect>& area) { return area->contentBounds().meets(finger); });
    if (link == links_.end()) return;
    const std::string url = resolve((*link)->name);
    if (!report({.url = url})) openAddress(url);
}

bool PageView::report(const PageEvent& event) {
    const Ref<PageView> self = this;  // the listener may remove it
    // Copied because onRemove() clears onEvent, which would destroy the function while it runs.
    const std::function<bool(const PageEvent&)> listener = onEvent;
    return listener && listener(event);
}

}  // namespace ruxi
