/*
 * Shows a card with a tile for each wanted device nearby and passes the chosen id to
 * choice_.onSelect. build() starts the link's search and has update() run in each frame;
 * onRemove() stops the search. update() compares the devices found with shown_, and layOut()
 * rebuilds the tiles when these differ. An index in shown_ is a place in the grid, and an empty
 * entry is a gap. The footer holds this device and, where they apply, a new window and the network
 * switch, and new windows go through select() as well.
 */
#include "lib/link/device_list.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/app/engine.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/image.h"
#include "engine/display/touches.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "lib/config/texts.h"
#include "lib/graphics/display.h"
#include "lib/link/bridge.h"
#include "lib/link/reach_choice.h"
#include "lib/popups/calculater.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/widget.h"

namespace ruxi {

namespace {

constexpr Vec2 cardSize{1300, 1500};
// Measured from the middle of the card, with y growing downwards: at a height of 1500 its edges
// lie at -750 and 750.
constexpr double titleY = -620, gridY = -130, footerY = 490, labelY = 650;
constexpr double tileStep = 390, footerStep = 400;
// Fills the crowded grid of four by three in layOut(); the two must change together.
constexpr std::size_t mostTiles = 12;

const Translations ownDeviceText = {{"default", "This is you"}, {"zh_hans", "这是你"}};
const Translations newWindowText = {{"default", "New window"}, {"zh_hans", "新窗口"}};
const Translations networkText = {{"default", "Home network"}, {"zh_hans", "家庭网络"}};

// Of what the device calls itself: it looks the same everywhere. FNV-1a, since std::hash may differ
// between two builds.
std::uint32_t hashOf(const std::string& deviceId) {
    std::uint32_t hash = 2166136261u;
    for (const unsigned char byte : ownIdOf(deviceId)) hash = (hash ^ byte) * 16777619u;
    // Callers take small remainders, which lean on the low bits. The lowest bit of the unshifted
    // hash depends on nothing but the lowest bits of the bytes, so the bottom eight are dropped.
    return hash >> 8;
}

// A pad or a TV with the device's sticker on its screen. The colour of the screen tells
// most devices apart that have the same sticker.
void addDevicePicture(Group& parent, const NearbyDevice& device) {
    constexpr std::array colours = {"FFE59B", "AEE0AD", "9BD6F2", "FAB9D5", "BFA5E6"};
    const bool isTv = device.type == DeviceType::tv;
    const Vec2 size = isTv ? Vec2{268, 188} : Vec2{216, 248};
    const double y = isTv ? 8 : -16;
    createIn<Image>(parent, dialogPicture(isTv ? "tv" : "pad"));
    const Ref<Rect> glass = createIn<Rect>(parent, 0, y, size.x, size.y, 24);
    // Colour and sticker come from the same hash, but 5 and 12 share no factor, so all 60 pairs
    // can occur. A hash of 17 gives colour 2 and sticker 5, the frog, counting from 0.
    glass->setFillColor(Colour::fromHex(colours[hashOf(device.id) % colours.size()]));
    glass->strokeWidth = 8;
    glass->strokeColour = house::ink;
    const Ref<Image> sticker = createIn<Image>(parent, deviceSticker(device.id), 0, y);
    // Leaves a margin inside the glass: the sticker is scaled for 244 by 168 on a TV and 192 by
    // 228 on a pad.
    const Vec2 factor = getObjectScaleValue({sticker->width(), sticker->height()}, size - Vec2{24, 20});
    sticker->scale(factor.x, factor.y);
}

}  // namespace

std::string deviceSticker(const std::string& deviceId) {
    // Order and number decide who gets which sticker. After a change here, two builds would show
    // the same device differently.
    constexpr std::array names = {"cat",  "hen", "fish", "snail",    "bee",   "frog",
                                  "bear", "owl", "pig",  "hedgehog", "ghost", "robot"};
    return std::string("assets/images/scene/draw/export/pasters/") + names[hashOf(deviceId) % names.size()] +
           ".png";
}

void DeviceList::build() {
    name = "devices";
    // Remembered so that update() can close the list once another view has taken over.
    screenView_ = currentView();
    addVeil(*this, house::shade);
    blockTouches(*this);
    addCard();
    addFooter();
    // Needed even with no device: update() lays out only after a change, and without this the
    // magnifier would not appear until one is found.
    layOut();
    card_->scale(0.8, 0.8);
    ctx_.transMgr.add(card_, {.time = 200, .transition = Easing::outBack, .xScale = 1, .yScale = 1});
    if (DeviceLink* const link = bridge().link()) link->search(true);
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { update(); }, this);
}

void DeviceList::onRemove() {
    // Asked for again rather than kept, since the link may have been closed in the meantime.
    if (DeviceLink* const link = bridge().link()) link->search(false);
    ctx_.transMgr.cancelAll();
    touches().endDoubleTap();
}

void DeviceList::addCard() {
    card_ = createIn<Group>(*this, screen().CX, screen().CY);
    createIn<Rect>(*card_, 0, 12, cardSize.x + 12, cardSize.y + 12, 54)->setFillColor(house::shadow);
    const Ref<Rect> paper = createIn<Rect>(*card_, 0, 0, cardSize.x, cardSize.y, 48);
    paper->setFillColor(house::paper);
    paper->strokeWidth = 12;
    paper->strokeColour = house::ink;
    // The plate is 1204 by 820 and holds either grid: three by two takes 1170 by 780, and four by
    // three at a scale of 0.68 takes about 1061 by 796.
    createIn<Rect>(*card_, 0, gridY, cardSize.x - 96, 2 * tileStep + 40, 40)->setFillColor(house::cloud);
    createIn<Text>(*card_, {.text = connectText("common", "devices_title"),
                            .y = titleY - 10,
                            .size = 68,
                            .font = Font::systemBold,
                            .colour = house::ink});
    const Ref<ui::Button> close = widget::newEasyButton(
        *card_, ctx_, {.image = "assets/images/buttons/close.png", .onRelease = [this] { removeSelf(); }});
    close->translate(cardSize.x / 2 - 24, 24 - cardSize.y / 2);
    tiles_ = createIn<Group>(*card_, 0, gridY);
}

void DeviceList::addFooter() {
    const bool hasWindows = bridge().link() && bridge().link()->canOpenWindow();
    const bool hasSwitch = choice_.hasSwitch && !reachChoice().isFixed;
    // The flags count as 0 or 1, which keeps the row centred. Alone, the own device stands at 0;
    // with one neighbour they stand at -200 and 200; with both, at -400, 0 and 400.
    double x = -footerStep * (hasWindows + hasSwitch) / 2;

    const Ref<Group> own = createIn<Group>(*card_, x, footerY);
    addDevicePicture(*own, {bridge().getLocalDeviceId()});
    own->scale(0.68, 0.68);
    addLabel(translated(ownDeviceText), {x, labelY});
    if (hasWindows) {
        x += footerStep;
        const auto open = [this] {
            engine().makeRoom();  // first, since whoever is invited is told the size
            // The id belongs to a window that does not exist yet; it takes the same way as the id
            // of a device found nearby.
            select(bridge().promiseWindow());
        };
        widget::newEasyButton(
            *card_, ctx_,
            {.image = dialogPicture("new-window"), .onRelease = [this, open] { askGrownUp(open); }})
            ->translate(x, footerY);
        addLabel(translated(newWindowText), {x, labelY});
    }
    if (hasSwitch) {
        x += footerStep;
        addSwitch({x, footerY});
        addLabel(translated(networkText), {x, labelY});
    }
}

void DeviceList::addLabel(const std::string& text, Vec2 place) {
    createIn<Text>(*card_, {.text = text, .x = place.x, .y = place.y, .size = 46, .colour = house::ink});
}

void DeviceList::askGrownUp(Callback<> onPass) {
    createIn<Calculater>(*this, std::move(onPass), nullptr, Calculater::Kind::strict);
}

// Anybody may turn it off, only a grown-up on.
void DeviceList::addSwitch(Vec2 place) {
    // Picture and action are fixed when the button is made. Each turn therefore removes the
    // button, found by its name, and adds a new one that reads reachChoice() again.
    const bool isOn = reachChoice().reach == Reach::network;
    const auto turn = [this, place, isOn] {
        switchNetwork(!isOn);
        card_->child("network")->removeSelf();
        addSwitch(place);
    };
    const auto onRelease = [this, turn, isOn] { isOn ? turn() : askGrownUp(turn); };
    const Ref<ui::Button> button = widget::newEasyButton(
        *card_, ctx_, {.image = dialogPicture(isOn ? "network-on" : "network-off"), .onRelease = onRelease});
    button->name = "network";
    button->translate(place.x, place.y);
}

void DeviceList::update() {
    if (currentView() != screenView_) return removeSelf();
    if (searching_) {
        // A full circle takes 2 pi times 400 ms, about 2.5 seconds. The circle is drawn round the
        // origin of the magnifier's own group, so it needs no knowledge of the grid.
        constexpr double radius = 18, turnTime = 400;  // ms a radian
        searching_->x = radius * std::cos(engineTime() / turnTime);
        searching_->y = radius * std::sin(engineTime() / turnTime);
    }
    // Without a link nothing counts as found, and the tiles disappear.
    const std::vector<NearbyDevice> found =
        bridge().link() ? bridge().link()->devices() : std::vector<NearbyDevice>();
    const auto isFree = [](const std::optional<NearbyDevice>& place) { return !place; };
    const auto isStrangers = [](const std::optional<NearbyDevice>& place) {
        return place && bridge().isStranger(addressOf(place->id));
    };
    // Starts from what is shown, so devices that stay keep their index. When B leaves A, B, C, a
    // gap remains between A and C; when C goes as well, the empty end is cut off and A is left.
    std::vector<std::optional<NearbyDevice>> next = shown_;
    for (std::optional<NearbyDevice>& place : next)
        if (place && std::ranges::count(found, *place) == 0) place.reset();
    while (!next.empty() && !next.back()) next.pop_back();
    for (const NearbyDevice& device : found) {
        const bool isWanted =
            device.id != choice_.excludedId && (choice_.includesTvs || device.type == DeviceType::pad);
        if (!isWanted || std::ranges::count(next, device) > 0) continue;
        // New devices go to the end while there are fewer than twelve entries, so D joins A, gap,
        // C in fourth place. With twelve, the first gap is used; failing that, a device that is no
        // stranger takes the place of the first stranger. Otherwise the device is left out and
        // tried again in the next frame.
        if (next.size() < mostTiles)
            next.emplace_back(device);
        else if (const auto gap = std::ranges::find_if(next, isFree); gap != next.end())
            *gap = device;
        else if (const auto place = std::ranges::find_if(next, isStrangers);
                 place != next.end() && !bridge().isStranger(addressOf(device.id)))
            *place = device;
    }
    // layOut() replaces every tile, so running it in each frame would take a button away under the
    // finger.
    if (next == shown_) return;
    shown_ = std::move(next);
    layOut();
}

// Three by two, or smaller and four by three. The magnifier takes the first free place.
void DeviceList::layOut() {
    // Gaps count too, as they take up places.
    const bool isCrowded = shown_.size() > 6;
    const std::size_t columns = isCrowded ? 4 : 3, rows = isCrowded ? 3 : 2;
    const auto placeOf = [&](std::size_t index) {
        // Centres the grid on the origin. In three by two, index 4 is column 1 of row 1, counting
        // from 0, and lands at 0,195; in four by three, index 0 lands at -585,-390 before the
        // group's scale.
        return Vec2{index % columns - (columns - 1) / 2.0, index / columns - (rows - 1) / 2.0} * tileStep;
    };
    tiles_->removeChildren();
    tiles_->xScale = tiles_->yScale = isCrowded ? 0.68 : 1;
    for (std::size_t i = 0; i < shown_.size(); ++i) {
        if (!shown_[i]) continue;
        // A copy for the callback, which can outlast this entry of shown_.
        const std::string id = shown_[i]->id;
        const Ref<ui::Button> tile = widget::newEasyButton(
            *tiles_, ctx_, {.image = dialogPicture("tile"), .onRelease = [this, id] { select(id); }});
        addDevicePicture(tile->face(), *shown_[i]);
        tile->name = "device-" + id;
        tile->translate(placeOf(i).x, placeOf(i).y);
    }
    // The old magnifier went with the other children, and update() must not move it any more.
    searching_ = nullptr;
    // With exactly 6 or 12 entries the grid is full; a seventh entry already switches to twelve
    // places.
    if (shown_.size() == columns * rows) return;
    // With no device it sits in the middle of the grid, otherwise in the place after the last
    // entry.
    const Vec2 free = shown_.empty() ? Vec2{} : placeOf(shown_.size());
    searching_ = createIn<Image>(*createIn<Group>(*tiles_, free.x, free.y), dialogPicture("searching"));
}

void DeviceList::select(const std::string& deviceId) {
    // Removal may let go of the last other reference to the list, yet choice_ is still needed
    // afterwards.
    const Ref<DeviceList> alive(this);
    const std::string chosen = deviceId;  // the button's callback owns the original
    removeSelf();
    // Another window on this display may be covered. First, since whoever is invited is told the size.
    if (addressOf(chosen).empty()) engine().shareDisplay();
    choice_.onSelect(chosen);
}

}  // namespace ruxi
