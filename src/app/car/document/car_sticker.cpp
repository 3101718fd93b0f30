#include "app/car/document/car_sticker.h"

#include "lib/graphics/pictures.h"
#include "skeleton/view/spine_animation.h"

namespace ruxi::car {

CarSticker::CarSticker(const CatalogueEntry& entry) : Sticker(entry.filename, entry.source()), entry_(entry) {
    typeName = entry.typeName();
    isParticle = entry.particle;
    isAlarm = entry.alarm;
}

CarSticker::~CarSticker() = default;

void CarSticker::build() {
    if (entry_.sprite)
        sprite_ = newSprite(*this, filename);
    else if (entry_.spine)
        skeleton_ = createIn<SpineAnimation>(*this, filename);
    else
        Sticker::build();
    setPlaying(false);

    const Bounds box = localBounds().value_or(Bounds{});
    frame_ = createIn<Rect>(*this, box.centre().x, box.centre().y, box.width(), box.height());
    frame_->fill = Fill::none();
    frame_->strokeColour = course::selectedStrokeColor;
}

void CarSticker::setPlaying(bool isPlaying) {
    if (isPlaying) {
        if (sprite_) sprite_->play();
        if (skeleton_) skeleton_->play(0, "animation", {.loop = true});
        return;
    }
    if (sprite_) {
        sprite_->pause();
        sprite_->setFrame(0);
    }
    if (skeleton_) {
        skeleton_->resetToSetup();
        skeleton_->updateNow(0);
    }
}

void CarSticker::setPaused(bool isPaused) {
    if (sprite_) sprite_->timeScale = isPaused ? 0 : 1;
    if (skeleton_) isPaused ? skeleton_->pause() : skeleton_->resume();
}

AttachmentRecord CarSticker::toRecord() const {
    AttachmentRecord record = Sticker::toRecord();
    record.isSprite = entry_.sprite;
    record.isSpine = entry_.spine;
    return record;
}

}  // namespace ruxi::car
