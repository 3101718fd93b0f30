#include "services/server/requests.h"

#include <map>

#include "engine/files/digest.h"
#include "engine/net/address.h"
#include "engine/widgets/text_edit.h"
#include "lib/config/app.h"
#include "services/json_fields.h"

namespace ruxi::services {

namespace {

constexpr std::size_t longestHeaderValue = 1000;

}  // namespace

std::string urlOf(Endpoint endpoint) {
    using enum Endpoint;
    static const std::map<Endpoint, const char*> paths = {{test, "test"},
                                                          {newest, "newest"},
                                                          {best, "best"},
                                                          {json, "json_file"},
                                                          {upload, "upload_data"},
                                                          {request_a_short_rcode, "request_a_short_rcode"},
                                                          {report, "report"},
                                                          {rate, "rate"},
                                                          {audit, "audit"},
                                                          {ad, "ad"},
                                                          {statReport, "stat_report"},
                                                          {oldUpload, "upload"},
                                                          {like, "like"},
                                                          {validate_rcode_test, "validate_rcode_test"}};
    return app().config.network.endpoint(paths.at(endpoint));
}

bool hasServer() {
    return !app().config.network.baseURL.empty();
}

HttpRequest serverRequest(const std::string& url, HttpMethod method) {
    HttpRequest request{
        .url = hasServer() ? url : "", .method = method, .mostBytes = mostJsonBytes, .isSecureOnly = true};
    const NetworkConfig& network = app().config.network;
    const std::optional<Origin> origin = originOf(request.url);
    if (origin && origin == originOf(network.baseURL))
        for (const auto& [name, value] : network.genHeaders()) request.headers[name] = headerValue(value);
    request.headers["Accept"] = "application/json";
    return request;
}

std::string headerValue(std::string text) {
    std::erase_if(text, [](const char& sign) { return hasControlCharacters({&sign, 1}); });
    return leadingBytes(std::move(text), longestHeaderValue);
}

std::string encodeForm(const Form& form) {
    std::string text;
    for (const auto& [name, value] : form)
        text += (text.empty() ? "" : "&") + name + "=" + encodeFormValue(value);
    return text;
}

HttpHandle link(LinkOptions options) {
    HttpRequest request = serverRequest(options.url, options.mode);
    request.body = encodeForm(options.body);
    request.contentType = "application/x-www-form-urlencoded";
    request.target = options.response;
    return sendHttp(std::move(request), [options = std::move(options)](const HttpAnswer& answer) {
        const Outcome outcome = judge(answer);
        showServerMessage(outcome);
        (outcome.isOk() ? options.onComplete : options.onBlock)(outcome);
    });
}

HttpHandle challenge(Callback<const Form&> onProof, OnOutcome onFailure) {
    const auto prove = [onProof, onFailure](const Outcome& outcome) {
        const Json body = decodeObject(outcome.answer.body);
        if (!memberOf(body, "rcode").is_string())
            return onFailure(Outcome::invalid(Outcome::Kind::unavailable));
        const std::string code = textOf(body, "rcode");
        onProof({{"rvalue", md5(app().settings.apiKey + code)}, {"rcode", code}});
    };
    return link({.url = urlOf(Endpoint::request_a_short_rcode), .onComplete = prove, .onBlock = onFailure});
}

}  // namespace ruxi::services
