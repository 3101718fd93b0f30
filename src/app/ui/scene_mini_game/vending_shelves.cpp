/*
 * Builds the pager that shows the characters for sale, three rows of two boxes to a page. The
 * pager calls back for each cell, which draws the board of its row if it is the first in it, and
 * then a box with the character's thumbnail. Releasing a box passes its index and face to
 * onChoose. The recorded size of the box picture sets where the window and the boards lie.
 */
#include "app/ui/scene_mini_game/vending_shelves.h"

#include "app/ui/scene_mini_game/machine.h"
#include "engine/display/image.h"
#include "lib/ui/ui.h"

namespace ruxi::mini_game {

namespace {

constexpr const char* boxImage = "assets/images/scene/game/vending_machine/images/cell_base.png";
constexpr const char* boardImage = "assets/images/scene/game/vending_machine/images/platform.png";
constexpr double awningRoom = 80, nextRowRoom = 200;
constexpr int shelfRows = 3, shelfColumns = 2;
constexpr double boardOverlap = 14;  // by which a box stands on its board
constexpr double tallThumbnailTop = 20;

Vec2 boxSize() {
    const PictureSize size = recordedSize(boxImage).value();
    return {size.width, size.height};
}

void addBox(Group& group, const Character& character, int index, const OnChoose& onChoose) {
    const Ref<ui::Button> box = createIn<ui::Button>(
        group, {.image = boxImage,
                .overScale = 1,
                .onRelease = [onChoose, index](ui::Button& button) { onChoose(index, button.face()); },
                .canMoved = true});
    box->name = "character " + std::to_string(index + 1);
    const Vec2 place = windowPlace();
    const Ref<Container> window = createIn<Container>(box->face(), place.x, place.y, cardSize.x, cardSize.y);
    const Ref<Image> thumbnail = createIn<Image>(*window, thumbnailOf(character));
    // One that is too tall shows its head.
    if (thumbnail->height() > cardSize.y)
        thumbnail->y = (thumbnail->height() - cardSize.y) / 2 + tallThumbnailTop;
}

}  // namespace

// A box is drawn with its right and lower side showing, so its window lies off its middle.
Vec2 windowPlace() {
    // A quarter of the difference is half of the way to the upper left corner. For a box 40 wider
    // than the card the window moves 10 to the left, leaving 10 on its left and 30 on its right.
    return (cardSize - boxSize()) * 0.25;
}

Ref<PagerSlideView> addShelves(const LayoutNode& layout, const std::vector<Character>& characters,
                               const OnChoose& onChoose) {
    // The characters are copied into the closure, because the pager keeps it and the reference
    // need not outlive this call.
    const auto renderCell = [characters, onChoose](Group& group, const PagerSlideViewCell& cell) {
        // The first cell of a row draws the board for the whole row: index 4 does so for 4 and 5.
        // Subtracting cell.x brings the board back from the cell to x 0 of the pager. It is
        // created before the box, so that the box stands in front.
        if (cell.index % shelfColumns == 0)
            createIn<Image>(group, boardImage, -cell.x, boxSize().y / 2 - boardOverlap)->anchorY = 0;
        // A blank cell has no character, so this check has to come before the lookup: with five
        // characters, index 5 would be past the end.
        if (!cell.isBlank) addBox(group, characters[cell.index], cell.index, onChoose);
    };
    const LayoutRecord& area = layout.info("scrollView");
    return createIn<PagerSlideView>(*layout.require<Group>("scrollView"),
                                    {.width = area.width,
                                     .height = area.height,
                                     .rows = shelfRows,
                                     .columns = shelfColumns,
                                     .totalRecordNum = static_cast<int>(characters.size()),
                                     .margins = {.top = awningRoom, .bottom = nextRowRoom},
                                     .direction = Direction::vertical,
                                     .autoBlank = true,   // an empty row has its board too
                                     .joinsPages = true,  // a child sees that there is more
                                     .cellRender = renderCell});
}

}  // namespace ruxi::mini_game
