#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/files/cipher.h"
#include "engine/files/descriptor.h"
#include "engine/files/mapped_file.h"

namespace ruxi {

struct ArchiveOptions {
    std::optional<std::string> key;  // with one the payloads are enciphered
    std::string signature = "ruxipemo";
};

// One file that holds many, each under its path. Reads may come from any thread.
class Archive {
  public:
    Archive() = default;  // holds nothing

    // Reads the headers only. Nothing when the file is no archive of this
    // signature, or the key is empty. Of a file that was cut off the entries
    // present are used.
    static std::optional<Archive> open(const std::string& path, const ArchiveOptions& options = {});

    std::size_t size() const { return payloads_.size(); }
    bool has(std::string_view name) const { return payloads_.contains(name); }
    std::vector<std::string> names() const;  // sorted
    std::optional<std::string> read(std::string_view name) const;

  private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };

    MappedFile file_;
    std::optional<Cipher> cipher_;
    std::unordered_map<std::string, std::string_view, Hash, std::equal_to<>> payloads_;
};

// Builds an archive beside its target and puts it in place once it is whole.
class ArchiveWriter {
  public:
    explicit ArchiveWriter(std::string path, const ArchiveOptions& options = {});
    ~ArchiveWriter();

    bool add(std::string_view name, std::string_view bytes);
    bool finish();  // false when anything got lost; an older archive is then still there

  private:
    std::string header() const;

    std::string path_;
    std::string signature_;
    std::optional<Cipher> cipher_;
    Descriptor file_;
    std::size_t count_ = 0;
    bool isWhole_ = false;
};

// For an installed copy: from now on all resources are read from this archive in the resource folder, and
// from nowhere else. Returns false when it can't be opened; then there are no resources. Sounds are read by
// their libraries and stay plain files.
bool serveResourcesFromArchive(const std::string& name = "data.bin", const ArchiveOptions& options = {});
void serveResourcesFromFolder();

// The archive that serves the resource folder, or none.
const Archive* resourceArchive();

}  // namespace ruxi
