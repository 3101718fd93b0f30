/*
 * Keeps the words of the two-player functions in tables by section and key, and looks them up for
 * the callers. The sections of the games are passed through game(), which adds the words they
 * share. The tables are filled once, before the lookups, and are not changed later. gameTexts has
 * to stay above sections, because globals of one source file are initialised from top to bottom
 * and game() reads it while sections is being built.
 */
#include "engine/base/error.h"
#include "lib/config/texts.h"

namespace ruxi {

namespace {

using Texts = std::map<std::string, std::string>;

// The same in all games of two players.
const Texts gameTexts = {
    {"get_invite_title", "邀请"},
    {"on_disconnect_title", "注意"},
    {"on_disconnect_content", "很抱歉，连接断开了，请退出！"},
    {"on_disconnect_button", "确定"},
    {"speech_on_disconnect", "很抱歉，连接断开了，请退出！"},
    {"on_finish_hint_title", "提醒"},
    {"on_finish_hint_content", "确定全部画完了吗？"},
    {"speech_on_finish_hint_content", "确定全部画完了吗？"},
    {"on_finish_hint_button_left", "❌"},
    {"on_finish_hint_button_right", "✔️"},
};

Texts game(Texts own) {
    // A map's insert skips keys that are already there, so the order of the two steps decides who
    // wins. "tutorial_draw" brings its own "on_finish_hint_content" and keeps it, but takes
    // "on_finish_hint_title" from the shared words.
    own.insert(gameTexts.begin(), gameTexts.end());  // its own words go first
    return own;
}

// "common", "dual_draw" and "system" do not go through game(), so they hold just what is written
// here. Asking "dual_draw" for "on_disconnect_title" therefore gives an empty text, while
// "vs_draw" has one.
const std::map<std::string, Texts> sections = {
    {"common",
     {
         {"devices_title", "请选择要邀请的伙伴"},
         {"connecting_title", "请稍等"},
         {"connecting_content", "正在连接中..."},
         {"connecting_button", "❌"},
         {"button_left", "❌"},
         {"button_right", "✔️"},
         {"leave_title", "提醒"},
         {"leave_content", "还想和伙伴一起画吗？"},
         {"game_in_development_title", "提示"},
         {"game_in_development_content", "游戏正在开发中"},
         {"game_in_development_button", ""},
         {"speech_game_vs_draw", "欢迎进入临摹比赛游戏，请选择你要邀请的伙伴："},
         {"speech_game_cooperation_draw", "欢迎进入你画一部份我画一部份游戏，请选择你要邀请的伙伴："},
         {"speech_game_pingpong_draw", "欢迎进入你画一笔我画一笔游戏，请选择你要邀请的伙伴："},
         {"speech_game_tutorial_draw", "欢迎使用绘画教学功能，你想当学生还是老师呢？"},
         {"speech_game_draw_together", "欢迎使用一起画功能，请选择你要邀请的伙伴："},
         {"drawing_too_long", "这幅画的笔画太多了，不能分享。换一张新的纸吧！"},
         {"toast_connect_failed", "很抱歉，连接失败了"},
         {"toast_disconnected", "连接断开了"},
         {"toast_connected", "连接成功了"},
         {"toast_remote_refused", "对方拒绝了"},
         {"toast_tv_disconnect", "观看设备断开了"},
         {"toast_tv_connect", "观看设备已连接"},
     }},
    {"dual_draw",
     {
         {"get_invite_title", "邀请"},
         {"get_invite_content", "有人邀请你一起画，是否接受？"},
         {"get_invite_content_when_drawing",
          "有人邀请你一起画，当前的绘画数据会保存到画廊，不会丢失，是否接受？"},
         {"speech_get_invite", "有伙伴邀请你一起画，加入吗？"},
     }},
    {"tutorial_draw",
     game({
         {"get_invite_content", "伙伴想和你玩绘画教学功能，加入吗？"},
         {"get_invite_content_when_drawing", "伙伴想和你玩绘画教学功能，加入吗？"},
         {"on_finish_hint_content", "确定要结束绘画教学吗？"},
         {"speech_on_finish_hint_content", "确定要结束绘画教学吗？"},
         {"select_character_title", ""},
         {"select_character_content",
          "欢迎使用绘画教学功能，你想当学生（🧒）还是老师（👨‍🏫）呢？"},
         {"select_character_button_left", "🧒"},
         {"select_character_button_right", "👨‍🏫"},
         {"speech_get_invite1", "有伙伴想教你画画，快来学吧"},
         {"speech_get_invite2", "有伙伴想向你学画画，快去教他吧"},
         {"label_hint_teacher", "轮到你教了"},
         {"label_hint_student", "轮到你画了"},
         {"label_hint_student_again", "请重新画"},
         {"label_hint_student_teacher_is_drawing", "对方正在绘画中..."},
         {"speech_hint_teacher", "开始画吧"},
         {"speech_hint_student", "开始画吧"},
         {"speech_hint_student_again", "你可以画的更好的，请重新画一次"},
     })},
    {"pingpong_draw", game({
                          {"get_invite_content", "伙伴想和你玩你画一笔我画一笔的游戏，是否接受？"},
                          {"get_invite_content_when_drawing", "伙伴想和你玩你画一笔我画一笔的游戏，加入吗？"},
                          {"speech_get_invite", "有伙伴邀请你玩你画一笔我画一笔的游戏，立即加入吧"},
                          {"speech_hint_its_your_turn", "轮到你画了"},
                      })},
    {"cooperation_draw",
     game({
         {"get_invite_content", "伙伴想和你玩画一部份我画一部份游戏，加入吗？"},
         {"get_invite_content_when_drawing", "伙伴想和你玩画一部份我画一部份游戏，加入吗？"},
         {"speech_get_invite", "有伙伴邀请你玩你画一部份我画一部份游戏，立即参加吧"},
         {"speech_on_wait_hint", "对方还没有画完，请稍等"},
         {"speech_hint_its_your_turn", "请开始画吧"},
     })},
    {"vs_draw", game({
                    {"get_invite_content", "伙伴想和你玩临摹比赛游戏，加入吗？"},
                    {"get_invite_content_when_drawing", "伙伴想和你玩临摹比赛游戏，加入吗？"},
                    {"speech_get_invite", "伙伴想和你玩临摹比赛游戏，立即加入吧"},
                    {"speech_on_wait_hint", "对方还没有画完，请稍等"},
                    {"speech_hint_its_your_turn", "请开始画吧"},
                })},
    {"system",
     {
         {"back_title", "温馨提示"},
         {"back_content", "确定要退出应用吗？"},
     }},
};

}  // namespace

// The two kinds of miss are treated differently: an unknown section throws, an unknown key gives
// an empty string. Some texts are empty on purpose, such as "select_character_title", so a caller
// can't tell these from a misspelt key.
std::string connectText(const std::string& section, const std::string& key) {
    const auto texts = sections.find(section);
    if (texts == sections.end())
        throw ProgramError("there is no section " + section + " of connection texts");
    // Searched with find() because the tables are const, and operator[] would need to add missing
    // keys.
    const auto text = texts->second.find(key);
    return text == texts->second.end() ? "" : text->second;
}

// Builds the ten paths anew on each call, from "1.png" to "10.png" in numeric order. The pictures
// themselves are not looked for here, so a missing one shows up only when it is loaded.
std::vector<std::string> connectEmojis() {
    std::vector<std::string> pictures;
    for (int i = 1; i <= 10; ++i)
        pictures.push_back("assets/images/scene/connect/emoji/" + std::to_string(i) + ".png");
    return pictures;
}

}  // namespace ruxi
