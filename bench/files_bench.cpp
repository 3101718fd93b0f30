// What files cost, beside the least that the same machine needs.

#include <fcntl.h>
#include <openssl/evp.h>
#include <openssl/params.h>
#include <unistd.h>

#include <filesystem>

#include "engine/base/error.h"
#include "engine/files/archive.h"
#include "engine/files/cipher.h"
#include "engine/files/file.h"
#include "engine/files/json.h"
#include "engine/files/listing.h"
#include "measure.h"

namespace ruxi::files_bench {

namespace {

// Both works are timed with cost, which counts processor time. measureSaving passes duration to
// takeTurns instead, because a save spends much of its time waiting for the disk.
void compare(const char* name, Aim aim, int rounds, const Work& measured, const Work& against) {
    report(name, takeTurns(rounds, cost, measured, against), "ms", aim);
}

// Throws, so that no figure is reported for work that failed. The measured calls stand inside its
// argument, which is evaluated in every build, unlike that of an assert.
void require(bool isDone) {
    if (!isDone) throw ProgramError("a measured operation failed");
}

// A failed open needs no check of its own: write on descriptor -1 returns -1, which equals no
// size, and require throws. A short write throws in the same way.
void writeAndSync(const std::string& path, const std::string& bytes) {
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0666);
    require(write(file, bytes.data(), bytes.size()) == static_cast<ssize_t>(bytes.size()));
    // Without fsync the bytes could still lie in the system's cache when close returns, and the
    // time would lack the wait for the disk.
    require(fsync(file) == 0 && close(file) == 0);
}

// What checking and deciphering payloads takes when they lie in memory and the
// library's contexts are ready.
class BareDecipherer {
  public:
    BareDecipherer() {
        // OSSL_PARAM_construct_utf8_string takes a pointer to writable characters, so the name
        // lies in an array. The length 0 lets it measure the string itself.
        char digest[] = "SHA256";
        const OSSL_PARAM options[] = {OSSL_PARAM_construct_utf8_string("digest", digest, 0),
                                      OSSL_PARAM_construct_end()};
        const unsigned char key[32] = {};
        require(EVP_MAC_init(seal_, key, sizeof key, options) == 1);
        require(EVP_DecryptInit_ex(cipher_, EVP_aes_256_cbc(), nullptr, key, nullptr) == 1);
        // With padding on, EVP_DecryptUpdate holds back the last block until a final call. With it
        // off, all whole blocks come out at once and run needs no final call.
        require(EVP_CIPHER_CTX_set_padding(cipher_, 0) == 1);
    }
    void run(const std::string& payload) {
        const auto* bytes = reinterpret_cast<const unsigned char*>(payload.data());
        // A payload is read as 16 bytes of initialisation vector, the ciphertext, and a seal of 32
        // bytes, the length of an HMAC with SHA-256. It must have at least 48 bytes, or the
        // unsigned subtractions here and below wrap around.
        const std::size_t size = payload.size() - 32;
        std::size_t sealLength = 0;
        int length = 0;
        // The null key restarts the MAC with the key and digest from the constructor. The seal
        // covers all that stands before it, the initialisation vector included.
        require(EVP_MAC_init(seal_, nullptr, 0, nullptr) == 1 && EVP_MAC_update(seal_, bytes, size) == 1);
        require(EVP_MAC_final(seal_, out_.data(), &sealLength, out_.size()) == 1);
        // Null for cipher and key keeps those from the constructor, so only the initialisation
        // vector is new for each payload.
        require(EVP_DecryptInit_ex(cipher_, nullptr, nullptr, nullptr, bytes) == 1);
        require(EVP_DecryptUpdate(cipher_, out_.data(), &length, bytes + 16, static_cast<int>(size - 16)) ==
                1);
    }

  private:
    EVP_MAC_CTX* seal_ = EVP_MAC_CTX_new(EVP_MAC_fetch(nullptr, "HMAC", nullptr));
    EVP_CIPHER_CTX* cipher_ = EVP_CIPHER_CTX_new();
    // Holds the seal first, and then the deciphered bytes over it. EVP_DecryptUpdate does not know
    // the size of its output, so payloads must stay below these 65,536 bytes; the files of
    // measureReading have fewer than 8,000.
    std::vector<unsigned char> out_ = std::vector<unsigned char>(1 << 16);
};

// The name is relative to the resource folder. The same name goes into both archives, so readAll
// can ask for it wherever the resources come from.
std::string fileName(int number) {
    return "assets/data/" + std::to_string(number) + ".json";
}

// The plain side includes an fsync, so the ratio shows what saveFile costs beyond bringing the
// same 1,048,576 bytes to the disk.
void measureSaving(const std::string& plainPath) {
    const std::string text(1 << 20, 'x');
    const auto save = [&] { require(saveFile("saved", text)); };
    const auto write = [&] { writeAndSync(plainPath, text); };
    report("saving 1 MB safely, by the clock / plain write with fsync", takeTurns(51, duration, save, write),
           "ms", atMost(3));
}

// The same readAll is measured three times, and serveResourcesFromArchive changes in between where
// its files come from. The comparison with the folder must therefore come first.
void measureReading(const std::filesystem::path& resources) {
    constexpr int files = 500, rounds = 201;
    const ArchiveOptions enciphered{.key = "abcdefgh1234"};
    const Cipher cipher(*enciphered.key);
    std::vector<std::string> names, payloads;
    {
        ArchiveWriter plain(resources / "plain.bin");
        ArchiveWriter secret(resources / "secret.bin", enciphered);
        for (int i = 0; i < files; ++i) {
            const std::string name = fileName(i);
            // Sizes spread from 1,000 to below 8,000 bytes: file 0 has 1,000, file 100 has 1,000 +
            // 3,700 = 4,700, and file 200 has 1,000 + 7,400 % 7,000 = 1,400.
            const std::string bytes(static_cast<std::size_t>(1000 + i * 37 % 7000),
                                    static_cast<char>('a' + i % 26));
            writeAndSync(resources / name, bytes);
            require(plain.add(name, bytes) && secret.add(name, bytes));
            names.push_back(name);
            // Enciphered copies kept in memory, so that the bare side of the last comparison
            // touches no files.
            payloads.push_back(cipher.encipher(bytes));
        }
        require(plain.finish() && secret.finish());
    }
    const auto readAll = [&] {
        for (const std::string& name : names) require(readFile(name, Folder::resource).has_value());
    };
    const auto readPlainly = [&] {
        for (const std::string& name : names) {
            const int file = open((resources / name).c_str(), O_RDONLY);
            // The buffer gets the file's full size beforehand, so one read is enough, and a
            // shorter one throws.
            std::string bytes(std::filesystem::file_size(resources / name), '\0');
            require(read(file, bytes.data(), bytes.size()) == static_cast<ssize_t>(bytes.size()));
            close(file);
        }
    };
    compare("reading 500 files from the folder / bare open and read", atMost(2), rounds, readAll,
            readPlainly);
    require(serveResourcesFromArchive("plain.bin"));
    compare("reading 500 files from a plain archive / from a folder, bare", atMost(1), rounds, readAll,
            readPlainly);
    require(serveResourcesFromArchive("secret.bin", enciphered));
    BareDecipherer bare;
    compare("reading 500 enciphered files / bare deciphering", atMost(1.3), rounds, readAll, [&] {
        for (const std::string& payload : payloads) bare.run(payload);
    });
}

void measureTable() {
    Json table = Json::object();
    for (int i = 0; i < 10000; ++i)
        table.push_back({"assets/images/" + std::to_string(i) + ".png", Json::array({i, i * 0.37})});
    // The list holds the table's values in the same order without their keys, so the ratio shows
    // what the keys add to decoding.
    const std::string tableText = encodeJson(table),
                      listText = encodeJson(Json(std::vector<Json>(table.begin(), table.end())));
    compare(
        "reading a table of 10,000 keys / the same as a list", atMost(3.5), 21,
        [&] { require(bool(decodeJson(tableText))); }, [&] { require(bool(decodeJson(listText))); });
}

const Bench bench("files", [](const Options& options) {
    const std::filesystem::path root = options.home;
    // open with O_CREAT makes a file but no folders, so the folder of the test files must exist
    // before measureReading writes them.
    std::filesystem::create_directories(root / "resource/assets/data");
    require(setBaseFolders(root / "home", root / "resource"));
    measureSaving(*fullPath("plain"));
    measureReading(root / "resource");
    // measureReading leaves the resources served from the enciphered archive. That does not matter
    // here, as the table is built and decoded in memory.
    measureTable();
});

}  // namespace

}  // namespace ruxi::files_bench
