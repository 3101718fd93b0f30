#include "services/server/outcome.h"

#include "engine/device/desktop.h"
#include "engine/dialogs/alert.h"
#include "engine/net/address.h"
#include "engine/time/timers.h"
#include "engine/widgets/text_edit.h"
#include "services/json_fields.h"

namespace ruxi::services {

namespace {

constexpr const char *success = "1", *noCode = "999", *mustUpdate = "-997";
constexpr std::size_t longestMessage = 2000;

std::string resultCode(const HttpAnswer& answer, AnswerRule rule) {
    if (answer.headers.empty()) return noCode;
    if (const std::optional<std::string> code = answer.header("x-ruxi-code")) return *code;
    if (rule == AnswerRule::lax) return success;
    const std::string type = answer.header("content-type").value_or("");
    for (const char* accepted : {"image/", "application/zip", "application/json"})
        if (type.find(accepted) != type.npos) return success;
    return noCode;
}

void insist(const std::string& message, const std::string& url) {
    showAlert({.message = message, .buttons = {"ok"}, .onAnswer = [message, url](std::optional<int>) {
                   openServerAddress(url);
                   timers().start(1, [message, url] { insist(message, url); });
               }});
}

}  // namespace

std::string Outcome::message() const {
    return (kind == Kind::unavailable ? "Network Unavailable: " : "Network Error: ") + detail;
}

Outcome judge(HttpAnswer answer, AnswerRule rule) {
    using Kind = Outcome::Kind;
    if (answer.failed()) return {Kind::unavailable, answer.error, answer};
    if (!answer.isSuccess())
        return {Kind::unusable, answer.body.empty() ? std::to_string(answer.status) : answer.body, answer};
    const std::string code = resultCode(answer, rule);
    return {code == success ? Kind::ok : Kind::refused, code, std::move(answer)};
}

void showServerMessage(const Outcome& outcome) {
    if (outcome.kind != Outcome::Kind::refused) return;
    const Json body = decodeObject(outcome.answer.body);
    if (!memberOf(body, "message").is_string()) return;
    const std::string message = leadingBytes(textOf(body, "message"), longestMessage),
                      url = textOf(body, "url");
    if (outcome.detail == mustUpdate) return insist(message, url);
    showAlert({.message = message,
               .buttons = {"ok", "cancel"},
               .onAnswer =
                   [url](std::optional<int> button) {
                       if (button == 0) openServerAddress(url);
                   },
               .greenButton = 0});
}

void openServerAddress(const std::string& url) {
    if (originOf(url)) openAddress(url);
}

}  // namespace ruxi::services
