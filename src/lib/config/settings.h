#pragma once

#include <optional>
#include <string>

namespace ruxi {

// What belongs to one installation and must not stand in the source. A JSON
// file of these names; what it leaves out stays as it is here.
struct Settings {
    std::string server;        // address of the maker's server; empty: there is none, and nothing is sent
    std::string apiKey;        // shown to that server with every request
    std::string archiveKey;    // the packed resources are enciphered under it; empty: they are plain
    std::string savedDataKey;  // the same for saved files; empty: one is made on the first run
    std::string digestPrefix;  // shared by all who sign or check drawings
    std::string link;          // "off", "machine" or "network"; empty: the parent's switch decides
    std::string store;         // whose rules hold, see store.h; empty: the usual one
    std::string supportMail;   // named in the feedback form
    std::string website;       // where the corner badges lead
    std::string courseServer;  // keeps the courses of the recorder; empty: there is none
    // Drives the generator of record images.
    std::string buildServer = "http://127.0.0.1:9495/";
    int uuid_flag = 1;         // the version that new install ids carry
    int editLimit = 10;        // allowances, see services/server/limits.h
    int downloadLimit = 3;     // in one period
    int uploadLimit = 2;       // in one period
    int updateLimitTime = 24;  // the period, in hours
    bool debug = false;        // debug lines and overlays
    bool testMode = false;     // developers' entries
};

// Nothing, with the reason in startFailure(), when the file cannot be read or is invalid.
std::optional<Settings> readSettings(const std::string& path);

// Where the user's own settings file lies, if there is one.
std::string userSettingsPath();

}  // namespace ruxi
