/*
 * Feeds the prefix and then the bytes to one MD5, an order that the result depends on; an empty
 * file still has a digest, that of the prefix alone.
 */
#include "lib/system/crypto.h"

#include "engine/files/digest.h"
#include "engine/files/file.h"
#include "lib/config/app.h"

namespace ruxi {

std::optional<std::string> calculateMD5(const std::string& name, Folder folder) {
    const std::optional<std::string> bytes = readFile(name, folder);
    if (!bytes) return std::nullopt;
    Md5 digest;
    digest.add(app().settings.digestPrefix);
    digest.add(*bytes);
    return digest.finish();
}

}  // namespace ruxi
