/*
 * Carries one HTTP request from its first address through its redirects to an answer. The
 * constructor checks the request, start() makes an easy handle, and libcurl then calls
 * takeHeader() and takeBody(), while the owner calls resume() and checkProgress() in turn. end()
 * finishes, fails, or has redirect() aim at the next address, which leaves the transfer waiting
 * for another start(). A failure can come as early as in the constructor; it marks the transfer as
 * done, with the error as its answer.
 */
#include "engine/net/transfer.h"

#include <fcntl.h>

#include <algorithm>
#include <cstdio>
#include <utility>

#include "engine/base/lower_case.h"
#include "engine/files/file.h"
#include "engine/files/paths.h"
#include "engine/time/clock.h"

namespace ruxi {

namespace {

constexpr int mostRedirects = 5;
// So many bytes in so many ms are the least progress: a few now and then hold up a child for ever.
constexpr double patience = 30'000;
constexpr curl_off_t leastProgress = 1000;
constexpr std::size_t mostHeaders = 200;
// Left alone, libcurl reads megabytes in one call, for longer than a tick may last.
constexpr std::size_t bytesPerStep = 128 << 10;
constexpr const char* cannotWrite = "cannot write file";

std::string trimmed(std::string_view text) {
    const std::size_t first = text.find_first_not_of(" \t\r\n"), last = text.find_last_not_of(" \t\r\n");
    return first == text.npos ? "" : std::string(text.substr(first, last + 1 - first));
}

const char* reasonOf(CURLcode result) {
    switch (result) {
        case CURLE_COULDNT_RESOLVE_HOST:
        case CURLE_COULDNT_RESOLVE_PROXY:
        case CURLE_COULDNT_CONNECT:
            return "no connection";
        case CURLE_PEER_FAILED_VERIFICATION:
        case CURLE_SSL_CONNECT_ERROR:
            return "wrong certificate";
        case CURLE_URL_MALFORMAT:
            return "wrong address";
        default:
            return "broken off";
    }
}

// Given both a bundle and a folder of certificates, libcurl parses the whole bundle for each
// connection, which holds up a tick for 30 ms. In the folder it reads only the one it needs.
void preferCertificateFolder(CURL* easy) {
    const char* folder = nullptr;
    if (curl_easy_getinfo(easy, CURLINFO_CAPATH, &folder) == CURLE_OK && folder)
        curl_easy_setopt(easy, CURLOPT_CAINFO, nullptr);
}

}  // namespace

std::optional<std::string> HttpAnswer::header(std::string name) const {
    const auto found = headers.find(lowerCase(std::move(name)));
    return found == headers.end() ? std::nullopt : std::optional(found->second);
}

Transfer::Transfer(CURLM* multi, HttpRequest request)
    : multi_(multi), request_(std::move(request)), isPost_(request_.method == HttpMethod::post) {
    aimAt(request_.url);
    if (isDone_) return;
    const auto isBroken = [](const auto& header) {
        return hasControlCharacters(header.first + header.second);
    };
    if (std::ranges::any_of(request_.headers, isBroken) || hasControlCharacters(request_.contentType)) {
        fail("wrong header");
    } else if (const std::optional<FileName>& file = request_.bodyFile) {
        std::optional<std::string> bytes = readFile(file->name, file->folder);
        if (!bytes) fail("cannot read file");
        request_.body = std::move(bytes).value_or("");
    }
}

Transfer::~Transfer() {
    stop();
    // Empty once closeTarget() has renamed the file, so this removes only what a broken transfer
    // has left.
    if (!partPath_.empty()) std::remove(partPath_.c_str());
}

void Transfer::aimAt(const std::string& url) {
    answer_ = {.url = url};
    bodyBytes_ = 0;
    const std::optional<Origin> origin = originOf(url);
    if (!origin) return fail(url.empty() ? "no address" : "wrong address");
    // origin_ is still the address before, and empty at the first call, so this can hold only
    // after a redirect.
    const bool isDowngrade = origin_.scheme == "https" && origin->scheme != "https";
    if (isDowngrade || (request_.isSecureOnly && !origin->isSecure())) return fail("unsafe address");
    // Another scheme or port counts as another server too. The headers don't come back if a later
    // redirect returns to the first one.
    if (redirects_ > 0 && *origin != origin_) request_.headers.clear();
    origin_ = *origin;
}

void Transfer::start() {
    easy_ = curl_easy_init();
    if (!easy_) return fail("no connection");
    setOptions();
    movedBytes_ = progressBytes_ = 0;
    pauseAt_ = bytesPerStep;
    // The patience starts here, not when the request was sent, and anew after each redirect.
    lastProgress_ = engineTime();
    if (curl_multi_add_handle(multi_, easy_) != CURLM_OK) fail("no connection");
}

void Transfer::setOptions() {
    const curl_write_callback onHeader = [](char* bytes, std::size_t, std::size_t count, void* self) {
        static_cast<Transfer*>(self)->takeHeader({bytes, count});
        return count;
    };
    const curl_write_callback onBody = [](char* bytes, std::size_t, std::size_t count, void* self) {
        Transfer& transfer = *static_cast<Transfer*>(self);
        // libcurl keeps a chunk that is held back and offers it again after resume(). The limit is
        // looked at between chunks, so one may run past it: at 131,000 of 131,072 bytes a chunk of
        // 16,384 is still taken whole.
        transfer.isPaused_ = transfer.bodyBytes_ >= transfer.pauseAt_;
        if (transfer.isPaused_) return std::size_t{CURL_WRITEFUNC_PAUSE};
        return transfer.takeBody({bytes, count}) ? count : 0;
    };
    curl_easy_setopt(easy_, CURLOPT_URL, answer_.url.c_str());
    curl_easy_setopt(easy_, CURLOPT_PRIVATE, this);
    curl_easy_setopt(easy_, CURLOPT_HEADERFUNCTION, onHeader);
    curl_easy_setopt(easy_, CURLOPT_HEADERDATA, this);
    curl_easy_setopt(easy_, CURLOPT_WRITEFUNCTION, onBody);
    curl_easy_setopt(easy_, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(easy_, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy_, CURLOPT_QUICK_EXIT, 1L);  // cancelling doesn't wait for a name look-up
    // One transfer to a connection: pausing it holds up no other, and header names keep their case.
    curl_easy_setopt(easy_, CURLOPT_HTTP_VERSION, long{CURL_HTTP_VERSION_1_1});
    preferCertificateFolder(easy_);
    // Otherwise a proxy from the environment would get requests that are meant for this machine.
    if (origin_.isLoopback()) curl_easy_setopt(easy_, CURLOPT_NOPROXY, "*");
    if (request_.method == HttpMethod::head) curl_easy_setopt(easy_, CURLOPT_NOBODY, 1L);
    if (request_.method == HttpMethod::post) {
        // The length is given because the body may hold zero bytes. libcurl keeps only the
        // pointer, so the body must not change until stop().
        curl_easy_setopt(easy_, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request_.body.size()));
        curl_easy_setopt(easy_, CURLOPT_POSTFIELDS, request_.body.data());
        headers_ = curl_slist_append(headers_, "Expect:");  // the body follows at once
        if (!request_.contentType.empty()) addHeader("Content-Type", request_.contentType);
    }
    for (const auto& [name, value] : request_.headers) addHeader(name, value);
    curl_easy_setopt(easy_, CURLOPT_HTTPHEADER, headers_);
}

void Transfer::addHeader(const std::string& name, const std::string& value) {
    // To libcurl "name:" means "leave it out", and "name;" an empty value.
    headers_ = curl_slist_append(headers_, (value.empty() ? name + ";" : name + ": " + value).c_str());
}

void Transfer::takeHeader(std::string_view line) {
    if (line.starts_with("HTTP/")) {  // a preliminary answer may have gone before
        long status = 0;
        curl_easy_getinfo(easy_, CURLINFO_RESPONSE_CODE, &status);
        answer_.status = static_cast<int>(status);
        answer_.headers.clear();
        return;
    }
    // The first colon parts name and value; later ones belong to the value. A line without one,
    // such as the blank line at the end, is skipped. Of two headers with one name, the later
    // replaces the earlier.
    const std::size_t colon = line.find(':');
    if (colon != line.npos && answer_.headers.size() < mostHeaders)
        answer_.headers[lowerCase(trimmed(line.substr(0, colon)))] = trimmed(line.substr(colon + 1));
}

// Runs inside libcurl, which is stopped by the result and reports the end itself.
bool Transfer::takeBody(std::string_view bytes) {
    bodyBytes_ += bytes.size();
    // The error is only noted here. fail() would free the handle that libcurl is still using, so
    // end() calls it later.
    if (bodyBytes_ > request_.mostBytes)
        answer_.error = "answer too long";
    else if (!isForTarget())
        appendToBody(bytes);
    else if (!openTarget() || !file_.write(bytes))
        answer_.error = cannotWrite;
    return !answer_.failed();
}

void Transfer::appendToBody(std::string_view bytes) {
    curl_off_t announced = 0;
    // Asked while the body is still empty. A length that wasn't announced comes as -1 and reserves
    // nothing; one beyond mostBytes reserves mostBytes.
    if (answer_.body.empty()) curl_easy_getinfo(easy_, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &announced);
    if (announced > 0) answer_.body.reserve(std::min<std::size_t>(announced, request_.mostBytes));
    answer_.body += bytes;
}

bool Transfer::openTarget() {
    if (file_.isOpen()) return true;
    static long count = 0;  // two transfers may have one target
    const std::string name = request_.target->name + "@part" + std::to_string(++count);
    partPath_ = writablePath(name, request_.target->folder).value_or("");
    if (!partPath_.empty()) file_ = Descriptor(partPath_, O_WRONLY | O_CREAT | O_TRUNC);
    return file_.isOpen();
}

bool Transfer::closeTarget() {
    const std::optional<std::string> path = writableEntry(request_.target->name, request_.target->folder);
    // openTarget() makes an empty file if no body came. close() goes before rename(), so that a
    // late write error leaves the old target as it was.
    if (!path || !openTarget() || !file_.close() || std::rename(partPath_.c_str(), path->c_str()) != 0)
        return false;
    partPath_.clear();
    return true;
}

void Transfer::resume() {
    // Grants another step from where the body stands: at 131,072 bytes the next pause is due at
    // 262,144.
    pauseAt_ = bodyBytes_ + bytesPerStep;
    // Cleared before the call below, since onBody may set it again within it.
    if (!std::exchange(isPaused_, false)) return;
    // The bytes that were held back arrive inside this call.
    if (const CURLcode result = curl_easy_pause(easy_, CURLPAUSE_CONT); result != CURLE_OK) end(result);
}

bool Transfer::checkProgress() {
    curl_off_t sent = 0;
    curl_easy_getinfo(easy_, CURLINFO_SIZE_UPLOAD_T, &sent);
    const curl_off_t moved = sent + static_cast<curl_off_t>(bodyBytes_ + answer_.headers.size());
    // Small gains add up: 400 bytes and then 700 make 1,100 and restart the clock, while 30 bytes
    // a second make only 900 in 30 s, and the request fails.
    if (moved - progressBytes_ >= leastProgress) {
        progressBytes_ = moved;
        lastProgress_ = engineTime();
    }
    if (engineTime() - lastProgress_ >= patience) fail("no answer in time");
    // Tells the caller whether anything moved since its last call, however little.
    return std::exchange(movedBytes_, moved) != moved;
}

void Transfer::end(CURLcode result) {
    const char* location = nullptr;
    curl_easy_getinfo(easy_, CURLINFO_REDIRECT_URL, &location);
    // Copied, as the text belongs to the handle that stop() frees.
    const std::string next = location ? location : "";
    stop();
    // Comes before result, which is a mere write error when takeBody() has refused the bytes.
    if (answer_.failed()) return fail(answer_.error);
    if (result != CURLE_OK) return fail(reasonOf(result));
    if (!next.empty()) return redirect(next);
    if (isForTarget() && !closeTarget()) return fail(cannotWrite);
    isDone_ = true;
}

void Transfer::redirect(const std::string& url) {
    // The fifth redirect is followed, the sixth fails. Counted before aimAt(), which looks at
    // redirects_ to decide about the headers.
    if (++redirects_ > mostRedirects) return fail("too many redirects");
    // Read before aimAt() empties the answer. With other codes, such as 303, a POST goes on as a
    // GET.
    const bool keepsBody = answer_.status == 307 || answer_.status == 308;
    const Origin from = origin_;
    aimAt(url);
    // isPost_ still holds after the switch to GET, so later redirects are bound to the same server
    // as well.
    if (isDone_ || !isPost_) return;
    if (!keepsBody) request_.method = HttpMethod::get;
    // The body is for this server only, and no other can say that it has arrived.
    if (origin_ != from) fail("unsafe address");
}

void Transfer::stop() {
    if (!easy_) return;
    isPaused_ = false;
    curl_multi_remove_handle(multi_, easy_);
    curl_easy_cleanup(std::exchange(easy_, nullptr));
    // Freed last, since the easy handle refers to the list until it is cleaned up.
    curl_slist_free_all(std::exchange(headers_, nullptr));
}

void Transfer::fail(std::string why) {
    stop();
    // Only the address outlives a failure; status, headers and a partial body are dropped.
    answer_ = {.error = std::move(why), .url = answer_.url};
    isDone_ = true;
}

}  // namespace ruxi
