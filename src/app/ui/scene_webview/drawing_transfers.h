#pragma once

#include <vector>

#include "app/drawings/document_writer.h"
#include "engine/files/json.h"
#include "services/server/network_module.h"

namespace ruxi::webview {

// The steps by which a drawing goes to the maker's server, or comes from it. An upload is
// marked in the list once the server has taken it, also when the screen is gone by then. A
// download is listed whole or leaves nothing in the documents folder.
class DrawingTransfers : public services::NetworkModule {
  protected:
    using NetworkModule::NetworkModule;

    // Zips files of the documents folder, and sends the zip. `listener` comes from listen().
    void sendZip(const SavedDrawing& drawing, std::vector<std::string> files, HttpHeaders headers,
                 services::OnOutcome listener, Callback<> onZipped = {});

    // The "data.json" of a shared drawing, decoded and as it was served.
    void fetchDescription(const services::OnlineItem& item, Callback<const Json&, const std::string&> onDone,
                          Callback<> onError);

    struct WantedFile {
        std::string name;
        bool isOptional = false;
    };
    // Brings files into the cache, all at once. `onDone` gets the paths of those that the server
    // has; `onError` comes once, at the first failure.
    void fetchFiles(const std::string& base, const services::OnlineItem& item,
                    const std::vector<WantedFile>& files, Callback<const std::vector<std::string>&> onDone,
                    Callback<> onError);

    struct Download {
        Document document;              // with the files that are in memory already
        std::vector<FileName> sources;  // the others; deleted when one is not what its name says
        Callback<> onDone, onError;
        std::function<void(std::function<void()> then)> tellNotSaved;
    };
    // Checks the files and lists the drawing. One whose id is listed only becomes the newest.
    void keep(Download download);

    // Ends a transfer whose answers made no sense.
    void reject(Callback<> onError);

  private:
    void write(Download download);
};

// Whether a served file is what its name says. May be called beside the main thread.
bool isSoundFile(const std::string& name, const std::string& bytes);
// Whether a sound file asks for no more painting than the program could have made a child do:
// opened, it must not hold up this one for minutes.
bool isModestFile(const std::string& name, const std::string& bytes);

}  // namespace ruxi::webview
