/*
 * Sends course files to the server and fetches them, one request for each file. Both upload
 * functions report the start, then hand the files to post(), which calls onFileDone or onError as
 * each answer arrives. uploadFiles() also counts the successes, so that the pool is cleared after
 * the last one. The options are copied into the callbacks, because the answers come after the
 * caller has gone on.
 */
#include "devtools/recorder/upload_helper.h"

#include <memory>

#include "engine/files/listing.h"
#include "lib/config/app.h"
#include "lib/system/logger.h"
#include "lib/system/url.h"

namespace ruxi::recorder::upload_helper {

namespace {

std::string serverOf(const UploadOptions& options) {
    return options.url.empty() ? app().settings.courseServer : options.url;
}

// Logs why not.
bool isGood(const HttpAnswer& answer) {
    // A request that got no proper answer has an error text, while an answered one that was
    // refused has only its status.
    if (answer.failed())
        Log.error("Network error: " + answer.error);
    else if (!answer.isSuccess())
        Log.error("Network fail: status " + std::to_string(answer.status));
    return answer.isSuccess();
}

void post(const UploadFile& file, const UploadOptions& options) {
    // The paths are appended directly, hence the "/" that the address must end in.
    sendHttp({.url = serverOf(options) + "upload_file",
              .method = HttpMethod::post,
              .headers = {{"id", options.id}, {"type", options.type}, {"filename", file.uploadName}},
              .bodyFile = FileName{file.filename, options.baseDir},
              .contentType = "application/octet-stream"},
             [options](const HttpAnswer& answer) {
                 if (!isGood(answer)) return options.onError();
                 Log.info("Upload complete!!! " + answer.body);
                 options.onFileDone();
             });
}

void clearPool(const UploadOptions& options) {
    const std::string query = "?type=" + urlEncode(options.type) + "&id=" + urlEncode(options.id) + "&";
    // The answer is only logged; the result of isGood() goes unused here.
    sendHttp({.url = serverOf(options) + "clear_pool" + query}, isGood);
}

}  // namespace

void uploadFiles(const std::vector<UploadFile>& files, const UploadOptions& options) {
    options.onStart();
    UploadOptions counting = options;
    // The counter is shared, since each request holds its own copy of these options. Only
    // successes lower it: if one of three files fails, it stops at 1 and the pool is not cleared.
    counting.onFileDone = [options, missing = std::make_shared<std::size_t>(files.size())] {
        options.onFileDone();
        if (--*missing == 0) clearPool(options);
    };
    for (const UploadFile& file : files) post(file, counting);
}

void upload(const std::string& folder, UploadOptions options) {
    // For "courses/animal_7f" the name and id are "animal_7f" and the type is "animal". Without a
    // "/" the whole text is the name, and without a "_" the whole name is the type.
    const std::string name = folder.substr(folder.rfind('/') + 1);
    if (options.type.empty()) options.type = name.substr(0, name.find('_'));
    if (options.id.empty()) options.id = name;
    Log.debug("upload of type " + options.type + ", id " + options.id);
    options.onStart();
    // A folder that can't be listed counts as empty: onStart has run, but no file is sent and no
    // further callback comes.
    const FolderTree tree = listTree(folder, options.baseDir).value_or(FolderTree{});
    for (const std::string& file : tree.files) post({file, file}, options);
}

void download(const std::string& type, const std::string& dir, const std::string& name,
              const FileName& target, Callback<bool> done) {
    // For example "download/animal-origin_psd-data.json".
    const std::string path = "download/" + type + "-" + dir + "-" + name;
    sendHttp({.url = app().settings.courseServer + path, .target = target},
             [done](const HttpAnswer& answer) { done(isGood(answer)); });
}

}  // namespace ruxi::recorder::upload_helper
