/*
 * Enciphers byte strings with AES-256 in CBC mode and seals them with HMAC-SHA256, both through
 * OpenSSL. A result is 16 random starting bytes, the enciphered blocks, and a 32-byte seal over
 * both. The constructor derives two keys from one text and sets them in the contexts of Machine,
 * which all later calls reuse under a lock. decipher() checks the seal before it touches the
 * contents and returns nothing if they don't match.
 */
#include "engine/files/cipher.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/kdf.h>
#include <openssl/params.h>
#include <openssl/rand.h>

#include <array>
#include <mutex>

#include "engine/base/error.h"

namespace ruxi {

namespace {

// The block length of AES, and also the length of the random start that CBC needs.
constexpr std::size_t blockSize = 16;
constexpr std::size_t sealSize = 32;

using Key = std::array<unsigned char, 32>;
using Seal = std::array<unsigned char, sealSize>;
using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)>;
using SealContext = std::unique_ptr<EVP_MAC_CTX, void (*)(EVP_MAC_CTX*)>;

const unsigned char* bytesOf(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* bytesOf(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}

void require(int result) {
    // OpenSSL reports failure as 0 or a negative number, so only 1 will do. A failing library
    // throws; bad input to decipher() does not.
    if (result != 1) throw ProgramError("the cipher is not available");
}

// One of several independent keys from the same text.
Key deriveKey(std::string_view text, std::string_view purpose) {
    Key key;
    std::size_t size = key.size();
    const std::unique_ptr<EVP_PKEY_CTX, void (*)(EVP_PKEY_CTX*)> context(
        EVP_PKEY_CTX_new_id(EVP_PKEY_HKDF, nullptr), EVP_PKEY_CTX_free);
    require(EVP_PKEY_derive_init(context.get()));
    require(EVP_PKEY_CTX_set_hkdf_md(context.get(), EVP_sha256()));
    require(EVP_PKEY_CTX_set1_hkdf_key(context.get(), bytesOf(text), static_cast<int>(text.size())));
    // The purpose is what makes the keys differ. The same text and purpose give the same key every
    // time, so changing a purpose string makes everything enciphered earlier unreadable.
    require(EVP_PKEY_CTX_add1_hkdf_info(context.get(), bytesOf(purpose), static_cast<int>(purpose.size())));
    require(EVP_PKEY_derive(context.get(), key.data(), &size));
    return key;
}

}  // namespace

// The library's contexts with the keys set. Making them anew for every small file
// would take as long as the work itself.
struct Cipher::Machine {
    // The contexts carry the state of the message in progress, so even the const methods must take
    // turns.
    std::mutex isBusy;
    CipherContext encipherer{EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free};
    CipherContext decipherer{EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free};
    // Filled by the constructor of Cipher, once HMAC has been fetched.
    SealContext sealer{nullptr, EVP_MAC_CTX_free};

    Seal sealOf(std::string_view bytes) {
        Seal seal;
        std::size_t length = 0;
        // Without a key this starts a new message under the key set before. The caller must hold
        // isBusy.
        require(EVP_MAC_init(sealer.get(), nullptr, 0, nullptr));
        require(EVP_MAC_update(sealer.get(), bytesOf(bytes), bytes.size()));
        require(EVP_MAC_final(sealer.get(), seal.data(), &length, seal.size()));
        return seal;
    }
};

Cipher::Cipher(std::string_view key) : machine_(std::make_unique<Machine>()) {
    if (key.empty()) throw ProgramError("a cipher needs a key");
    const Key cipherKey = deriveKey(key, "cipher");
    const Key checkKey = deriveKey(key, "check");
    // Sets the key alone; the random start differs for each message and is set there.
    require(EVP_EncryptInit_ex(machine_->encipherer.get(), EVP_aes_256_cbc(), nullptr, cipherKey.data(),
                               nullptr));
    require(EVP_DecryptInit_ex(machine_->decipherer.get(), EVP_aes_256_cbc(), nullptr, cipherKey.data(),
                               nullptr));

    const std::unique_ptr<EVP_MAC, void (*)(EVP_MAC*)> hmac(EVP_MAC_fetch(nullptr, "HMAC", nullptr),
                                                            EVP_MAC_free);
    // The context keeps its own reference to the algorithm, so hmac may go at the end of the
    // constructor.
    machine_->sealer.reset(EVP_MAC_CTX_new(hmac.get()));
    char digest[] = "SHA256";
    // A length of 0 lets OpenSSL measure the string. The array is only pointed to, so it has to
    // live until the call below.
    const OSSL_PARAM options[] = {OSSL_PARAM_construct_utf8_string("digest", digest, 0),
                                  OSSL_PARAM_construct_end()};
    require(EVP_MAC_init(machine_->sealer.get(), checkKey.data(), checkKey.size(), options));
}

// These stand here because the unique_ptr needs the complete Machine. A Cipher that was moved from
// has none and may only be assigned to or destroyed.
Cipher::Cipher(Cipher&&) noexcept = default;
Cipher& Cipher::operator=(Cipher&&) noexcept = default;
Cipher::~Cipher() = default;

std::string Cipher::encipher(std::string_view bytes) const {
    const std::lock_guard lock(machine_->isBusy);
    // Padding adds 1 to 16 bytes, so one more block is enough room. 20 bytes become 32 enciphered
    // ones, and 80 with start and seal.
    std::string result(blockSize + bytes.size() + blockSize, '\0');
    // A fresh start for each message makes equal contents come out different.
    require(RAND_bytes(bytesOf(result), blockSize));
    EVP_CIPHER_CTX* context = machine_->encipherer.get();
    unsigned char* out = bytesOf(result) + blockSize;
    int length = 0;
    int rest = 0;
    // The null arguments keep the algorithm and key, and only the start is new.
    require(EVP_EncryptInit_ex(context, nullptr, nullptr, nullptr, bytesOf(result)));
    require(EVP_EncryptUpdate(context, out, &length, bytesOf(bytes), static_cast<int>(bytes.size())));
    require(EVP_EncryptFinal_ex(context, out + length, &rest));
    // Cuts off unused room: for 20 bytes from 52 to 48.
    result.resize(blockSize + static_cast<std::size_t>(length + rest));
    // Has to follow the resize, as the seal covers exactly the bytes that are kept, the random
    // start included.
    const Seal seal = machine_->sealOf(result);
    return result.append(seal.begin(), seal.end());
}

std::optional<std::string> Cipher::decipher(std::string_view enciphered) const {
    // Even empty contents give a start, one block of padding and a seal, 64 bytes in all.
    if (enciphered.size() < 2 * blockSize + sealSize) return std::nullopt;
    const std::lock_guard lock(machine_->isBusy);
    const std::string_view sealed = enciphered.substr(0, enciphered.size() - sealSize);
    const Seal seal = machine_->sealOf(sealed);
    // A wrong key or a changed byte ends here. CRYPTO_memcmp takes equally long wherever the first
    // difference lies.
    if (CRYPTO_memcmp(seal.data(), sealed.data() + sealed.size(), sealSize) != 0) return std::nullopt;

    const std::string_view body = sealed.substr(blockSize);
    EVP_CIPHER_CTX* context = machine_->decipherer.get();
    std::string bytes(body.size(), '\0');
    int length = 0;
    int rest = 0;
    require(EVP_DecryptInit_ex(context, nullptr, nullptr, nullptr, bytesOf(sealed)));
    // Contents that are no whole number of blocks, or have wrong padding, give nothing instead of
    // an exception.
    if (EVP_DecryptUpdate(context, bytesOf(bytes), &length, bytesOf(body), static_cast<int>(body.size())) !=
            1 ||
        EVP_DecryptFinal_ex(context, bytesOf(bytes) + length, &rest) != 1) {
        return std::nullopt;
    }
    // Drops the padding: 32 enciphered bytes from the example of 20 give 16 and then 4.
    bytes.resize(static_cast<std::size_t>(length + rest));
    return bytes;
}

}  // namespace ruxi
