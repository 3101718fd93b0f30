#pragma once

#include <optional>
#include <string>

#include "app/courses/character.h"
#include "lib/scenes/scene_info.h"

namespace ruxi {

// Without any of these the screen opens an empty sheet.
struct TutorialDrawParams {
    int pageNo = 1;  // of the list that the screen returns to

    // A saved drawing to go on with: its folder, "data/", name and "/", and the type
    // of its entry in the list of saved drawings.
    std::string dataDir, type;

    // Something to draw on: a picture, or a layout ("…layout.json").
    std::string objectFile;

    // The character of a course. The screen checks it.
    std::optional<Character> character;
    // The child has put it together, so it is work that goes with the lesson.
    bool isOwnCharacter = false;

    // An empty sheet offers drawing together, in place of stickers.
    bool isDualDraw = false;
    // On an invitation: who invited, and its strokes so far.
    std::string originalDeviceId, bytesData;
};

}  // namespace ruxi
