#pragma once

#include <curl/curl.h>

#include <memory>

#include "engine/files/descriptor.h"
#include "engine/net/address.h"
#include "engine/net/http.h"

namespace ruxi {

// One request on its way, through all its redirects. It waits, runs in a multi handle, and
// then is done or waits again for the next address.
class Transfer {
  public:
    Transfer(CURLM* multi, HttpRequest request);
    ~Transfer();
    Transfer(const Transfer&) = delete;

    bool isRunning() const { return easy_ != nullptr; }
    bool isDone() const { return isDone_; }
    const Origin& origin() const { return origin_; }
    HttpAnswer takeAnswer() { return std::move(answer_); }

    void start();
    // Lets in the next share of the body.
    void resume();
    // Returns whether bytes moved since the last call. Fails the transfer when hardly any have for long.
    bool checkProgress();
    void end(CURLcode result);

  private:
    void aimAt(const std::string& url);
    void setOptions();
    void addHeader(const std::string& name, const std::string& value);
    void redirect(const std::string& url);
    void takeHeader(std::string_view line);
    bool takeBody(std::string_view bytes);
    void appendToBody(std::string_view bytes);
    bool isForTarget() const { return request_.target && answer_.status / 100 == 2; }
    bool openTarget();
    bool closeTarget();
    void stop();
    void fail(std::string why);

    CURLM* multi_;
    CURL* easy_ = nullptr;
    curl_slist* headers_ = nullptr;
    HttpRequest request_;
    bool isPost_;  // at first: a redirect may turn it into a GET
    HttpAnswer answer_;
    Origin origin_;
    Descriptor file_;
    std::string partPath_;  // of the target while it is incomplete
    std::size_t bodyBytes_ = 0, pauseAt_ = 0;
    curl_off_t movedBytes_ = 0, progressBytes_ = 0;  // so far, and when it last counted as progress
    double lastProgress_ = 0;
    int redirects_ = 0;
    bool isPaused_ = false, isDone_ = false;
};

}  // namespace ruxi
