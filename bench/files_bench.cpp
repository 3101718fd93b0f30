// What files cost, each figure against the raw limit of the same machine in the
// same run.

#include <fcntl.h>
#include <openssl/evp.h>
#include <openssl/params.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "engine/files/archive.h"
#include "engine/files/cipher.h"
#include "engine/files/file.h"
#include "engine/files/json.h"
#include "engine/files/listing.h"
#include "measure.h"

using namespace ruxi;

namespace {

void compare(const char* name, const char* reach, int rounds, const std::function<void()>& measured,
             const std::function<void()>& against) {
    const Pair times = takeTurns(rounds, measured, against);
    report(name, times.measured, times.against, "ms", reach);
}

void require(bool isDone) {
    if (isDone) return;
    std::fputs("a measured operation failed\n", stderr);
    std::exit(1);
}

void writeAndSync(const std::string& path, const std::string& bytes) {
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0666);
    require(write(file, bytes.data(), bytes.size()) == static_cast<ssize_t>(bytes.size()));
    require(fsync(file) == 0 && close(file) == 0);
}

// What checking and deciphering payloads takes when they lie in memory and the
// library's contexts are ready.
class BareDecipherer {
  public:
    BareDecipherer() {
        char digest[] = "SHA256";
        const OSSL_PARAM options[] = {OSSL_PARAM_construct_utf8_string("digest", digest, 0),
                                      OSSL_PARAM_construct_end()};
        const unsigned char key[32] = {};
        require(EVP_MAC_init(seal_, key, sizeof key, options) == 1);
        require(EVP_DecryptInit_ex(cipher_, EVP_aes_256_cbc(), nullptr, key, nullptr) == 1);
        require(EVP_CIPHER_CTX_set_padding(cipher_, 0) == 1);
    }
    void run(const std::string& payload) {
        const auto* bytes = reinterpret_cast<const unsigned char*>(payload.data());
        const std::size_t size = payload.size() - 32;
        std::size_t sealLength = 0;
        int length = 0;
        require(EVP_MAC_init(seal_, nullptr, 0, nullptr) == 1 && EVP_MAC_update(seal_, bytes, size) == 1);
        require(EVP_MAC_final(seal_, out_.data(), &sealLength, out_.size()) == 1);
        require(EVP_DecryptInit_ex(cipher_, nullptr, nullptr, nullptr, bytes) == 1);
        require(EVP_DecryptUpdate(cipher_, out_.data(), &length, bytes + 16, static_cast<int>(size - 16)) ==
                1);
    }

  private:
    EVP_MAC_CTX* seal_ = EVP_MAC_CTX_new(EVP_MAC_fetch(nullptr, "HMAC", nullptr));
    EVP_CIPHER_CTX* cipher_ = EVP_CIPHER_CTX_new();
    std::vector<unsigned char> out_ = std::vector<unsigned char>(1 << 16);
};

std::string fileName(int number) {
    return "assets/data/" + std::to_string(number) + ".json";
}

}  // namespace

int main() {
    constexpr int files = 500;
    char pattern[] = "/tmp/ruxi-files-bench-XXXXXX";
    const std::filesystem::path root = mkdtemp(pattern);
    std::filesystem::create_directories(root / "resource/assets/data");
    require(setBaseFolders(root / "home", root / "resource"));

    const std::string text(1 << 20, 'x');
    const std::string plainPath = *fullPath("plain");
    compare(
        "save 1 MB safely / plain write with fsync", "at most 3.00", 51,
        [&] { require(saveFile("saved", text)); }, [&] { writeAndSync(plainPath, text); });

    const ArchiveOptions enciphered{.key = "abcdefgh1234"};
    const Cipher cipher(*enciphered.key);
    std::vector<std::string> payloads;
    {
        ArchiveWriter plain(root / "resource/plain.bin");
        ArchiveWriter secret(root / "resource/secret.bin", enciphered);
        for (int i = 0; i < files; ++i) {
            const std::string bytes(static_cast<std::size_t>(1000 + i * 37 % 7000),
                                    static_cast<char>('a' + i % 26));
            writeAndSync(root / "resource" / fileName(i), bytes);
            require(plain.add(fileName(i), bytes) && secret.add(fileName(i), bytes));
            payloads.push_back(cipher.encipher(bytes));
        }
        require(plain.finish() && secret.finish());
    }
    std::vector<std::string> names;
    for (int i = 0; i < files; ++i) names.push_back(fileName(i));
    const auto readAll = [&] {
        for (const std::string& name : names) require(readFile(name, Folder::resource).has_value());
    };
    const auto readPlainly = [&] {
        for (const std::string& name : names) {
            const int file = open((root / "resource" / name).c_str(), O_RDONLY);
            std::string bytes(std::filesystem::file_size(root / "resource" / name), '\0');
            require(read(file, bytes.data(), bytes.size()) == static_cast<ssize_t>(bytes.size()));
            close(file);
        }
    };
    compare("read 500 files from the folder / bare open and read", "", 201, readAll, readPlainly);
    require(serveResourcesFromArchive("plain.bin"));
    compare("read 500 files from a plain archive / from a folder", "at most 1.00", 201, readAll, readPlainly);
    require(serveResourcesFromArchive("secret.bin", enciphered));
    BareDecipherer bare;
    compare("read 500 enciphered files / bare deciphering", "at most 1.30", 201, readAll, [&] {
        for (const std::string& payload : payloads) bare.run(payload);
    });

    Json table = Json::object();
    for (int i = 0; i < 10000; ++i) {
        table.push_back({"assets/images/" + std::to_string(i) + ".png", Json::array({i, i * 0.37})});
    }
    const std::string tableText = encodeJson(table);
    compare(
        "read a table of 10,000 keys / the same as list", "", 21,
        [&] { require(bool(decodeJson(tableText))); },
        [&, list = encodeJson(Json(std::vector<Json>(table.begin(), table.end())))] {
            require(bool(decodeJson(list)));
        });

    std::filesystem::remove_all(root);
}
