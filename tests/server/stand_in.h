#pragma once

#include <memory>

#include "server/shared_drawings.h"

namespace ruxi::stand_in {

using Fields = std::map<std::string, std::string>;

struct Received {
    std::string method, path;
    Fields headers;
    Fields fields;  // of the query and of a form
    std::string body;
};

// What the server does in place of its work.
struct Fault {
    enum class Kind {
        answer,     // with the status, headers and body below
        silent,     // waits for behave(), and then does its work after all
        brokenOff,  // in the middle of the body
        endless,
        dripping,  // a byte every few milliseconds
    };
    Kind kind = Kind::answer;
    int status = 200;
    Fields headers;
    std::string contentType = "application/json";
    std::string body;
};

// Speaks what the app relies on of the maker's server, on a free port of loopback: it checks
// key, challenge and signature, keeps uploads in a folder, lists and serves them. It works in
// threads of its own; its members may be called at any time. It also plays the course server.
class Server {
  public:
    static constexpr const char *apiKey = "stand-in-key", *digestPrefix = "ruxi";
    // It also plays the build server, and then asks for the pictures of this role.
    static constexpr const char* roleToBuild = "photo";

    explicit Server(const std::filesystem::path& folder);
    ~Server();

    std::string address() const;  // ends in "/"
    // Writes a file for --settings and returns its path. `more` are further members: R"("store":"huawei")".
    std::string writeSettings(const std::string& more = "") const;

    int share(const Files& drawing);  // as if a child had sent it in; returns its id

    // The requests whose path holds this text, in the order they came.
    std::vector<Received> received(const std::string& pathPart = "") const;

    // From now on for all requests whose path holds this text.
    void misbehave(const std::string& pathPart, Fault fault);
    void behave();
    void stop();  // from now on nobody listens

  private:
    struct Parts;
    std::unique_ptr<Parts> parts_;
};

}  // namespace ruxi::stand_in
