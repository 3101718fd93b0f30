#pragma once

#include <string>

#include "engine/display/group.h"
#include "engine/display/image.h"
#include "lib/ui/component/component.h"

// Ways to show resource pictures. All throw for a picture or frame that is not there.
namespace ruxi::spare {

// Stretched over the usable area.
Ref<Image> addFullScreenBackground(Group& group, const std::string& path);

// A picture that can be touched on at least 170 units each way: a small one lies in a group with an
// invisible rectangle.
Ref<DisplayObject> newTouchableImage(Group& parent, const std::string& path);
// The same with a touch behaviour.
template <class B>
Ref<DisplayObject> newImageButton(Group& parent, const std::string& path, typename B::Options options = {}) {
    const Ref<DisplayObject> button = newTouchableImage(parent, path);
    component::add<B>(*button, std::move(options));
    return button;
}

// One frame of a sheet, named after it. The sheet is given by its picture or by its JSON file.
Ref<Image> createImageFrame(Group& parent, const std::string& frameName, std::string sheetPath,
                            Folder folder = Folder::resource);

// Saves a resource picture as a PNG file of its recorded size.
bool copyResourceImageFile(const std::string& path, const std::string& to,
                           Folder toFolder = Folder::documents);

}  // namespace ruxi::spare
