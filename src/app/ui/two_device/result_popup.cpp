/*
 * Lays out the end card from the layout named in the result, and exchanges faces with the partner.
 * The first drawing goes to slot "one" and a second to slot "two"; placeholders_ keeps that order,
 * so received faces land on front() and sent ones on back(). With a single shared drawing both are
 * the same place. Sent and received faces go through the same createEmoji(). build() must have run
 * before popup(), which uses the motion set up there.
 */
#include "app/ui/two_device/result_popup.h"

#include <algorithm>
#include <charconv>

#include "engine/base/random.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "lib/config/texts.h"
#include "lib/graphics/display.h"
#include "lib/layout/psd_ui_manager.h"
#include "lib/media/sound_list.h"
#include "lib/system/screen.h"
#include "lib/system/split.h"
#include "lib/ui/ui.h"

namespace ruxi::two_device {

namespace {

constexpr double cellWidth = 106;
constexpr int mostEmojis = 50;  // on one drawing

// How far a face may lie from the middle of a drawing.
Vec2 reachIn(Vec2 size, const std::string& path) {
    // Throws if the path has no recorded size, so callers pass paths from connectEmojis(). A
    // drawing 300 wide and a face 101 wide give 99.5, floored to 99.
    const PictureSize face = recordedSize(path).value();
    return {std::floor((size.x - face.width) / 2), std::floor((size.y - face.height) / 2)};
}

// Takes the text only if the whole of it is a number: "-12" passes, while "12px", "+5", an empty
// text and a number too big for int give nothing.
std::optional<int> wholeNumber(const std::string& text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

}  // namespace

void ResultPopup::build() {
    const std::string folder = "assets/images/scene/connect/" + options_.result.layout;
    const std::vector<GameDrawing>& drawings = options_.result.drawings;
    name = "result";
    addDimmer(*this, 0.65);
    PsdUiManager uiMgr(scene_, *this, folder + "/layout.json");
    const Ref<LayoutNode> card = uiMgr.layout().require<LayoutNode>("group");
    card->centering();
    putAt(*card, {screen().CX, screen().CY});

    addDrawing(*card, "one", drawings.front());
    if (drawings.size() > 1) addDrawing(*card, "two", drawings.back());
    // A layout with "stars1" needs a result with two drawings, since both scores are read here.
    if (card->getChild("stars1"))
        stars_.emplace(*card, folder + "/images/stars.png", Scores{drawings[0].score, drawings[1].score});
    addEmojiPicker(*card);
    uiMgr.registerButton("group/back", options_.onBack);
    uiMgr.registerButton("group/again", options_.onAgain);
    popupMotion_.emplace(scene_.transMgr, *this, *card);
}

void ResultPopup::popup(Callback<> done) {
    popupMotion_->popup({}, [this, done] { stars_ ? stars_->play(scene_.transMgr, done) : done(); });
}

void ResultPopup::addDrawing(const LayoutNode& card, const char* slot, const GameDrawing& drawing) {
    const Ref<Group> frame = card.require<Group>(slot);
    const Vec2 size{card.info(slot).width, card.info(slot).height};
    if (const Ref<CanvasTexture>& picture = drawing.picture)
        zoomObject(*createIn<Image>(*frame, Picture(picture), picture->width(), picture->height()), size,
                   ZoomMode::clamp);
    // Added after the picture, so that the faces lie over it, and also when there is no picture,
    // so that front() and back() have a place to give.
    placeholders_.push_back({createIn<Group>(*frame), size});
    placeholders_.back().faces->name = "faces";
}

// --- Faces

void ResultPopup::addEmojiPicker(const LayoutNode& card) {
    const Ref<Group> picker = card.require<Group>("emoji/picker");
    const LayoutRecord& room = card.info("emoji/picker");
    int number = 0;
    for (const std::string& path : connectEmojis()) {
        const Ref<ui::Button> cell =
            createIn<ui::Button>(*picker, {.image = path,
                                           .overScale = 0.9,
                                           .onRelease = [=, this] { sendEmoji(path); },
                                           .touchRange = Vec2{cellWidth, room.height}});
        // Counts from the middle of the picker: in a room 1060 wide the first cell sits at 53 -
        // 530 = -477 and the tenth at 477.
        cell->x = (number + 0.5) * cellWidth - room.width / 2;
        cell->name = "emoji-" + std::to_string(++number);
    }
}

void ResultPopup::sendEmoji(const std::string& path) {
    const auto within = [](double reach) {
        return random().whole(-static_cast<int>(reach), static_cast<int>(reach));
    };
    const Vec2 reach = reachIn(placeholders_.back().size, path);
    const int across = within(reach.x), down = within(reach.y);
    // A full drawing refuses the face, and then nothing is sent, so the partner gets no face that
    // is not seen here.
    if (!createEmoji(path, placeholders_.back(), Vec2(across, down))) return;
    SoundLoader.play("connect_common_send");
    options_.onEmoji(path + "," + std::to_string(across) + "," + std::to_string(down));
}

void ResultPopup::onRemoteCreateEmoji(const std::string& payload) {
    constexpr std::size_t longest = 200;
    const std::vector<std::string> fields = splitFields(payload.substr(0, longest), ',');
    // The path must be in the list before reachIn() and the image get it.
    if (fields.size() != 3 || std::ranges::count(connectEmojis(), fields[0]) == 0) return;
    const std::optional<int> across = wholeNumber(fields[1]), down = wholeNumber(fields[2]);
    if (!across || !down) return;
    const Vec2 reach = reachIn(placeholders_.front().size, fields[0]);
    // Holds the place within this device's own slot, whatever numbers came: with a reach of 99,
    // 500 becomes 99.
    const Vec2 place{std::clamp<double>(*across, -reach.x, reach.x),
                     std::clamp<double>(*down, -reach.y, reach.y)};
    if (createEmoji(fields[0], placeholders_.front(), place)) SoundLoader.play("connect_common_bonus");
}

bool ResultPopup::createEmoji(const std::string& path, const Placeholder& placeholder, Vec2 place) {
    // Each face removes itself after 500 + 5000 + 800 = 6300 ms, so a full drawing takes new ones
    // again later.
    if (placeholder.faces->count() >= mostEmojis) return false;
    const Ref<Image> face = createIn<Image>(*placeholder.faces, path, place.x, place.y);
    face->name = "face";
    face->scale(8, 8);
    face->alpha = 0;
    const auto fadeLater = [this](DisplayObject& landed) {
        scene_.transMgr.add(&landed,
                            {.time = 800, .delay = 5000, .alpha = 0, .onComplete = [](DisplayObject& faded) {
                                 faded.removeSelf();
                             }});
    };
    scene_.transMgr.add(face, {.time = 500,
                               .transition = Easing::inExpo,
                               .xScale = 1,
                               .yScale = 1,
                               .alpha = 1,
                               .onComplete = fadeLater});
    return true;
}

}  // namespace ruxi::two_device
