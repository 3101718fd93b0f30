/*
 * Checks the building blocks that work on bytes in memory: sealing and opening, digests, numbers
 * in a byte string, and text patterns. Results are held against fixed values or against a second
 * way to the same result. Bad input from outside, such as a changed seal, gives an empty result,
 * whereas a broken pattern throws.
 */
#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "engine/files/bytes.h"
#include "engine/files/cipher.h"
#include "engine/files/digest.h"
#include "engine/files/text_pattern.h"

namespace ruxi {
namespace {

TEST(FilesCipher, GivesBackWhatItSealedAndNothingElse) {
    const Cipher cipher("a_saved_key");
    for (std::size_t size : {0, 1, 15, 16, 17, 100000}) {
        const std::string plain(size, 'x');
        const std::string sealed = cipher.encipher(plain);
        // Padding fills up to a multiple of 16 and takes at least one byte, so a full block gains
        // another: 15 bytes give 16 + 16 + 32 = 64, and 16 bytes give 16 + 32 + 32 = 80.
        EXPECT_EQ(sealed.size(), 16 + (size / 16 + 1) * 16 + 32);
        EXPECT_NE(sealed, cipher.encipher(plain)) << "the same start value twice";
        EXPECT_EQ(Cipher("a_saved_key").decipher(sealed), plain);
        EXPECT_FALSE(Cipher("a_saved_kez").decipher(sealed));
    }
    const std::string sealed = cipher.encipher("the child's drawing");
    // Flips one bit in every byte in turn and also cuts the text at every length, 0 included, so
    // no byte may go unchecked.
    for (std::size_t place = 0; place < sealed.size(); ++place) {
        std::string changed = sealed;
        changed[place] ^= 1;
        EXPECT_FALSE(cipher.decipher(changed)) << place;
        EXPECT_FALSE(cipher.decipher(sealed.substr(0, place))) << place;
    }
    EXPECT_FALSE(cipher.decipher(sealed + "x"));
    EXPECT_THROW(Cipher(""), ProgramError);
}

// Files saved by one version must open in every later one.
TEST(FilesCipher, OpensWhatWasSealedBefore) {
    const std::string hex =
        "1694629926af0cae40ceb64c8510717d432a7877ebf422d7f9bdf3d7bff4bc235152b0d730c204aa2791e309a2c0d54d61c8"
        "013500e262a2f7d2192ee5d5ff1f";
    std::string sealed;
    // Two hex digits make one byte. Sealing the text anew would give other bytes, so opening a
    // fixed text is what shows that the form has stayed the same.
    for (std::size_t i = 0; i < hex.size(); i += 2) {
        sealed += static_cast<char>(std::stoi(hex.substr(i, 2), nullptr, 16));
    }
    EXPECT_EQ(Cipher("a_saved_key").decipher(sealed), "{\"a\":1}");
}

TEST(FilesDigest, WholeAndPiecewiseAgree) {
    EXPECT_EQ(md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    Md5 digest;
    // Single bytes make the digest collect its input over several blocks of 64: 1000 = 15 * 64 +
    // 40.
    for (int i = 0; i < 1000; ++i) digest.add("a");
    EXPECT_EQ(digest.finish(), md5(std::string(1000, 'a')));
    // The same object is used again: finish() has to leave it as if new, or the first 1000 bytes
    // would count here too.
    digest.add("abc");
    EXPECT_EQ(digest.finish(), "900150983cd24fb0d6963f7d28e17f72");
}

TEST(FilesBytes, NumbersAreBigEndianAndEndAtTheEnd) {
    std::string bytes;
    put8(bytes, 255);
    put16(bytes, static_cast<std::uint16_t>(-2));
    put32(bytes, 0x01020384);
    EXPECT_EQ(bytes, std::string("\xff\xff\xfe\x01\x02\x03\x84"));
    ByteReader reader(bytes);
    EXPECT_EQ(reader.take8(), 255);
    EXPECT_EQ(static_cast<std::int16_t>(*reader.take16()), -2);
    // Four bytes are left, so taking five fails. It must not move the reader, since the next line
    // still takes those four.
    EXPECT_FALSE(reader.take(5));
    EXPECT_EQ(reader.take32(), 0x01020384u);
    EXPECT_FALSE(reader.take8());
    EXPECT_EQ(reader.take(0), "");
}

TEST(FilesTextPattern, FindsWhatItSays) {
    // The match and its captures, joined by "|"; "-" for no match.
    struct Case {
        const char* text;
        const char* pattern;
        const char* found;
    };
    const Case cases[] = {
        {"wheel_12_left", "%d+", "12"},
        {"wheel_12_left", "^(%a+)_(%d*)", "wheel_12|wheel|12"},
        {"wheel_12_left", "^left", "-"},
        {"wheel_12_left", "left$", "left"},
        {"wheel_12_left", "_.-_", "_12_"},
        {"<a><b>", "<.+>", "<a><b>"},
        {"<a><b>", "<(.-)>$", "<a><b>|a><b"},
        {"colour color", "colou?r$", "color"},
        {"a-b]c", "[%w-]+", "a-b"},
        {"a-b]c", "[]]", "]"},
        {"a1 b2", "[^a-z%s]+", "1"},
        {"a1 b2", "%S+$", "b2"},
        {"3.50$", "%.(%d%d)%$", ".50$|50"},
        {"x$y", "$y", "$y"},
        {"aaa", "a-", ""},
        {"aaab", "a*ab", "aaab"},
        {"(k)", "%((%a)%)", "(k)|k"},
        {"abc", "((a)(b))", "ab|ab|a|b"},
        {"rope!", "%p", "!"},
        {"", "x", "-"},
        {"", "^$", ""},
    };
    // A match may be empty, as "a-" takes as few as it can, so "" and "-" are different results.
    // Captures come in the order of their opening brackets: "((a)(b))" gives "ab", "a", "b".
    for (const Case& each : cases) {
        const auto match = findPattern(each.text, each.pattern);
        std::string found =
            match ? std::string(each.text).substr(match->start, match->end - match->start) : "-";
        for (std::size_t i = 0; match && i < match->captures.size(); ++i) found += "|" + match->captures[i];
        EXPECT_EQ(found, each.found) << each.text << " by " << each.pattern;
    }
    for (const char* broken : {"[a", "%", "(a", "a)", "["})
        EXPECT_THROW(findPattern("a", broken), ProgramError);
}

}  // namespace
}  // namespace ruxi
