#pragma once

#include <string>

#include "engine/net/http.h"

namespace ruxi::services {

// What an answer without a result code counts as.
enum class AnswerRule {
    strict,  // a success only when it is JSON, a picture or a zip
    lax,     // a success; and the server's messages are not shown. The online gallery's rule
};

// How a request to the maker's server ended.
struct Outcome {
    enum class Kind {
        ok,
        unavailable,  // no answer; the detail says why
        unusable,     // a status other than 2xx, or nonsense; the detail is the body or says so
        refused,      // the detail is the result code
    };
    Kind kind = Kind::ok;
    std::string detail;
    HttpAnswer answer;

    bool isOk() const { return kind == Kind::ok; }
    // What the failure popup says.
    std::string message() const;

    // For an answer that passed as a success, but is not what was asked for.
    static Outcome invalid(Kind kind = Kind::unusable) { return {kind, "Response is not valid"}; }
};

Outcome judge(HttpAnswer answer, AnswerRule rule = AnswerRule::strict);

// Shows the message that came with a refusal, if one did. That of the code "-997" comes
// back for as long as the program runs.
void showServerMessage(const Outcome& outcome);

// Opens an address that the server named: http and https only.
void openServerAddress(const std::string& url);

}  // namespace ruxi::services
