/*
 * Draws one frame of the grid and the marks on it, all placed from the frame's middle. The frame
 * image, picture, badge and tick hang in an inner group, which carries the cell's own button,
 * while the replay button hangs on the cell itself. Disabling the inner button therefore leaves
 * replay working. showPicture() stores the hanger, and from then on a release reaches the owner.
 */
#include "app/ui/scene_webview/cell.h"

#include "engine/display/helpers.h"
#include "engine/display/text.h"
#include "lib/system/screen.h"
#include "lib/ui/component/managed_button.h"
#include "lib/ui/widget.h"

namespace ruxi::webview {

namespace {

constexpr double dotInset = 44, replayInset = 44, badgeInset = 94;

}  // namespace

void Cell::build() {
    face_ = createIn<Group>(*this);
    createIn<Image>(*face_, cellFrameImage);
    // A press sounds in any case, but the release does nothing while no hanger is stored.
    const auto release = [this] {
        if (hanger_) onRelease_(*this);
    };
    component::add<component::ManagedButton>(
        *face_, {.onPress = [this] { owner_.sndMgr.tap(); }, .onRelease = release, .tap = true});
}

Vec2 Cell::frameSize() const {
    const PictureSize size = *recordedSize(cellFrameImage);
    return {size.width, size.height};
}

Ref<Group> Cell::showPicture(PictureHanger hanger, Vec2 border) {
    hanger_ = std::move(hanger);
    const Ref<Group> holder = createIn<Group>(*face_);
    // A badge or tick may be there before the picture arrives, and adding it last would cover
    // them.
    face_->insert(1, holder);  // below the marks
    hanger_(holder, frameSize() - border);
    return holder;
}

void Cell::showDownloads(int count) {
    const Ref<Group> badge = createIn<Group>(*face_, 0, frameSize().y / 2 - badgeInset);
    const Ref<Image> basket = createIn<Image>(*badge, images + "ui7-icon-6-1.png");
    createIn<Text>(*badge, {.text = std::to_string(count),
                            .x = basket->width() / 2 + 8,
                            .size = 0.026 * screen().W,
                            .font = Font::systemBold,
                            .colour = Colour::fromHex("8B5A3C")})
        ->anchorX = 0;
    // The number's width varies with its digits, so the pair is centred once both are in.
    centeringDisplayGroup(*badge);
}

void Cell::tickOff() {
    const Ref<Image> dot = createIn<Image>(*face_, images + "ui7-dian-1.png", frameSize().x / 2 - dotInset,
                                           dotInset - frameSize().y / 2);
    dot->name = "ticked";
    dot->scale(1.5, 1.5);
    component::disable<component::ManagedButton>(*face_);
}

void Cell::addReplayButton(Callback<Group&> onRelease) {
    const Ref<ui::Button> button =
        widget::newEasyButton(*this, owner_,
                              {.image = "assets/images/buttons/video.png",
                               .onRelease = [onRelease](ui::Button& self) { onRelease(self); },
                               .canMoved = true});
    button->x = frameSize().x / 2 - replayInset;
    button->y = frameSize().y / 2 - replayInset;
}

}  // namespace ruxi::webview
