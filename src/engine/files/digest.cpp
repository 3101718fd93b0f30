#include "engine/files/digest.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <span>

#include "engine/base/error.h"
#include "engine/files/keyed_digest.h"

namespace ruxi {

namespace {
void requireMd5(int result) {
    if (result != 1) throw ProgramError("MD5 is not available");
}

std::string hexDigits(std::span<const unsigned char> digest) {
    std::string text;
    for (const unsigned char byte : digest) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}
}  // namespace

std::string md5(std::string_view bytes) {
    Md5 digest;
    digest.add(bytes);
    return digest.finish();
}

Md5::Md5() : state_(EVP_MD_CTX_new(), EVP_MD_CTX_free) {
    requireMd5(EVP_DigestInit_ex(state_.get(), EVP_md5(), nullptr));
}

Md5::~Md5() = default;

void Md5::add(std::string_view bytes) {
    requireMd5(EVP_DigestUpdate(state_.get(), bytes.data(), bytes.size()));
}

std::string Md5::finish() {
    unsigned char digest[16];
    requireMd5(EVP_DigestFinal_ex(state_.get(), digest, nullptr));
    requireMd5(EVP_DigestInit_ex(state_.get(), EVP_md5(), nullptr));
    return hexDigits(digest);
}

std::string keyedSha512(std::string_view bytes, std::string_view key) {
    unsigned char digest[64];
    if (!HMAC(EVP_sha512(), key.data(), static_cast<int>(key.size()),
              reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest, nullptr))
        throw ProgramError("SHA-512 is not available");
    return hexDigits(digest);
}

}  // namespace ruxi
