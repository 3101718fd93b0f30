#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/cipher.h"
#include "engine/files/folders.h"
#include "engine/files/json.h"

namespace ruxi {

// The program's saved data: JSON values, one in each file.
//
// A name without "/" in the documents folder is kept enciphered, as that name and
// "_c"; a plain file found there is read too, until the next save. All others, the
// files of drawings among them, are plain. A save that was broken off leaves the
// old value. A damaged file never reads as an empty one that the next save would
// make final: it is set aside as name + ".bad", and reported.
//
// Every operation leaves its name in `errorMsg` of the configuration, for error
// reports; never what the files hold.
class DataManager {
  public:
    // For the start of the program, before anything is read. Without a key one is
    // made for this installation, and kept in its documents folder.
    void open(const std::string& key);

    // True once the value is safe on the disk. Null and false are not kept: they
    // would read like a missing file.
    bool save(const std::string& name, const Json& value, Folder folder = Folder::documents);
    // The same for later: the answer writes the value as it is now, also beside the main
    // thread.
    std::function<bool()> prepareSave(const std::string& name, const Json& value,
                                      Folder folder = Folder::documents);

    // Nothing when there is no such file, or no value in it.
    std::optional<Json> loadJson(const std::string& name, Folder folder = Folder::documents);
    // The same with a value for the first time, which is saved when the file is missing.
    Json load(const std::string& name, const Json& initial, Folder folder = Folder::documents);

    // A saved value in either form.
    bool existsCompatibly(const std::string& name, Folder folder = Folder::documents) const;
    bool deleteCompatibly(const std::string& name, Folder folder = Folder::documents);

    // Decodes what came from outside; a failure is noted for error reports.
    std::optional<Json> jsonDecode(std::string_view text) const;

  private:
    struct File;
    std::optional<Json> read(const File& file) const;
    std::optional<Json> rescue(const File& file) const;

    std::vector<Cipher> ciphers_;  // the first writes, all read
};

inline DataManager Data;

}  // namespace ruxi
