#pragma once

#include <string>
#include <string_view>

#include "engine/files/descriptor.h"
#include "engine/files/folders.h"

namespace ruxi {

enum class StreamStart { empty, atEnd };

// A file written piece by piece, such as the record of a drawing as it grows.
// Pieces are gathered: after a flush others read the file whole and up to date.
// Once a write got lost everything answers false, so that checking the last
// answer is enough.
class FileStream {
  public:
    FileStream() = default;
    ~FileStream() { close(); }

    // Closes what was open before. With StreamStart::empty an old file is emptied.
    bool open(std::string_view name, StreamStart start, Folder folder = Folder::documents);
    bool isOpen() const { return file_.isOpen(); }

    bool write(std::string_view bytes);
    bool flush();
    bool close();  // true when all that was written is in the file

  private:
    Descriptor file_;
    std::string gathered_;
    bool isWhole_ = false;
};

}  // namespace ruxi
