/*
 * Checks how the program settles its language, texts, device class, settings and server addresses,
 * and what its log lines look like. Most tests run a table of inputs through one function; those
 * for settings and logging capture stderr and read back what was written.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/app/facts.h"
#include "lib/config/config.h"
#include "lib/config/platform.h"
#include "lib/config/settings.h"
#include "lib/config/texts.h"
#include "lib/system/logger.h"

namespace ruxi {

namespace {

TEST(ConfigTest, LocalesGiveLanguageCodes) {
    // Codes are lower case, without encoding or modifier, and a list such as fr:de gives its first
    // entry. Chinese is told apart by script: a script that is named beats the region, so
    // zh-Hans-HK is zh_hans though zh_HK is zh_hant. The language must match whole, which keeps
    // zha from being taken for zh.
    const std::pair<const char*, const char*> cases[] = {
        {"en_US.UTF-8", "en_us"},  {"pt_BR", "pt_br"},
        {"ja_JP.eucJP", "ja_jp"},  {"ca_ES@valencia", "ca_es"},
        {"C.UTF-8", "en"},         {"", "en"},
        {"fr:de", "fr"},           {"zh_CN.GB18030", "zh_hans"},
        {"zh-Hans-HK", "zh_hans"}, {"zh_TW", "zh_hant"},
        {"zh_HK", "zh_hant"},      {"zha", "zha"},
    };
    for (const auto& [locale, code] : cases) EXPECT_EQ(languageCodeOf(locale), code) << locale;
}

TEST(ConfigTest, TextsAreFoundByRegionThenLanguageThenDefault) {
    const Translations texts = {{"default", "hello"}, {"pt", "olá"}, {"pt_br", "oi"},
                                {"es_mx", "hola"},    {"en", "hi"},  {"zh_hant", "你好"}};
    // After the exact code and the bare language comes another region or script of the same
    // language, so es_es finds es_mx and zh_hans finds zh_hant. The code e matches neither en nor
    // es_mx and gets the default.
    const std::pair<const char*, const char*> cases[] = {
        {"pt_br", "oi"},     {"pt_pt", "olá"}, {"es_es", "hola"},  {"en_gb", "hi"},
        {"zh_hans", "你好"}, {"e", "hello"},   {"ru_ru", "hello"},
    };
    for (const auto& [language, text] : cases) EXPECT_EQ(translated(texts, language), text) << language;
}

TEST(ConfigTest, ConnectionTextsOfAGameGoBeforeTheSharedOnes) {
    EXPECT_EQ(connectText("vs_draw", "on_finish_hint_content"), "确定全部画完了吗？");
    EXPECT_EQ(connectText("tutorial_draw", "on_finish_hint_content"), "确定要结束绘画教学吗？");
    // When no text is found the result is an empty string and not an error.
    EXPECT_EQ(connectText("tutorial_draw", "speech_get_invite"), "");
}

TEST(ConfigTest, DevicesArePhonesOrTablets) {
    struct Case {
        const char* name;
        bool isSimulator;
        int width, height;
        double dotsPerInch;
        bool isTablet;
        const char* architecture = "";
    };
    // On android the same pixels make a phone at 400 dots per inch, about 6.4 inches across, and a
    // tablet at 300, about 8.6. The two ios cases differ in architecture alone. A linux or win32
    // device that is no simulator counts as a tablet even at 540 by 1200.
    const Case cases[] = {
        {"linux", false, 540, 1200, 96, true},      {"linux", true, 1080, 1920, 96, false},
        {"linux", true, 1536, 2048, 96, true},      {"win32", false, 540, 1200, 96, true},
        {"android", false, 1080, 2340, 400, false}, {"android", false, 1080, 2340, 300, true},
        {"Ohos", false, 1600, 2133, 600, true},     {"Ohos", false, 1080, 1440, 600, false},
        {"ios", false, 2048, 2732, 264, false},     {"ios", false, 2048, 2732, 264, true, "iPad8,1"},
    };
    for (const Case& test : cases) {
        const Platform platform = Platform::of(
            {test.name, test.architecture, test.isSimulator, test.width, test.height, test.dotsPerInch});
        EXPECT_EQ(platform.isTablet, test.isTablet)
            << test.name << " " << test.width << " " << test.dotsPerInch;
        EXPECT_EQ(platform.isPhone, !test.isTablet);
    }
}

TEST(ConfigTest, SettingsFilesAreCheckedAndKeepTheirSecrets) {
    const std::string path = testing::TempDir() + "settings.json";
    const auto read = [&](const std::string& text) {
        // The stream is a temporary, so the file is flushed and closed before it is read. The
        // capture begun next stays open, and each caller has to end it.
        std::ofstream(path) << text;
        testing::internal::CaptureStderr();
        return readSettings(path);
    };
    const std::optional<Settings> settings =
        read(R"({"server": "https://example.org", "apiKey": "secret", "uploadLimit": 5})");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    ASSERT_TRUE(settings);
    // A missing final slash is added, because endpoint() joins its path straight to the base
    // address.
    EXPECT_EQ(settings->server, "https://example.org/");
    EXPECT_EQ(settings->digestPrefix, "");
    EXPECT_EQ(settings->uploadLimit, 5);
    // A string cut short, a wrong type, a file that is no object and an empty file: each must be
    // reported without quoting its content, which could hold a key.
    for (const char* broken : {R"({"apiKey": "secret)", R"({"apiKey": ["secret"]})", R"("secret")", ""}) {
        EXPECT_FALSE(read(broken)) << broken;
        const std::string log = testing::internal::GetCapturedStderr();
        EXPECT_NE(log, "");
        EXPECT_EQ(log.find("secret"), log.npos) << log;
    }
}

TEST(ConfigTest, WithoutAServerThereIsNoAddress) {
    NetworkConfig network;
    EXPECT_EQ(network.endpoint("report"), "");
    network.baseURL = "https://example.org/";
    EXPECT_EQ(network.endpoint("report"), "https://example.org/api/ruxi_kantor_v1/report");
}

TEST(LoggerTest, LinesNameTheirSourceOnDemand) {
    Logger logger("cart", false);
    testing::internal::CaptureStderr();
    logger.debug("unheard");
    logger.info("one");
    logger.setShowPath(true);
    logger.info("two");
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_NE(log.find("[INFO][cart]one\n"), log.npos) << log;
    // The source is this file's name without its ending, so renaming the file changes the expected
    // line.
    EXPECT_NE(log.find("[INFO][cart][config_test]two\n"), log.npos) << log;
    EXPECT_EQ(log.find("unheard"), log.npos);
}

}  // namespace

}  // namespace ruxi
