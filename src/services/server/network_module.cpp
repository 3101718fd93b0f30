#include "services/server/network_module.h"

#include "engine/display/image.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/listing.h"
#include "engine/net/address.h"
#include "lib/config/app.h"
#include "lib/scenes/spinner.h"
#include "lib/storage/crypto.h"
#include "lib/system/screen.h"
#include "services/popups/network_fail_tips.h"

namespace ruxi::services {

namespace {

bool isFilePath(const std::string& path) {
    return !path.empty() && isSafeName(path);
}

bool cache(const std::string& path, const std::string& bytes) {
    const std::size_t slash = path.rfind('/');
    return (slash == path.npos || makeFolder(path.substr(0, slash), Folder::temporary)) &&
           saveFile(path, bytes, Folder::temporary);
}

}  // namespace

NetworkModule::~NetworkModule() {
    cancelAll();
    if (popup_) popup_->removeSelf();
}

void NetworkModule::cancelAll() {
    round_ = std::make_shared<bool>();
    for (const HttpHandle& handle : std::exchange(handles_, {})) handle.cancel();
    for (const Ref<DisplayObject>& spinner : std::exchange(loadingSprites_, {})) spinner->removeSelf();
}

// --- What a person sees of a request

void NetworkModule::setLoadingParams(Group& parent, Vec2 place) {
    loadingParent_ = &parent;
    loadingPlace_ = place;
}

Ref<DisplayObject> NetworkModule::networkLoading() {
    const bool isSeen = loadingParent_ == &stage() || loadingParent_->isOnDisplay();
    const Ref<Spinner> spinner =
        createIn<Spinner>(isSeen ? *loadingParent_ : stage(), loadingPlace_.x, loadingPlace_.y);
    spinner->isVisible = isSeen;
    spinner->play();
    loadingSprites_.push_back(spinner);
    return spinner;
}

OnOutcome NetworkModule::listen(OnOutcome onOk, OnFailure onFailure) {
    return unlessCancelled([this, spinner = networkLoading(), onOk, onFailure](const Outcome& outcome) {
        spinner->removeSelf();
        std::erase(loadingSprites_, spinner);
        outcome.isOk() ? onOk(outcome) : tell(outcome, onFailure);
    });
}

void NetworkModule::tell(const Outcome& failure, const OnFailure& onFailure) {
    if (onFailure.onErrorTip)
        onFailure.onErrorTip(failure);
    else
        popup_ = showNetworkFailTips(failure.message());
    if (rule_ == AnswerRule::strict) showServerMessage(failure);
    onFailure.onError();
}

// --- Requests

void NetworkModule::send(HttpRequest request, std::function<void(Outcome)> listener) {
    handles_.push_back(sendHttp(std::move(request), [rule = rule_, listener](HttpAnswer answer) {
        listener(judge(std::move(answer), rule));
    }));
}

void NetworkModule::request(HttpRequest request, OnOutcome onOk, OnFailure onFailure) {
    send(std::move(request), listen(std::move(onOk), std::move(onFailure)));
}

void NetworkModule::networkTest(Callback<> onOk, Callback<> onError) {
    setLoadingParams(stage(), {screen().CX, screen().CY});
    request(serverRequest(urlOf(Endpoint::test), HttpMethod::get), [onOk] { onOk(); }, {onError});
}

void NetworkModule::requestNewest(Callback<const Listing&> onList, Callback<> onError) {
    requestList(urlOf(Endpoint::newest) + (app().config.testMode ? "?test=1" : "?test=0"), onList, onError);
}

void NetworkModule::requestBest(Callback<const Listing&> onList, Callback<> onError) {
    requestList(urlOf(Endpoint::best), onList, onError);
}

void NetworkModule::requestList(const std::string& url, Callback<const Listing&> onList, Callback<> onError) {
    const auto read = [this, onList, onError](const Outcome& outcome) {
        const std::optional<Listing> listing = readListing(outcome.answer.body);
        listing ? onList(*listing) : tell(Outcome::invalid(), {onError});
    };
    request(serverRequest(url, HttpMethod::get), read, {onError});
}

void NetworkModule::requestThumb(const std::string& base, const std::string& path, Callback<> onDone,
                                 OnFailure onFailure) {
    if (!isFilePath(path)) return tell(Outcome::invalid(), onFailure);
    if (fileExists(path, Folder::temporary)) return onDone();
    const bool isOwnHost = base.starts_with(app().config.network.baseURL + "app/");
    HttpRequest request = serverRequest(isOwnHost ? base + path : base, HttpMethod::get);
    request.mostBytes = path.ends_with(".json") ? mostJsonBytes : mostFileBytes;
    send(std::move(request), [path, listener = listen([onDone] { onDone(); }, onFailure)](Outcome outcome) {
        if (!outcome.isOk()) return listener(outcome);
        if (outcome.answer.body.empty()) return listener(Outcome::invalid());
        const auto isCached = std::make_shared<bool>();
        doFileWork(
            [isCached, path, bytes = std::move(outcome.answer.body)] { *isCached = cache(path, bytes); },
            [isCached, listener] {
                listener(*isCached ? Outcome() : Outcome{Outcome::Kind::unusable, "cannot write file"});
            });
    });
}

void NetworkModule::checkUrl(const std::string& base, const std::string& path, Callback<> onOk,
                             OnFailure onFailure) {
    if (!isFilePath(path)) return tell(Outcome::invalid(), onFailure);
    const std::string folder = base.ends_with('/') ? base : base + "/";
    request(
        serverRequest(folder + path, HttpMethod::head), [onOk] { onOk(); }, std::move(onFailure));
}

void NetworkModule::peekJson(const OnlineItem& item, OnOutcome onOk, Callback<> onError) {
    const std::string url = urlOf(Endpoint::json) + "?id=" + encodeFormValue(item.id);
    request(serverRequest(url, HttpMethod::get), std::move(onOk), {std::move(onError)});
}

void NetworkModule::uploadBinaryFile(const std::string& url, const FileName& file, OnOutcome listener,
                                     HttpHeaders extras) {
    const auto request = std::make_shared<HttpRequest>(serverRequest(url, HttpMethod::post));
    request->contentType = "application/octet-stream";
    request->headers["filename"] = headerValue(file.name);
    for (const auto& [name, value] : extras) request->headers[name] = headerValue(value);
    // Megabytes take longer to read and sign than a tick lasts. The bytes that were signed are
    // sent, whatever becomes of the file during the challenge.
    const auto isRead = std::make_shared<bool>();
    const auto readAndSign = [request, isRead, file, prefix = app().settings.digestPrefix] {
        std::optional<std::string> bytes = readFile(file.name, file.folder);
        if (!bytes) return;
        request->headers.emplace("x-ruxi-fsg", digestOf(*bytes, prefix));
        request->body = std::move(*bytes);
        *isRead = true;
    };
    const auto upload = [request, listener, rule = rule_](const Form& proof) {
        request->url += "?" + encodeForm(proof);
        sendHttp(std::move(*request),
                 [listener, rule](const HttpAnswer& answer) { listener(judge(answer, rule)); });
    };
    // Without its answer: the challenge has shown the server's message already.
    const auto fail = [listener](const Outcome& failure) { listener({failure.kind, failure.detail}); };
    doFileWork(readAndSign, unlessCancelled([this, isRead, upload, fail] {
                   if (!*isRead) return fail({Outcome::Kind::unavailable, "cannot read file"});
                   handles_.push_back(challenge(upload, fail));
               }));
}

}  // namespace ruxi::services
