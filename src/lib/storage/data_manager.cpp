/*
 * Stores JSON values one to a file, and picks the enciphered or the plain form by name, folder and
 * configuration. Saving encodes and enciphers first and writes last; loading finds the form,
 * reads, deciphers and decodes, and turns to rescue when that yields no value. The call of open
 * must come before the rest, as it fills the list of ciphers and clears the marks of unreadable
 * files that block saving.
 */
#include "lib/storage/data_manager.h"

#include <sys/stat.h>

#include <cstdio>
#include <random>

#include "engine/base/error.h"
#include "engine/files/file.h"
#include "lib/config/app.h"
#include "lib/storage/set_aside.h"

namespace ruxi {

namespace {

const char* const keyFile = "saved-data.key";

// Replaces the last note, and jsonDecode adds to it: "game_data--> Data:load decode failed at 12
// of 40 bytes".
void note(const std::string& name, const char* operation) {
    app().config.errorMsg = name + "--> Data:" + operation;
}

// No values to keep: a missing file says the same.
bool isNothing(const Json& value) {
    return value.is_null() || value == false;
}

// Nothing when it could not be kept: what is enciphered under a lost key is lost too.
std::optional<std::string> makeKey() {
    std::random_device entropy;  // random() may be seeded by the command line
    std::string key;
    for (int i = 0; i < 8; ++i) {
        char digits[9];
        // Eight draws of eight digits make 64 characters; the padding turns 1f into 0000001f, and
        // the ninth char holds the end mark.
        std::snprintf(digits, sizeof digits, "%08x", entropy());
        key += digits;
    }
    const mode_t usual = umask(0077);  // for the user's eyes only, from the first moment
    const bool isKept = saveFile(keyFile, key);
    // The mask belongs to the whole process, so it goes back even when the save failed.
    umask(usual);
    return isKept ? std::optional(key) : std::nullopt;
}

}  // namespace

// The file that holds a name's value now.
struct DataManager::File {
    std::string name;
    Folder folder;
    bool isEnciphered;

    bool exists() const { return fileExists(name, folder); }
};

bool DataManager::isForCipher(const std::string& name, Folder folder) const {
    // With the default configuration "game_data" is enciphered and "drawings/1" is not.
    const bool isAtTop = name.find('/') == std::string::npos;
    return folder == Folder::documents && cryptConfig.enable && (isAtTop || cryptConfig.all);
}

DataManager::File DataManager::fileOf(const std::string& name, Folder folder) const {
    // The enciphered file wins when both are there; when neither is, the plain name comes back and
    // exists() is false.
    const bool isEnciphered = isForCipher(name, folder) && fileExists(name + "_c");
    return {isEnciphered ? name + "_c" : name, folder, isEnciphered};
}

void DataManager::open(const std::string& key) {
    ciphers_.clear();
    unreadable_.clear();
    // The settings' key goes in first because new files are written with the front cipher; the
    // installation's own key then serves for reading.
    if (!key.empty()) ciphers_.emplace_back(key);
    // What was saved before the settings had a key stays readable.
    std::optional<std::string> own = readFile(keyFile);
    // One that is there but cannot be read now must not be replaced.
    const bool isMissing = own ? own->empty() : !fileExists(keyFile);
    if (isMissing) own = key.empty() ? makeKey() : std::nullopt;
    if (own) ciphers_.emplace_back(*own);
    if (ciphers_.empty()) reportError("there is no key for saved data: nothing can be saved");
}

// The disk may have been full at the first start.
bool DataManager::ensureKey() {
    if (!ciphers_.empty()) return true;
    // A key file that exists but gave no key is left alone, and enciphered saving fails.
    const std::optional<std::string> key = fileExists(keyFile) ? std::nullopt : makeKey();
    if (key) ciphers_.emplace_back(*key);
    return key.has_value();
}

bool DataManager::save(const std::string& name, const Json& value, Folder folder) {
    return prepareSave(name, value, folder)();
}

std::function<bool()> DataManager::prepareSave(const std::string& name, const Json& value, Folder folder) {
    note(name, "save");
    const auto refuse = [] { return false; };
    if (isNothing(value) || isUnreadable(name, folder)) return refuse;
    std::string text = encodeJson(value);
    if (!isForCipher(name, folder))
        return [name, folder, text = std::move(text)] { return saveFile(name, text, folder); };
    if (!ensureKey()) return refuse;
    // Enciphered now, so the returned function works on copies and does not touch this object. It
    // needs no folder, as isForCipher admits documents alone, the default.
    return [name, bytes = ciphers_.front().encipher(text)] {
        // The plain form goes only after the new one is written; the other way round a failed
        // write would lose the value.
        if (!saveFile(name + "_c", bytes)) return false;
        deleteFile(name);  // an older, plain form
        return true;
    };
}

std::optional<Json> DataManager::loadJson(const std::string& name, Folder folder) {
    note(name, "load");
    const File file = fileOf(name, folder);
    // Dropped before each try and set again below if the file cannot be read, so a later good load
    // lets saving resume.
    unreadable_.erase({name, folder});
    if (!file.exists()) return std::nullopt;
    const std::optional<std::string> bytes = readFile(file.name, folder);
    // Not being able to read, or having no key, is no proof of damage, so the file is marked and
    // not set aside.
    if (!bytes || (file.isEnciphered && ciphers_.empty())) {
        unreadable_.insert({name, folder});
        return std::nullopt;
    }
    if (std::optional<Json> value = decode(file, *bytes)) return value;
    return folder == Folder::resource ? std::nullopt : rescue(file);
}

Json DataManager::load(const std::string& name, const Json& initial, Folder folder) {
    // Asked before loading, because rescue may rename a damaged file away: asked afterwards it
    // would seem missing, and the default would be saved in its place.
    const bool isMissing = !existsCompatibly(name, folder);
    if (std::optional<Json> value = loadJson(name, folder)) return std::move(*value);
    if (isMissing && folder != Folder::resource) save(name, initial, folder);
    return initial;
}

bool DataManager::isUnreadable(const std::string& name, Folder folder) const {
    return unreadable_.contains({name, folder});
}

std::optional<Json> DataManager::decode(const File& file, const std::string& bytes) const {
    if (!file.isEnciphered) return jsonDecode(bytes);
    const std::optional<std::string> text = decipher(bytes);
    return text ? jsonDecode(*text) : std::nullopt;
}

std::optional<std::string> DataManager::decipher(const std::string& bytes) const {
    for (const Cipher& cipher : ciphers_)
        if (std::optional<std::string> text = cipher.decipher(bytes)) return text;
    return std::nullopt;
}

// A save that was broken off may have left a whole value beside a damaged file.
std::optional<Json> DataManager::rescue(const File& file) const {
    const std::string aside = asideName(file.name, file.folder);
    // The damaged file moves first, since a good twin takes over its name: for "game_data_c" that
    // twin is "game_data_c@tmp".
    const bool isAside = renameFile(file.name, aside, file.folder);
    reportError("damaged file " + file.name + (isAside ? " is kept as " + aside : " cannot be set aside"));

    File twin = file;
    twin.name += "@tmp";
    const std::optional<std::string> bytes = readFile(twin.name, twin.folder);
    std::optional<Json> value = bytes ? decode(twin, *bytes) : std::nullopt;
    if (value) renameFile(twin.name, file.name, file.folder);
    return value;
}

bool DataManager::existsCompatibly(const std::string& name, Folder folder) const {
    return fileOf(name, folder).exists();
}

bool DataManager::deleteCompatibly(const std::string& name, Folder folder) {
    // Each round removes the form that fileOf picks, the enciphered one first, so two rounds
    // suffice.
    if (!deleteFile(fileOf(name, folder).name, folder)) return false;
    unreadable_.erase({name, folder});
    // A save that was broken off may have left the plain form, which must not come back.
    return !existsCompatibly(name, folder) || deleteCompatibly(name, folder);
}

std::optional<std::string> DataManager::readCompatibly(const std::string& name, Folder folder) const {
    const File file = fileOf(name, folder);
    return file.isEnciphered ? readCrypt(file.name, folder) : readFile(name, folder);
}

std::optional<std::string> DataManager::readCrypt(const std::string& file, Folder folder) const {
    note(file, "readCrypt");
    const std::optional<std::string> bytes = readFile(file, folder);
    return bytes ? decipher(*bytes) : std::nullopt;
}

bool DataManager::writeCrypt(const std::string& file, std::string_view bytes, Folder folder) {
    note(file, "writeCrypt");
    // ensureKey comes first, so front() is not called on an empty list.
    return ensureKey() && saveFile(file, ciphers_.front().encipher(bytes), folder);
}

std::optional<Json> DataManager::jsonDecode(std::string_view text) const {
    JsonResult result = decodeJson(text);
    // A decoded null or false counts as a failure too.
    if (result && !isNothing(*result.value)) return std::move(result.value);
    app().config.errorMsg +=
        " decode failed at " + std::to_string(result.end) + " of " + std::to_string(text.size()) + " bytes";
    return std::nullopt;
}

}  // namespace ruxi
