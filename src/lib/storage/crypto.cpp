/*
 * Computes MD5 digests of a prefix followed by some bytes, taken from memory or from a file read
 * whole.
 */
#include "lib/storage/crypto.h"

#include "engine/files/digest.h"
#include "engine/files/file.h"
#include "lib/config/app.h"

namespace ruxi {

std::string digestOf(std::string_view bytes, std::string_view prefix) {
    Md5 digest;
    // The order counts: prefix "ab" and bytes "c" give the digest of "abc".
    digest.add(prefix);
    digest.add(bytes);
    return digest.finish();
}

std::optional<std::string> calculateMD5(const std::string& name, Folder folder) {
    const std::optional<std::string> bytes = readFile(name, folder);
    if (!bytes) return std::nullopt;
    return digestOf(*bytes, app().settings.digestPrefix);
}

}  // namespace ruxi
