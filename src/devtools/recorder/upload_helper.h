#pragma once

#include <string>
#include <vector>

#include "engine/net/http.h"
#include "lib/system/callback.h"

// The client of the developers' course server, the setting `courseServer`. That lies on the local network,
// and gets neither the key nor the install id. All requests of a call are under way together.

namespace ruxi::recorder::upload_helper {

struct UploadFile {
    std::string filename;    // in the base folder
    std::string uploadName;  // on the server
    bool operator==(const UploadFile&) const = default;
};

struct UploadOptions {
    std::string url;  // ends in "/"; empty: the setting
    std::string type, id;
    Folder baseDir = Folder::documents;
    Callback<> onStart;
    Callback<> onFileDone;  // for each file that the server took
    Callback<> onError;     // for each other one
};

// Once the server has taken every file, it is asked to clear the batch's pool.
void uploadFiles(const std::vector<UploadFile>& files, const UploadOptions& options);

// Every file below a folder under its own path, and no pool is cleared. Without an id, that is the
// folder's name; without a type, that name up to its first "_".
void upload(const std::string& folder, UploadOptions options);

// One file of the course `dir` of a role. `done` tells whether it came whole and with a good status.
void download(const std::string& type, const std::string& dir, const std::string& name,
              const FileName& target, Callback<bool> done);

}  // namespace ruxi::recorder::upload_helper
