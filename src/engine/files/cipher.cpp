#include "engine/files/cipher.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/kdf.h>
#include <openssl/rand.h>

#include <memory>

#include "engine/base/error.h"

namespace ruxi {

namespace {

constexpr std::size_t blockSize = 16;
constexpr std::size_t sealSize = 32;

using Context = std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)>;

const unsigned char* bytesOf(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* bytesOf(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}

void require(int result) {
    if (result != 1) throw ProgramError("the cipher is not available");
}

// One of several independent keys from the same text.
void deriveKey(std::string_view text, std::string_view purpose, unsigned char* key, std::size_t size) {
    const std::unique_ptr<EVP_PKEY_CTX, void (*)(EVP_PKEY_CTX*)> context(
        EVP_PKEY_CTX_new_id(EVP_PKEY_HKDF, nullptr), EVP_PKEY_CTX_free);
    require(EVP_PKEY_derive_init(context.get()));
    require(EVP_PKEY_CTX_set_hkdf_md(context.get(), EVP_sha256()));
    require(EVP_PKEY_CTX_set1_hkdf_key(context.get(), bytesOf(text), static_cast<int>(text.size())));
    require(EVP_PKEY_CTX_add1_hkdf_info(context.get(), bytesOf(purpose), static_cast<int>(purpose.size())));
    require(EVP_PKEY_derive(context.get(), key, &size));
}

}  // namespace

Cipher::Cipher(std::string_view key) {
    if (key.empty()) throw ProgramError("a cipher needs a key");
    deriveKey(key, "cipher", cipherKey_.data(), cipherKey_.size());
    deriveKey(key, "check", checkKey_.data(), checkKey_.size());
}

std::string Cipher::encipher(std::string_view bytes) const {
    std::string result(blockSize + bytes.size() + blockSize, '\0');
    require(RAND_bytes(bytesOf(result), blockSize));
    const Context context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    unsigned char* out = bytesOf(result) + blockSize;
    int length = 0;
    int rest = 0;
    require(
        EVP_EncryptInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, cipherKey_.data(), bytesOf(result)));
    require(EVP_EncryptUpdate(context.get(), out, &length, bytesOf(bytes), static_cast<int>(bytes.size())));
    require(EVP_EncryptFinal_ex(context.get(), out + length, &rest));
    result.resize(blockSize + static_cast<std::size_t>(length + rest));
    const Seal seal = sealOf(result);
    return result.append(seal.begin(), seal.end());
}

std::optional<std::string> Cipher::decipher(std::string_view enciphered) const {
    if (enciphered.size() < 2 * blockSize + sealSize) return std::nullopt;
    const std::string_view sealed = enciphered.substr(0, enciphered.size() - sealSize);
    const Seal seal = sealOf(sealed);
    if (CRYPTO_memcmp(seal.data(), sealed.data() + sealed.size(), sealSize) != 0) return std::nullopt;

    const std::string_view body = sealed.substr(blockSize);
    const Context context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string bytes(body.size(), '\0');
    int length = 0;
    int rest = 0;
    require(
        EVP_DecryptInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, cipherKey_.data(), bytesOf(sealed)));
    if (EVP_DecryptUpdate(context.get(), bytesOf(bytes), &length, bytesOf(body),
                          static_cast<int>(body.size())) != 1 ||
        EVP_DecryptFinal_ex(context.get(), bytesOf(bytes) + length, &rest) != 1) {
        return std::nullopt;
    }
    bytes.resize(static_cast<std::size_t>(length + rest));
    return bytes;
}

Cipher::Seal Cipher::sealOf(std::string_view bytes) const {
    Seal seal;
    if (!HMAC(EVP_sha256(), checkKey_.data(), static_cast<int>(checkKey_.size()), bytesOf(bytes),
              bytes.size(), seal.data(), nullptr)) {
        throw ProgramError("the cipher is not available");
    }
    return seal;
}

}  // namespace ruxi
