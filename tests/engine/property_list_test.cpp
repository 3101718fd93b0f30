/*
 * Runs malformed property lists through the reader and one Json value through the writer, and
 * compares both with literals. What the reader can't use costs one entry and not the whole result,
 * and text without a list gives an empty object.
 */
#include "engine/files/property_list.h"

#include <gtest/gtest.h>

namespace ruxi {

namespace {

TEST(PropertyListTest, LinesAreReadByTheirTagsAlone) {
    // A value on its key's line is lost, a later value replaces an earlier one ("twice"), and
    // containers that are still open at the end are kept. 007 stays text under a key but is 7 in
    // an array; a dictionary value without a key lands under "".
    const Json read = readPropertyList(R"(<?xml version="1.0"?>
<plist version="1.0">
<dict>
    <key>same line</key><string>lost</string>
    <key>empty</key>
    <string></string>
    <key>closed at once</key>
    <string/>
    <key>markup</key>
    <string>a </dict> &amp; b</string>
    <key>twice</key>
    <array>
    </array>
    <real>-1.5</real>
    </array>
    <key>padded</key>
    <integer>007</integer>
    <key>two lines</key>
    <string>first
    second</string>
    <key>endless</key>
    <real>inf</real>
    <key>bookmark</key>
    <data></data>
    <key>cut off</key>
    <array>
        <key>ignored</key>
        <integer>007</integer>
        </dict>
        <true/>
        <array/>
        <dict>
            <false/>
            <key>inner</key>
            <dict/>
            <key>last</key>
            <stri)");
    EXPECT_EQ(read,
              Json::parse(R"({"empty": "", "markup": "a </dict> &amp; b", "twice": -1.5, "padded": "007",
        "two lines": null, "endless": null, "cut off": [7, true, [], {"": false, "inner": {}}]})"));
    EXPECT_EQ(readPropertyList("no list at all"), Json::object());
}

TEST(PropertyListTest, WhatIsNestedTooDeeplyIsLeftOutAndTheRestIsRead) {
    std::string text = "<dict>\n<key>deep</key>\n";
    for (const char* line : {"<array>\n", "</array>\n"})
        for (int i = 0; i < 100000; ++i) text += line;
    // The 100000 closing lines must be matched even past the depth limit, or "after" would be read
    // at the wrong level.
    const Json read = readPropertyList(text + "<key>after</key>\r\n<true/>\r\n</dict>");
    EXPECT_EQ(read["after"], true);
    // 63 pairs of brackets remain, 126 characters.
    EXPECT_EQ(read["deep"].dump().size(), 2u * 63);
}

TEST(PropertyListTest, WritesOneElementOnEachLine) {
    const std::string text =
        writePropertyList(Json::parse(R"({"a": [1, 0.0, 1.0, ""], "b": null, "c": [], "d": true})"));
    EXPECT_EQ(
        text.substr(text.find("<dict>")),
        "<dict>\n\t<key>a</key>\n\t<array>\n\t\t<integer>1</integer>\n\t\t<real>0.0</real>\n\t\t<real>1</"
        "real>\n"
        "\t\t<string></string>\n\t</array>\n\t<key>b</key>\n\t<data></data>\n\t<key>c</key>\n\t<array/>\n"
        "\t<key>d</key>\n\t<true/>\n</dict>\n</plist>\n");
}

}  // namespace

}  // namespace ruxi
