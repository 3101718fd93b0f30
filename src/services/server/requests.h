#pragma once

#include <string>
#include <utility>
#include <vector>

#include "lib/system/callback.h"
#include "services/server/outcome.h"

// Requests to the maker's server for callers without a screen: no spinner and no popup.
// Without a server they fail in the next tick.

namespace ruxi::services {

enum class Endpoint {
    test,
    newest,
    best,
    json,
    upload,
    request_a_short_rcode,
    report,
    rate,
    audit,
    ad,
    statReport,
    // The server has these too; nothing here asks for them.
    oldUpload,
    like,
    validate_rcode_test
};
std::string urlOf(Endpoint endpoint);  // empty without a server

bool hasServer();

constexpr std::size_t mostJsonBytes = 1 << 20;

// What every request begins as. The identity headers, which hold the key, go to the
// server's own scheme, host and port only; the answer is limited to `mostJsonBytes`.
HttpRequest serverRequest(const std::string& url, HttpMethod method);

// Makes a text from a document or an answer safe for a header: takes out what could end the header.
std::string headerValue(std::string text);

using Form = std::vector<std::pair<std::string, std::string>>;  // sent in this order
std::string encodeForm(const Form& form);

using OnOutcome = Callback<const Outcome&>;

struct LinkOptions {
    std::string url;
    HttpMethod mode = HttpMethod::post;
    Form body;
    std::optional<FileName> response;  // the answer goes into this file
    OnOutcome onComplete;
    OnOutcome onBlock;  // after the server's message, if it sent one
};
HttpHandle link(LinkOptions options);

// Every write is preceded by a challenge: the server hands out a code that counts once, and
// `onProof` gets the fields "rvalue" and "rcode" that show we hold the key.
HttpHandle challenge(Callback<const Form&> onProof, OnOutcome onFailure);

}  // namespace ruxi::services
