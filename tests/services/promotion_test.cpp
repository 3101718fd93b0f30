#include "engine/display/text.h"
#include "lib/config/app.h"
#include "lib/storage/data_manager.h"
#include "server/served_app.h"
#include "services/feedback/texts.h"
#include "services/promotion/advertisement.h"
#include "services/promotion/badge.h"
#include "services/promotion/banners.h"

namespace ruxi::services {

namespace {

// Reads both factors off the screen and taps their product digit by digit: 7 and 8 give 56, so "5"
// and then "6". The gate must be up by then, as num1 and num2 are read without asking whether they
// are shown.
struct PromotionTest : ServedApp {
    void passGate() {
        engine->advance(300);
        const auto number = [](const char* name) { return std::stoi(findShown(name).as<Text>()->text()); };
        for (const char digit : std::to_string(number("num1") * number("num2")))
            play(std::string("tap \"") + digit + "\"");
        play("wait 1500ms");
    }
};

TEST_F(PromotionTest, AnAdOpensThreeTimesAndANewOneBeginsAgain) {
    start({});
    const Ref<Advertisement> icon = create<Advertisement>({.x = 700, .y = 700});
    for (int i = 0; i < 10; ++i) icon->updateOpenTimes();
    // The answer comes from the server's thread in real time, so the test ticks until it is
    // stored, and counts the requests after that.
    ASSERT_TRUE(tickUntil(*engine, [] { return Data.loadJson("ad.cache").value()["ad"].is_object(); }));
    EXPECT_EQ(server.received("v1/ad").size(), 1u);
    EXPECT_FALSE(icon->isVisible) << "the first ad waits for the next refresh";
    icon->updateIcon();
    for (int i = 0; i < 3; ++i) {
        play("tap \"ad-icon\"");
        passGate();
        play("wait for text \"Draw a snail!\"\ntap \"back\"");
    }
    EXPECT_FALSE(create<Advertisement>({})->isVisible);

    // The text matches /api/ruxi_kantor_v1/ad but not /ad.html. The new ad has another id and
    // leads to /gone, which the server answers with 404.
    server.misbehave("v1/ad",
                     {.body = R"({"id":2,"title":"t","content":"","url":")" + server.address() + "gone\"}"});
    icon->get();
    play("wait for \"ad-icon\"");
    icon->showAd();
    play("wait for text \"could not be loaded\"");
    EXPECT_EQ(server.received("gone").size(), 2u);
}

TEST_F(PromotionTest, BannersTakeTurnsAndLeadThroughTheGate) {
    start({.hasServer = false});
    // Creates and removes one Ads, so each character of shown stands for one opening: "010100"
    // means that the second and the fourth had banners.
    const auto opening = [](const AdsConfig& config) {
        const Ref<Ads> ads = create<Ads>(config);
        const bool isShown = ads->count() > 0;
        ads->removeSelf();
        return isShown ? "1" : "0";
    };
    AdsConfig config{.rate = 1,
                     .repeatTimes = 1,
                     .coachNums = 2,
                     .advertisements = {{"sample"}, {"no pictures"}, {"sample"}}};
    std::string shown;
    for (int i = 0; i < 6; ++i) shown += opening(config);
    EXPECT_EQ(shown, "010100");
    EXPECT_STREQ(opening({.rate = 1, .repeatTimes = 9}), "0") << "no banners";
    EXPECT_STREQ(opening({}), "0");
    EXPECT_EQ(Data.loadJson("ads.data").value()["times"], 8) << "a lost draw does not count";

    create<Ads>({.rate = 1, .repeatTimes = 99, .advertisements = {{"sample", "https://example.org/"}}});
    play("wait 1100ms\ntap \"banner sample\"\nwait 1100ms\ntap \"b\"");
    // Captured only from here, so the comparison covers just what passing the gate prints; any
    // further line on stderr would fail it.
    testing::internal::CaptureStderr();
    passGate();
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "open https://example.org/\n");
    play("expect no \"b\"\nexpect no \"banner sample\"");
}

TEST_F(PromotionTest, TheRateBadgeWaitsTenTriesAndEndsAfterFourUses) {
    start({.hasServer = false});
    // With times at 3, the single use below is the fourth and last.
    Data.save("rate.data", {{"rate", 1}, {"times", 3}});
    for (int i = 0; i < 10; ++i) EXPECT_FALSE(create<Badge>({.kind = BadgeKind::rate})->isShowed());
    create<Badge>({.kind = BadgeKind::rate})->show();
    play("wait 400ms\ntap \"rate-badge\"");
    passGate();
    play("expect text \"Do you like this app?\"\nwait 600ms\ntap \"alert-1\"\nexpect no \"rate-badge\"");
    Json record = Data.loadJson("rate.data").value();
    EXPECT_EQ(record["rate"], 0.15);
    // Only the rate is put back to 1 and the rest of the record stays, so it isn't a lowered rate
    // that keeps the badge away next.
    record["rate"] = 1;
    Data.save("rate.data", record);
    const Ref<Badge> spent = create<Badge>({.kind = BadgeKind::rate});
    EXPECT_FALSE(spent->isShowed());
    EXPECT_TRUE(spent->checkCanShowMoreApps());
}

TEST_F(PromotionTest, FeedbackTextsAreOfTheRegionTheLanguageOrEnglish) {
    start({.hasServer = false});
    // "de_lu" gets the same word as "de", and "eo" gets the English one.
    const std::pair<const char*, const char*> words[] = {
        {"es_mx", "Enviar"}, {"de", "Senden"},    {"de_lu", "Senden"}, {"nb_no", "Send"},
        {"pt_ao", "Enviar"}, {"zh_hant", "送出"}, {"eo", "submit"},
    };
    for (const auto& [language, word] : words)
        EXPECT_EQ(feedbackText("submitText", language), word) << language;
    EXPECT_EQ(feedbackText("titleText", "en").find("email"), std::string::npos);
    // The title mentions email only once an address is set; the check above finds none before.
    app().settings.supportMail = "help@example.org";
    EXPECT_TRUE(feedbackText("titleText", "en").ends_with("contact us by email (help@example.org)"));
}

}  // namespace

}  // namespace ruxi::services
