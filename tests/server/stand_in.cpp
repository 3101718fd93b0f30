/*
 * Answers the app's HTTP requests on loopback. The threads of httplib call Parts::handle, which
 * records the request, lets a matching fault act, and otherwise passes it on by its path to the
 * API, the stored drawings or the course files. It holds one mutex meanwhile, so the functions it
 * calls take no lock, while the members of Server that touch the same state do. An upload needs a
 * fresh code from request_a_short_rcode first; a course file needs upload_file and then
 * clear_pool.
 */
#include "server/stand_in.h"

#include <httplib.h>

#include <condition_variable>
#include <fstream>
#include <mutex>
#include <set>
#include <thread>

#include "engine/files/digest.h"
#include "engine/files/json.h"

namespace ruxi::stand_in {

namespace {

using httplib::Request;
using httplib::Response;

const std::string api = "/api/ruxi_kantor_v1/", fileHost = "/app/", courseHost = "/download/";

void accept(Response& response, const Json& body = Json::object()) {
    response.set_header("x-ruxi-code", "1");
    response.set_content(encodeJson(body), "application/json");
}

// The HTTP status is left alone, and the reason travels in the header: -1 for a wrong key, -2 for
// a missing proof, -3 for a wrong signature, -4 for an unusable zip.
void refuse(Response& response, const char* code) {
    response.set_header("x-ruxi-code", code);
    response.set_content("{}", "application/json");
}

// An answer is sent whole; the other kinds stream blanks until the provider returns false.
// brokenOff does so after its first 64 KiB, so the body lacks its proper end; endless and dripping
// do so only when a write fails. A silent fault doesn't get here, as handle waits it out.
void actOut(const Fault& fault, Response& response) {
    response.status = fault.status;
    for (const auto& [name, value] : fault.headers) response.set_header(name, value);
    if (fault.kind == Fault::Kind::answer) return response.set_content(fault.body, fault.contentType);
    // The provider runs after handle has given up the lock, when the fault may be gone already,
    // hence the copy of its kind.
    response.set_chunked_content_provider(
        fault.contentType, [kind = fault.kind](std::size_t, httplib::DataSink& sink) {
            const bool isDripping = kind == Fault::Kind::dripping;
            if (isDripping) std::this_thread::sleep_for(std::chrono::milliseconds(5));
            const std::string blanks(isDripping ? 1 : 1 << 16, ' ');
            return sink.write(blanks.data(), blanks.size()) && kind != Fault::Kind::brokenOff;
        });
}

}  // namespace

// What the handler threads and the members of Server share. folder and address don't change once
// the listener runs, so they are read without the mutex. Of the state below the mutex only the
// drawings are on disk; counts, verdicts, codes and course files start empty with each Server.
struct Server::Parts {
    explicit Parts(const std::filesystem::path& folder) : folder(folder), drawings(folder / "drawings") {}

    void handle(const Request& request, Response& response);
    void serveFile(const std::string& id, const std::string& name, Response& response) const;
    void serveApi(const std::string& endpoint, const Request& request, Response& response);
    void serveCourses(const std::string& path, const Request& request, Response& response);
    bool isProven(const Request& request);
    void takeUpload(const Request& request, Response& response);
    Json listing(bool isBest) const;

    std::filesystem::path folder;
    std::string address;
    httplib::Server http;
    std::thread listener;

    std::mutex mutex;  // of all below
    std::condition_variable behaves;
    SharedDrawings drawings;
    std::vector<Received> received;
    std::map<std::string, Fault> faults;
    std::set<std::string> codes;  // handed out, and not used yet
    int lastCode = 0;
    std::map<std::string, int> downloads, verdicts;  // by id
    std::map<std::string, Files> pools;              // uploaded course files, by the id of their batch
    Files courseFiles;                               // by the name they are downloaded under
};

void Server::Parts::handle(const Request& request, Response& response) {
    std::unique_lock lock(mutex);
    const std::string& path = request.path;
    // Recorded before the faults are looked at, so received() also counts requests that got no
    // proper answer.
    received.push_back({request.method,
                        path,
                        {request.headers.begin(), request.headers.end()},
                        {request.params.begin(), request.params.end()},
                        request.body});
    // Faults are tried in the order of their texts, and the first match wins: with "ad" and
    // "ad.html" both set, "ad" decides about /ad.html.
    for (const auto& [part, fault] : faults) {
        if (path.find(part) == path.npos) continue;
        if (fault.kind != Fault::Kind::silent) return actOut(fault, response);
        // Waiting gives up the mutex, so behave() and other requests get their turn. Afterwards
        // the map is empty and the loop's iterator invalid, so the loop must be left.
        behaves.wait(lock, [this] { return faults.empty(); });
        break;
    }
    // /app/3/thumb.png is split at its last slash into the id "3" and the name "thumb.png";
    // /app/thumb.png has no id and ends in 404.
    const std::size_t slash = path.rfind('/');
    if (path.starts_with(api))
        serveApi(path.substr(api.size()), request, response);
    else if (path.starts_with(fileHost) && slash > fileHost.size())
        serveFile(path.substr(fileHost.size(), slash - fileHost.size()), path.substr(slash + 1), response);
    else if (path == "/copy_res_to_document_dir")
        response.set_content(Server::roleToBuild, "text/plain");
    else if (path == "/gen_ok" || path == "/exit")
        response.set_content("ok", "text/plain");
    else if (path == "/upload_file" || path == "/clear_pool" || path.starts_with(courseHost))
        serveCourses(path, request, response);
    else if (path == "/ad.html")
        response.set_content("<h1>Draw a snail!</h1><p>This is the page of the stand-in's ad.</p>",
                             "text/html");
    else
        response.status = 404;
}

void Server::Parts::serveFile(const std::string& id, const std::string& name, Response& response) const {
    const std::optional<std::string> bytes = drawings.file(id, name == "thumb-w100.png" ? "thumb.png" : name);
    const char* const type = name.ends_with(".png")    ? "image/png"
                             : name.ends_with(".json") ? "application/json"
                             : name.ends_with(".zip")  ? "application/zip"
                                                       : "application/octet-stream";
    if (bytes) return response.set_content(*bytes, type);
    response.status = 404;
}

void Server::Parts::serveApi(const std::string& endpoint, const Request& request, Response& response) {
    const std::string id = request.get_param_value("id"), call = request.method + " " + endpoint;
    // Checked before the endpoint, so even an unknown call gets -1 rather than 404 without the
    // key.
    if (request.get_header_value("x-ruxi-key") != apiKey) return refuse(response, "-1");
    if (call == "GET test" || call == "POST report") return accept(response);
    if (call == "GET newest" || call == "GET best") return accept(response, listing(endpoint == "best"));
    if (call == "POST stat_report") return accept(response, {{"msg", "20260101"}});
    if (call == "POST rate") return isProven(request) ? accept(response) : refuse(response, "-2");
    if (call == "POST upload_data") return takeUpload(request, response);
    if (call == "POST ad")
        return accept(response,
                      {{"id", 1}, {"title", "Snails"}, {"content", ""}, {"url", address + "ad.html"}});
    if (call == "GET json_file") {
        // Counted even if there is no such drawing; listing() doesn't show the count until that id
        // is given out.
        ++downloads[id];
        return serveFile(id, "data.json", response);
    }
    if (call == "POST request_a_short_rcode") {
        const std::string code = "code " + std::to_string(++lastCode);
        codes.insert(code);
        return accept(response, {{"rcode", code}});
    }
    if (call == "POST audit") {
        const std::string act = request.get_param_value("act");
        // 0 is left for drawings without a verdict, which is what listing() gives for them.
        verdicts[id] = act == "recommend" ? 2 : act == "pass" ? 1 : -1;
        return accept(response);
    }
    response.status = 404;
}

// A batch, whose id is a role and "_" and a random part, can be downloaded once its pool is cleared.
void Server::Parts::serveCourses(const std::string& path, const Request& request, Response& response) {
    if (path == "/upload_file") {
        pools[request.get_header_value("id")][request.get_header_value("filename")] = request.body;
    } else if (path == "/clear_pool") {
        const std::string id = request.get_param_value("id");
        // The exchange empties the pool, so the next upload under this id begins a new batch.
        for (const auto& [name, bytes] : std::exchange(pools[id], {})) {
            // The file "a/b.png" of the batch "photo_17" becomes "photo-a-b.png": the id is cut at
            // its last underscore, and the key holds no slash.
            std::string key = id.substr(0, id.rfind('_')) + "-" + name;
            std::ranges::replace(key, '/', '-');
            courseFiles[key] = bytes;
        }
    } else if (const auto file = courseFiles.find(path.substr(courseHost.size()));
               file != courseFiles.end()) {
        response.set_content(file->second, "application/octet-stream");
    } else {
        response.status = 404;
    }
}

bool Server::Parts::isProven(const Request& request) {
    const std::string code = request.get_param_value("rcode");
    return codes.erase(code) > 0 && request.get_param_value("rvalue") == md5(apiKey + code);
}

// The first check spends the code, so after -3 or -4 the next try needs a new one. Nothing is
// stored before the last check has passed.
void Server::Parts::takeUpload(const Request& request, Response& response) {
    if (!isProven(request)) return refuse(response, "-2");
    if (request.get_header_value("x-ruxi-fsg") != md5(digestPrefix + request.body))
        return refuse(response, "-3");
    const std::optional<Files> files = unpack(request.body);
    if (!files || !files->contains("thumb.png") || !files->contains("data.json"))
        return refuse(response, "-4");
    drawings.add(*files);
    accept(response);
}

// The newest first; the best are those that were downloaded most.
Json Server::Parts::listing(bool isBest) const {
    const auto numberIn = [](const std::map<std::string, int>& table, int id) {
        const auto found = table.find(std::to_string(id));
        return found == table.end() ? 0 : found->second;
    };
    std::vector<Json> items;
    for (int id = drawings.count(); id > 0; --id)
        items.push_back({{"id", id},
                         {"tb", std::to_string(id) + "/thumb.png"},
                         {"dn", numberIn(downloads, id)},
                         {"status", numberIn(verdicts, id)}});
    // A stable sort leaves equal counts newest first: if ids 1, 2 and 3 have 2, 2 and 0 downloads,
    // the order is 2, 1, 3.
    if (isBest)
        std::ranges::stable_sort(items, [](const Json& a, const Json& b) { return a["dn"] > b["dn"]; });
    return {{"items", items}, {"thumb_url", address + "app/"}};
}

Server::Server(const std::filesystem::path& folder) : parts_(std::make_unique<Parts>(folder)) {
    httplib::Server& http = parts_->http;
    // The captured pointer stays valid because a Server can be neither copied nor moved.
    const auto handle = [this](const Request& request, Response& response) {
        parts_->handle(request, response);
    };
    http.Get(".*", handle).Post(".*", handle);
    http.set_keep_alive_max_count(1);  // or stopping would wait for idle connections
    http.set_tcp_nodelay(true);
    // Binding before the thread starts makes the port known, so address is complete before a
    // request can read it, and a failure throws while there is no thread to join.
    const int port = http.bind_to_any_port("127.0.0.1");
    if (port < 0) throw std::runtime_error("the stand-in finds no free port");
    parts_->address = "http://127.0.0.1:" + std::to_string(port) + "/";
    parts_->listener = std::thread([&http] { http.listen_after_bind(); });
    while (!http.is_running()) std::this_thread::yield();  // before that it can't be stopped
}

// Destroying a thread that is still joinable would end the program, so this stops the server even
// if nobody else did.
Server::~Server() {
    stop();
}

// behave() comes first: a handler still waiting in a silent fault would keep the listener from
// ending, and join() would hang. A second call, such as the destructor's after a test's own, finds
// nothing to join.
void Server::stop() {
    behave();
    parts_->http.stop();
    if (parts_->listener.joinable()) parts_->listener.join();
}

std::string Server::address() const {
    return parts_->address;
}

// The text in `more` is put between braces, so it must come without them. The three members set
// here win over equal names in it. Each call overwrites the same settings.json.
std::string Server::writeSettings(const std::string& more) const {
    Json settings = decodeJson("{" + more + "}").value.value();
    settings.update({{"server", address()}, {"apiKey", apiKey}, {"digestPrefix", digestPrefix}});
    const std::string path = parts_->folder / "settings.json";
    std::ofstream(path) << settings.dump(2) << "\n";
    return path;
}

// Goes past the checks of takeUpload(), so a drawing without thumb.png or data.json is taken too.
int Server::share(const Files& drawing) {
    const std::lock_guard lock(parts_->mutex);
    return parts_->drawings.add(drawing);
}

std::vector<Received> Server::received(const std::string& pathPart) const {
    const std::lock_guard lock(parts_->mutex);
    std::vector<Received> found = parts_->received;
    std::erase_if(found,
                  [&](const Received& request) { return request.path.find(pathPart) == std::string::npos; });
    return found;
}

// A second fault for the same text replaces the first.
void Server::misbehave(const std::string& pathPart, Fault fault) {
    const std::lock_guard lock(parts_->mutex);
    parts_->faults[pathPart] = std::move(fault);
}

// Clears all faults, not just one, because a silent request waits until the map is empty; several
// may be waiting, so all are woken.
void Server::behave() {
    const std::lock_guard lock(parts_->mutex);
    parts_->faults.clear();
    parts_->behaves.notify_all();
}

}  // namespace ruxi::stand_in
