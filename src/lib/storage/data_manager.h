#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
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
// make final: it is set aside as name + ".bad", and reported. A file that merely
// cannot be read stays where it is, and is not saved over.
//
// Every operation leaves its name in `errorMsg` of the configuration, for error
// reports; never what the files hold.
class DataManager {
  public:
    // Which of the files in the documents folder are enciphered. Fixed before the first one is read: a file
    // is looked for in the form that this says.
    struct CryptConfig {
        bool enable = true;  // else none is
        bool all = false;    // also those whose name has a "/"
    };
    CryptConfig cryptConfig;

    // For the start of the program, before anything is read. Without a key one is
    // made for this installation, and kept in its documents folder.
    void open(const std::string& key);

    // True once the value is safe on the disk. Null and false are not kept: they
    // would read like a missing file.
    bool save(const std::string& name, const Json& value, Folder folder = Folder::documents);
    // The same in two steps: the returned function writes the value as it is now, and may run on a worker
    // thread.
    std::function<bool()> prepareSave(const std::string& name, const Json& value,
                                      Folder folder = Folder::documents);

    // Nothing when there is no such file, or no value in it.
    std::optional<Json> loadJson(const std::string& name, Folder folder = Folder::documents);
    // The same with a default, which is saved when the file is missing
    // (but not into the resource folder).
    Json load(const std::string& name, const Json& initial, Folder folder = Folder::documents);

    // Whether the last load found a file that it could not read. Until a load can, saving fails.
    bool isUnreadable(const std::string& name, Folder folder = Folder::documents) const;

    // A saved value in either form.
    bool existsCompatibly(const std::string& name, Folder folder = Folder::documents) const;
    bool deleteCompatibly(const std::string& name, Folder folder = Folder::documents);

    // The text of a saved value in either form, not decoded.
    std::optional<std::string> readCompatibly(const std::string& name,
                                              Folder folder = Folder::documents) const;
    // Any bytes, enciphered under the key of the saved data, in the file of exactly this name.
    std::optional<std::string> readCrypt(const std::string& file, Folder folder = Folder::documents) const;
    bool writeCrypt(const std::string& file, std::string_view bytes, Folder folder = Folder::documents);

    // Decodes what came from outside; a failure is noted for error reports.
    std::optional<Json> jsonDecode(std::string_view text) const;

  private:
    struct File;
    bool isForCipher(const std::string& name, Folder folder) const;
    File fileOf(const std::string& name, Folder folder) const;
    bool ensureKey();
    std::optional<std::string> decipher(const std::string& bytes) const;
    std::optional<Json> decode(const File& file, const std::string& bytes) const;
    std::optional<Json> rescue(const File& file) const;

    std::vector<Cipher> ciphers_;  // the first writes, all read
    std::set<std::pair<std::string, Folder>> unreadable_;
};

inline DataManager Data;

}  // namespace ruxi
