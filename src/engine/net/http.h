#pragma once

#include <cstddef>
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/files/folders.h"

// HTTP without threads: transfers move on once a tick, and nothing is set up before the
// first request. At most 6 run per server, the others wait. Certificates are checked, up
// to 5 redirects are followed (never from https to http, and with a POST never to another
// server), and 30 s of the engine's clock in which less than 1 kB moves end a request.

namespace ruxi {

enum class HttpMethod { get, head, post };

using HttpHeaders = std::map<std::string, std::string>;

struct FileName {
    std::string name;
    Folder folder = Folder::documents;
};

struct HttpRequest {
    std::string url;
    HttpMethod method = HttpMethod::get;
    // Sent under exactly these names, and to the server of `url` only: a redirect to another
    // one goes without them. A control character in one fails the request.
    HttpHeaders headers;
    std::string body;                  // of a POST …
    std::optional<FileName> bodyFile;  // … or the bytes of this file
    std::string contentType;
    // The body of an answer with a status of 2xx goes here. The file appears when it is whole.
    std::optional<FileName> target;
    std::size_t mostBytes = 64 << 20;  // of the answer's body
    bool isSecureOnly = false;         // plain http on loopback only, also after a redirect
};

struct HttpAnswer {
    // Why no whole answer came, in two or three words; empty when one did. A status of 404
    // or 500 is an answer like any other.
    std::string error;
    int status = 0;
    HttpHeaders headers;  // names in lower case
    std::string body;     // empty when it went to the target
    std::string url;      // after redirects

    bool failed() const { return !error.empty(); }
    // Whether the server did what it was asked for. A redirect that leads nowhere is no success.
    bool isSuccess() const { return !failed() && status / 100 == 2; }
    std::optional<std::string> header(std::string name) const;  // whatever the letter case
};

// Names one request. Copy it and keep it as long as you like.
class HttpHandle {
  public:
    HttpHandle() = default;
    explicit HttpHandle(long number) : number_(number) {}

    // Ends the request: no answer will come. Does nothing once it is over.
    void cancel() const;

  private:
    long number_ = 0;
};

// By value: a body of megabytes can be moved on, not copied.
using OnHttpAnswer = std::function<void(HttpAnswer)>;

// Exactly one answer comes, in a later tick, unless the request is cancelled. The caller's
// screen may be gone by then.
HttpHandle sendHttp(HttpRequest request, OnHttpAnswer onAnswer);

// For the engine: ends all requests without an answer, and closes the connections.
void clearHttp();

}  // namespace ruxi
