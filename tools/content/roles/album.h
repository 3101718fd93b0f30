/*
 * Hands out the pictures of a role by attachment name, reading a file at its first use. A picture
 * in record_images goes before one in images.
 */
#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "../picture.h"

namespace content {

// The finished pictures of a role, by attachment. Each is read once.
class Album {
  public:
    explicit Album(std::filesystem::path folder) : folder(std::move(folder)) {}
    const Picture& operator()(const std::string& attachment) {
        // A map does not move its entries, so references handed out earlier stay valid when more
        // pictures are added.
        const auto [entry, isNew] = pictures.try_emplace(attachment);
        if (isNew) {
            const std::filesystem::path drawn = folder / "record_images" / (attachment + ".png");
            entry->second = readPicture(exists(drawn) ? drawn : folder / "images" / (attachment + ".png"));
        }
        return entry->second;
    }

  private:
    std::filesystem::path folder;
    std::map<std::string, Picture> pictures;
};

}  // namespace content
