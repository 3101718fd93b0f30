#include "strokes/drawing/canvas_manager.h"

#include <algorithm>
#include <cmath>

#include "engine/display/helpers.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "lib/system/screen.h"
#include "strokes/drawing/pieces.h"
#include "strokes/drawing/wheel.h"
#include "strokes/records/remote_touch.h"
#include "strokes/records/stream_painter.h"

namespace ruxi {

namespace {

constexpr double border = 64;  // around a painting that is made to fit

Vec2 centre() {
    return {screen().CX, screen().CY};
}

Bounds shifted(const Bounds& box, Vec2 way) {
    return {box.xMin + way.x, box.yMin + way.y, box.xMax + way.x, box.yMax + way.y};
}

Vec2 pixelSize(Texture& texture) {
    return {static_cast<double>(texture.pixelWidth()), static_cast<double>(texture.pixelHeight())};
}

// The nearest place for the middle of a picture at which its pixels lie on those of the canvas.
// Between them it would be blurred.
Vec2 onPixelGrid(Vec2 place, Vec2 pictureSize, Vec2 canvasSize) {
    const Vec2 margin = (canvasSize - pictureSize) * 0.5, corner = margin + place;
    return Vec2{std::floor(corner.x + 0.5), std::floor(corner.y + 0.5)} - margin;
}

}  // namespace

void CanvasManager::build() {
    colouringTransform_ = {.position = centre()};
    createIn<Rect>(*this, 0, 0, options_.width, options_.height)->isVisible = false;
    car_ = createIn<Group>(*this);
    body_ = createIn<Group>(*car_);
    for (const int layer : {2, 1}) {
        canvasList_[layer - 1] = createIn<MultitouchCanvas>(*body_, {.width = options_.width,
                                                                     .height = options_.height,
                                                                     .brush = brush_,
                                                                     .layerIndex = layer,
                                                                     .packer = options_.packer});
        listenTo(*canvasList_[layer - 1]);
    }
    colorCanvas().copyNewCanvas(outlineCanvas());
    if (options_.isFreeMode) awaitFirstStroke();
}

void CanvasManager::awaitFirstStroke() {
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { countDown(); }, this);
}

void CanvasManager::listenTo(MultitouchCanvas& canvas) {
    // Removal ends the strokes under way; the page must get no callback for that.
    canvas.addRemovalHook([&canvas] {
        canvas.signals().onTouch.clear();
        canvas.signals().onDraw.clear();
        canvas.signals().onDrawRelease.clear();
        canvas.drawBegan.clear();
        canvas.drawMoved.clear();
        canvas.drawReleased.clear();
        canvas.stamped.clear();
        canvas.strokeEnded.clear();
    });
    canvas.drawBegan.add([this] {
        countStarted_ = true;
        if (options_.isFreeMode) page_.activateColorPannelMask();
    });
    canvas.drawMoved.add([this](double dx, double dy) { page_.paint(dx * dx + dy * dy); });
    canvas.drawReleased.add([this, &canvas] {
        hasDrawData_ = true;
        page_.stopPaint();
        if (options_.isFreeMode && !canvas.hasLocalFinger()) page_.deactivateColorPannelMask();
    });
    canvas.stamped.add([this] {
        if (!makesRoom_ || roomSince_ || isDrawingRemote_) return;
        roomSince_ = engineTime();
        page_.hide();
    });
    canvas.strokeEnded.add([this](CanvasStroke&) {
        if (!makesRoom_) return;
        if (isDrawingRemote_) return page_.quickSave();
        constexpr double longStroke = 350, laterBack = 500;
        const bool wasLong = roomSince_ && engineTime() - *roomSince_ > longStroke;
        roomSince_.reset();
        page_.show(wasLong ? laterBack : 0);
        page_.quickSave();
    });
}

void CanvasManager::countDown() {
    if (isPaused_ || !countStarted_) return;
    nextStepTimer_ -= tickTime;
    if (nextStepTimer_ >= 0 || !hasDrawData_ || !page_.showNextStep()) return;
    isPaintReady_ = true;
    everyTick_.reset();
}

void CanvasManager::cleanTheWorkspaceWhenDrawing() {
    makesRoom_ = true;
}

void CanvasManager::setDrawable(bool isDrawable) {
    for (int i = 0; i < 2; ++i) canvasList_[i]->setDrawable(isDrawable && i == current_);
}

void CanvasManager::setPacker(const Ref<DrawDataPacker>& packer) {
    for (const auto& canvas : canvasList_) canvas->setPacker(packer);
}

// --- The brush

void CanvasManager::shareBrushOf(const CanvasManager& other) {
    brush_ = other.brush_;
    for (const Ref<MultitouchCanvas>& canvas : canvasList_) canvas->setBrush(brush_);
}

void CanvasManager::setBrushMode(BrushMode mode) {
    constexpr double pale = 0.35;
    brush_->setMode(mode);
    for (int i = 0; i < 2; ++i) canvasList_[i]->alpha = mode == BrushMode::erase && i != current_ ? pale : 1;
}

void CanvasManager::setBrushPreset(const BrushPreset& preset) {
    brush_->loadPreset(preset);
    const auto chosen = brushPresetDict_.find(brush_->name);
    if (chosen == brushPresetDict_.end()) return;
    brush_->setSize(chosen->second.size);
    brush_->setSizeChangeConfigScaleBySize(chosen->second.size);
    page_.setSliderValue(chosen->second.sliderValue);
}

void CanvasManager::setBrushSizeScale(double scale) {
    brush_->setSizeScale(scale);
    brush_->setSizeChangeConfigScale(scale);
    brushPresetDict_.insert_or_assign(brush_->name, ChosenSize{brush_->getSize(), page_.sliderValue()});
}

// --- Steps

NewRecords CanvasManager::record() {
    NewRecords records;
    (current_ == 0 ? records.outline : records.color) = getCurrentCanvas().record();
    return records;
}

NewRecords CanvasManager::recordAll() {
    return {outlineCanvas().record(), colorCanvas().record()};
}

void CanvasManager::endUndo() {
    for (const auto& canvas : canvasList_) canvas->endUndo();
}

bool CanvasManager::hasNoRecord() const {
    return outlineCanvas().isEmpty() && colorCanvas().isEmpty() && !arePicturesCounted_;
}

// --- Drawing, and placing stickers

void CanvasManager::moveTo(const Placement& transform, double time) {
    transMgr_.cancel(this);
    transMgr_.add(this, {.time = time,
                         .x = transform.position.x,
                         .y = transform.position.y,
                         .xScale = transform.scale.x,
                         .yScale = transform.scale.y});
}

void CanvasManager::prepareToColor() {
    const Bounds& area = options_.drawingBounds;
    for (const auto& canvas : canvasList_)
        canvas->addDrawingRegion(area.centre().x, area.centre().y, area.width(), area.height());
    colouringTransform_ = Placement::of(*this);
}

void CanvasManager::prepareToDraw() {
    for (const Ref<Sticker>& sticker : attachments()) {
        sticker->setDraggable(false);
        sticker->alpha = 0.5;
        sticker->isVisible = false;
    }
    setDrawable(true);
    isPaused_ = false;
    if (isPaintReady_) {
        artworkBounds_ = getRecordBoundWithTransform();
        paintingBounds_ = getRecordBoundWithTransform({.noStickers = true});
    }
    moveTo(colouringTransform_);
}

void CanvasManager::prepareToAttach() {
    for (const Ref<Sticker>& sticker : attachments()) {
        sticker->setDraggable(true);
        sticker->alpha = 1;
        sticker->isVisible = true;
    }
    for (const auto& canvas : canvasList_) canvas->alpha = 1;  // the eraser had made one pale
    setDrawable(false);
    isPaused_ = true;
    const Bounds painting = getRecordBoundWithTransform({.noStickers = true});
    paintingBounds_ = painting;
    // It shrinks onto its lower edge, or that of the drawing area, to leave room for the sticker tray.
    constexpr double room = 300;
    const double factor =
        (options_.drawingBounds.yMax - screen().T - room) / std::max(painting.height(), 1.0);
    if (factor >= 1) return;
    Placement smaller = colouringTransform_;
    smaller.position.x = x;
    smaller.position.y = std::min(painting.yMax, options_.drawingBounds.yMax) -
                         (painting.yMax - colouringTransform_.position.y) * factor;
    smaller.scale = smaller.scale * factor;
    moveTo(smaller);
}

Placement CanvasManager::placementToFit(const Bounds& painting, double leastScale) const {
    const Bounds& area = options_.drawingBounds;
    const double factor = area.height() / (painting.height() + border);
    if (factor >= 1)
        return {.position = centre() - Vec2{0, std::max(0.0, painting.yMax - area.yMax) + border}};
    // Beside the canvas, which can't be as wide as it likes, no crayon would leave a trace.
    const double scale = std::max({factor, leastScale, std::min(screen().RW / options_.width, 1.0)});
    return {.position = {centre().x, area.centre().y - (painting.centre().y - centre().y) * scale},
            .scale = {scale, scale}};
}

void CanvasManager::setEditTransform(bool noCourse) {
    if (!noCourse) placementToFit(getRecordBound({.noStickers = true})).applyTo(*this);
    prepareToColor();
}

// --- Bounds

// In design coordinates.
Bounds CanvasManager::boundsOf(const DisplayObject& object) const {
    const Transform toOwn = contentTransform().inverse() * object.contentTransform();
    const Vec2 place = toOwn.apply(Vec2{});
    return shifted(object.boundsThrough(toOwn).value_or(Bounds{place.x, place.y, place.x, place.y}),
                   centre());
}

Bounds CanvasManager::getMaxBounds() const {
    constexpr double bottomMargin = 69;
    Bounds area = screen().bounds();
    area.yMax -= bottomMargin;
    return area;
}

Bounds CanvasManager::getRecordBound(const BoundsOptions& which) const {
    const std::optional<Bounds> outline = outlineCanvas().getRecordBound();
    const std::optional<Bounds> color = colorCanvas().getRecordBound();
    Bounds all = outline ? *outline : color.value_or(options_.drawingBounds);
    if (color && !which.outlineOnly) all = all.united(*color);
    if (arePicturesCounted_) all = all.united(options_.drawingBounds);
    if (which.clip) all = all.common(*which.clip);
    if (!which.noStickers)
        for (const Ref<Sticker>& sticker : attachments()) all = all.united(boundsOf(*sticker));
    for (const Photo& photo : photo_) all = all.united(boundsOf(*photo.object));
    return all;
}

Bounds CanvasManager::getRecordBoundWithTransform(const BoundsOptions& which) const {
    const Bounds own = getRecordBound(which);
    const Vec2 place{x, y};
    const double scale = which.ignoreScale ? 1 : xScale;
    const Vec2 first = place + (Vec2{own.xMin, own.yMin} - centre()) * scale;
    const Vec2 last = place + (Vec2{own.xMax, own.yMax} - centre()) * scale;
    return {first.x, first.y, last.x, last.y};
}

Bounds CanvasManager::getClampedRecordBound(BoundsOptions which) const {
    const bool hasClip = which.clip.has_value();
    const Bounds all = getRecordBound(which);
    return hasClip ? all : all.common(screen().bounds());
}

Ref<Container> CanvasManager::prepareToSave() {
    return parent() ? createContainerAround(*parent(), getRecordBoundWithTransform()) : nullptr;
}

// --- Stickers and photos

WheelRack CanvasManager::wheels() const {
    return {car_, getBounds(), getMaxBounds().yMax};
}

void CanvasManager::addPlayerToMiddleLayer(const Ref<DisplayObject>& player) {
    changeParent(player, *body_);
    body_->insert(&outlineCanvas());
}

void CanvasManager::countThePartsThatNoNeedToDraw(const std::vector<Photo>& photos) {
    for (const Photo& photo : photos)
        if (!std::ranges::count(photo_, photo.object, &Photo::object)) photo_.push_back(photo);
}

void CanvasManager::addThePartsThatNoNeedToDraw(const std::vector<Photo>& photos) {
    countThePartsThatNoNeedToDraw(photos);
    for (const Photo& photo : photos) {
        const Vec2 place = car_->contentToLocal(photo.object->localToContent({}));
        photo.object->x = place.x;
        photo.object->y = place.y;
        car_->insert(0, photo.object);
    }
}

// --- Documents

void CanvasManager::restorePicture(MultitouchCanvas& canvas, const Ref<Image>& picture) {
    CanvasTexture& texture = *canvas.texture();
    const Vec2 place = onPixelGrid({}, {picture->width(), picture->height()}, pixelSize(texture));
    picture->x = place.x;
    picture->y = place.y;
    texture.draw(picture);
    texture.invalidate();
}

CanvasManager::Pictures CanvasManager::loadPictures(const std::string& dataDir, Folder folder) {
    return {loadTexture(dataDir + "1.png", folder), loadTexture(dataDir + "2.png", folder)};
}

bool CanvasManager::edit(const std::string& dataDir, Folder folder, bool isTemporary) {
    const std::optional<DrawingDocument> document = loadDrawing(dataDir + "data.json", folder);
    if (!document) return false;
    const DrawingInfo& info = document->info;
    fromTpl = document->fromTpl;
    editTimes = document->editTimes;
    for (const AttachmentRecord& record : info.attachments) {
        if (!recordedSize(record.filename)) {
            lostStickers_.push_back(record);
            continue;
        }
        const Ref<Sticker> sticker = page_.newSticker(*body_, record.name, record.filename);
        record.transform.applyTo(*sticker);
    }
    for (const PhotoRecord& record : info.photos) {
        if (const Ref<Image> image = newPhoto(record)) {
            car_->insert(0, image);
            photo_.push_back({image, record.filename});
        } else {
            lostPhotos_.push_back(record);
        }
    }
    isPaintReady_ = true;
    if (info.isRemote() || isTemporary) return false;
    const Pictures loaded = loadPictures(dataDir, folder);  // side by side
    // Both or none: the strokes are painted where a picture is missing.
    std::array<Ref<Image>, 2> pictures;
    // In whole pixels, as the canvas had them.
    const PictureSize size{std::round(info.canvasSize.x), std::round(info.canvasSize.y)};
    for (int i = 0; i < 2; ++i)
        pictures[i] = createImageFromFile(dataDir + std::to_string(i + 1) + ".png", folder, size);
    const bool areThere = pictures[0] && pictures[1];
    for (int i = 0; i < 2; ++i) {
        if (areThere)
            restorePicture(*canvasList_[i], pictures[i]);
        else if (pictures[i])
            pictures[i]->removeSelf();
    }
    return areThere;
}

DrawingInfo CanvasManager::toData() const {
    DrawingInfo info{.canvasSize = {options_.width, options_.height},
                     .canvasTransform = Placement::of(getCurrentCanvas()),
                     .attachments = lostStickers_,
                     .photos = lostPhotos_,
                     .bounds = artworkBounds_,
                     .paintBounds = paintingBounds_,
                     .courseFile = "course.json"};
    for (const Ref<Sticker>& sticker : attachments()) info.attachments.push_back(sticker->toRecord());
    for (const Photo& photo : photo_)
        info.photos.push_back(
            {photo.filename, {photo.object->width(), photo.object->height()}, Placement::of(*photo.object)});
    return info;
}

void CanvasManager::drawRecordData(const DrawingLayers& layers) {
    for (int i = 0; i < 2; ++i) canvasList_[i]->drawRecordData(layers[i], DrawingInfo().version);
}

void CanvasManager::drawRecordDataLocally(DrawDataReader& reader, bool isFake) {
    StreamPainter(std::vector<Ref<MultitouchCanvas>>(canvasList_.begin(), canvasList_.end()), isFake)
        .paintAll(reader);
    if (!hasNoRecord()) countStarted_ = hasDrawData_ = true;
}

bool CanvasManager::drawRemoteData(std::string_view text) {
    const std::optional<RemoteTouch> touch = readRemoteTouch(text);
    return touch && drawRemoteTouch(*touch);
}

bool CanvasManager::drawRemoteTouch(const RemoteTouch& touch) {
    const TouchEvent event{
        .phase = touch.phase, .id = touch.id, .x = touch.place.x, .y = touch.place.y, .isFake = true};
    const bool begins = touch.phase == TouchPhase::began;
    const BaseBrush brush = begins && touch.brush ? BaseBrush(*touch.brush) : *brush_;
    isDrawingRemote_ = true;
    const bool isDrawn = canvasList_[touch.layer - 1]->touchRemote(event, brush);
    isDrawingRemote_ = false;
    if (!isDrawn) return false;
    countStarted_ = true;
    if (touch.phase == TouchPhase::ended) hasDrawData_ = true;
    return true;
}

void CanvasManager::endRemoteFingers() {
    for (const auto& canvas : canvasList_) canvas->endRemoteFingers();
}

// --- A picture of it all

Ref<CanvasTexture> CanvasManager::createPicture(double border, double widest) const {
    if (hasNoRecord() && attachments().empty() && photo_.empty()) return nullptr;
    const Bounds all = getRecordBound();
    // Stickers may lie beside the widest sheet: then the picture is coarser, and still has them.
    const Vec2 size{std::min(std::round(all.width() + 2 * border), 2 * largestCanvas),
                    std::min(std::round(all.height() + 2 * border), 2 * largestCanvas)};
    const double pixelsPerUnit = std::min({1.0, widest / size.x, largestCanvas / size.y});
    const Ref<CanvasTexture> picture(new CanvasTexture(size.x, size.y, pixelsPerUnit));
    const Vec2 sheet = pixelSize(*outlineCanvas().texture());
    const Vec2 middle = onPixelGrid(all.centre() - centre(), size, sheet);
    const auto draw = [&](const Ref<DisplayObject>& copy) {
        if (!copy) return;
        copy->x -= middle.x;
        copy->y -= middle.y;
        picture->draw(copy);
    };
    const DrawingInfo info = toData();
    for (auto photo = info.photos.rbegin(); photo != info.photos.rend(); ++photo) draw(newPhoto(*photo));
    for (const Ref<MultitouchCanvas>& canvas : {canvasList_[1], canvasList_[0]})
        draw(new Image(Picture(canvas->texture()), sheet.x, sheet.y));
    for (const AttachmentRecord& sticker : info.attachments) draw(newPlainSticker(sticker));
    picture->invalidate();
    return picture;
}

}  // namespace ruxi
