/*
 * Checks the reading and writing of JSON and MessagePack. Most cases go through decoding and then
 * encoding, so the text that comes out shows what was kept. Texts that can't be read give a
 * message and no value, while a value that could not be read again throws on encoding. Nesting is
 * limited to 64 levels in both directions.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/base/error.h"
#include "engine/files/json.h"

namespace ruxi {
namespace {

// Lists within lists: 2 gives "[[]]".
std::string levels(int count) {
    return std::string(count, '[') + std::string(count, ']');
}

// What is read, and what is written back of it. "" stands for a refused text.
TEST(FilesJson, ReadsAndWritesByItsRules) {
    struct Case {
        std::string text;
        std::string written;
    };
    const std::string hugeList = levels(64);
    // A key given twice keeps its first place and takes the last value. Text after a closing
    // bracket is left alone, but after a bare number or string it makes the whole text refused.
    // The million brackets would exhaust the stack if reading went down without a limit. The last
    // two cases are not valid UTF-8: a stray byte, and a "/" coded in two bytes.
    const Case cases[] = {
        {R"({"zebra":1,"ant":{"y":null,"x":[]},"m":{}})", R"({"zebra":1,"ant":{"y":null,"x":[]},"m":{}})"},
        {R"(["0",0,-7,9007199254740993,18446744073709551615])",
         R"(["0",0,-7,9007199254740993,18446744073709551615])"},
        {"[0.1,1e-7,5e-324,1.7976931348623157e308,-0.0]", "[0.1,1e-07,5e-324,1.7976931348623157e+308,-0.0]"},
        {"[768.0,1e3,0.30000000000000004]", "[768,1000,0.30000000000000004]"},
        {R"(["\u00e4\ud83d\ude00 \"\\\n","画"])", R"(["ä😀 \"\\\n","画"])"},
        {R"({"a":1,"b":2,"a":3})", R"({"a":3,"b":2})"},
        {" \n5 ", "5"},
        {R"("text")", R"("text")"},
        {"false", "false"},
        {R"({"a":"}"} and more)", R"({"a":"}"})"},
        {"[1]]", "[1]"},
        {hugeList, hugeList},
        {levels(65), ""},
        {std::string(1000000, '['), ""},
        {"5 x", ""},
        {R"("a" "b")", ""},
        {"", ""},
        {"[1,2", ""},
        {"[1}", ""},
        {"[1,]", ""},
        {"[NaN]", ""},
        {"1e999", ""},
        {"[\"\xff\"]", ""},
        {"[\"\xc0\xaf\"]", ""},
    };
    for (const Case& each : cases) {
        const JsonResult result = decodeJson(each.text);
        const std::string shown = each.text.substr(0, 80);
        EXPECT_EQ(result ? encodeJson(*result.value) : "", each.written) << shown;
        // A message is given exactly when the text is refused.
        EXPECT_EQ(result.message.empty(), !each.written.empty()) << shown;
    }
}

TEST(FilesJson, TellsWhereTheValueEnds) {
    // The quote after the backslash doesn't end the string, so the "}" at 9 is content. The object
    // closes at 11, and 12 is the place behind it.
    EXPECT_EQ(decodeJson(R"( {"a":"\"}"}tail)").end, 12u);
    // For a refused text this is the place just behind the wrong character, the "?" at 3.
    EXPECT_EQ(decodeJson("[1,?]").end, 4u);
}

TEST(FilesJson, LaterOfTwinKeysHoldsInLargeObjectsToo) {
    std::string text = "{";
    // Keys k0 to k49 come twice, with 0 to 49 and then 50 to 99, so k49 ends with 99. The last
    // comma becomes the closing bracket.
    for (int i = 0; i < 100; ++i) text += "\"k" + std::to_string(i % 50) + "\":" + std::to_string(i) + ",";
    text.back() = '}';
    const Json value = *decodeJson(text).value;
    EXPECT_EQ(value.size(), 50u);
    EXPECT_EQ(value.begin().key(), "k0");
    EXPECT_EQ(value["k49"], 99);
}

TEST(FilesJson, RefusesToSaveWhatCouldNotBeRead) {
    const Json wrong[] = {std::nan(""), {{"a", INFINITY}}, "\xff", {{"\xff", 1}}};
    for (const Json& value : wrong) EXPECT_THROW(encodeJson(value), ProgramError);
    Json deep = 1;
    // Wraps the number in 65 lists, one more than may be read.
    for (int i = 0; i < 65; ++i) deep = Json::array({deep});
    EXPECT_THROW(encodeJson(deep), ProgramError);
}

TEST(FilesJson, MessagePackCarriesTheSameValues) {
    const Json value = *decodeJson(R"({"z":[1,-2,0.1,"0",null,true],"a":{},"画":[[]]})").value;
    const std::string bytes = encodeMessagePack(value);
    EXPECT_EQ(encodeJson(decodeMessagePack(bytes).value()), encodeJson(value));
    EXPECT_FALSE(decodeMessagePack(bytes.substr(0, bytes.size() - 1)));
    // The byte 0x91 opens a list of one element, so every byte goes one level deeper.
    EXPECT_FALSE(decodeMessagePack(std::string(1000000, '\x91'))) << "levels without end";
    EXPECT_FALSE(decodeMessagePack(std::string("\xcb\x7f\xf8\0\0\0\0\0\0", 9))) << "NaN";
    // The head announces 4294967295 elements and one byte follows. Making room for that number
    // beforehand would ask for far too much memory.
    EXPECT_FALSE(decodeMessagePack("\xdd\xff\xff\xff\xff\x01")) << "a list longer than its bytes";
}

}  // namespace
}  // namespace ruxi
