/*
 * Tests a key by deciphering a small stored sample with it. withDigest() serves both to write the
 * sample and to verify it, so the two layouts cannot drift apart. Without a usable sample, a key
 * that is not empty writes a new one and the start goes on.
 */
#include "lib/storage/key_check.h"

#include "engine/base/start_failure.h"
#include "engine/files/cipher.h"
#include "engine/files/file.h"
#include "lib/storage/crypto.h"

namespace ruxi {

namespace {

// Holds an empty text enciphered under the key. A digest in front tells damage from another key.
const char* const checkFile = "saved-data.check";
// Has to equal the length of what digestOf() returns, as readSample() cuts the file there.
constexpr std::size_t digestLength = 32;

std::string withDigest(const std::string& bytes) {
    return digestOf(bytes, "") + bytes;
}

std::optional<std::string> readSample() {
    const std::string stored = readFile(checkFile).value_or("");
    // A file that is missing, or holds no more than a digest, ends here.
    if (stored.size() <= digestLength) return std::nullopt;
    const std::string sample = stored.substr(digestLength);
    return withDigest(sample) == stored ? std::optional(sample) : std::nullopt;
}

}  // namespace

bool checkSavedDataKey(const std::string& key) {
    const std::optional<std::string> sample = readSample();
    if (!sample) {
        if (!key.empty()) saveFile(checkFile, withDigest(Cipher(key).encipher("")));
        return true;
    }
    // Only whether deciphering succeeds counts; the resulting text is not compared.
    if (!key.empty() && Cipher(key).decipher(*sample)) return true;
    return refuseStart(
        std::string("savedDataKey of the settings is ") +
        (key.empty() ? "missing" : "not the one that the saved files were written with") +
        ". Put the old key back; or, to keep the drawings and lose the other saved data, delete " +
        fullPath(checkFile).value_or(checkFile));
}

}  // namespace ruxi
