#include "app/car/vehicles/blocks.h"

#include "app/car/document/car_config.h"
#include "app/car/vehicles/wheel_maker.h"
#include "lib/system/path_info.h"

namespace ruxi::car {

namespace {

// The scenes with block cars are shown at half size, so the cars are built twice as large.
constexpr double blockScale = 2;

class StockBlocks : public BlockCatalogue {
    BlockType getBlockType(const std::string& name) const override {
        if (isStockWheel(wheelImages + name)) return BlockType::wheel;
        return findAttachment(name) ? BlockType::paster : BlockType::body;
    }
    bool checkEllipticalWheel(const std::string& name) const override {
        const std::optional<PictureSize> size = recordedSize(wheelImages + name);
        return size && size->width != size->height;
    }
    std::string getBlockPath(const std::string& name) const override {
        return (isStockWheel(wheelImages + name) ? wheelImages : attachmentImages) + name;
    }
};

}  // namespace

const BlockCatalogue& stockBlocks() {
    static const StockBlocks catalogue;
    return catalogue;
}

Ref<Group> loadSimpleCar(Group& parent, const std::string& courseDir) {
    const Ref<Group> blocks = createIn<Group>(parent);
    const Ref<Image> body = createIn<Image>(*blocks, courseDir + "body.png");
    body->name = "body";
    body->scale(blockScale, blockScale);
    for (const WheelRecord& wheel : courseWheels(courseDir)) {
        const Vec2 size = wheel.size * blockScale, place = wheel.transform.position * blockScale;
        createIn<Image>(*blocks, Picture(wheel.filename), size.x, size.y, place.x, place.y)->name =
            pathinfo(wheel.filename).filename;
    }
    return blocks;
}

}  // namespace ruxi::car
