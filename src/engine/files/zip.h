#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/files/folders.h"

namespace ruxi {

struct ZipAnswer {
    bool failed = true;
    std::vector<std::string> names;  // the files packed or unpacked
};
using ZipDone = std::function<void(const ZipAnswer&)>;

struct ZipPacking {
    std::string zip;
    Folder zipFolder = Folder::documents;
    std::vector<std::string> files;  // packed under these names
    Folder filesFolder = Folder::documents;
};

// Packs files into a zip, which appears when it is whole. A missing file is a
// failure. The callback runs in a later tick.
void packZip(ZipPacking packing, ZipDone done);

struct ZipUnpacking {
    std::string zip;
    Folder zipFolder = Folder::documents;
    std::string into;  // a folder, made when missing
    Folder intoFolder = Folder::documents;
    std::uint64_t mostFiles = 1000;
    std::uint64_t mostBytes = 256 << 20;
};

// Unpacks a zip, all of it or nothing: names that leave the folder, links, broken
// contents and more than the allowed files or bytes are failures and leave nothing
// behind. The callback runs in a later tick, with names relative to the folder.
void unpackZip(ZipUnpacking unpacking, ZipDone done);

}  // namespace ruxi
