#pragma once

#include <map>
#include <string>
#include <vector>

// What the generators share.
namespace ruxi::devtools {

// In the documents folder.
inline const std::string exportFolder = "_export/";

struct ExportReport {
    std::vector<std::string> written, failed;
};

// The digests of the source files whose exports exist, so that a run can skip them.
class Cache {
  public:
    // A missing file is an empty cache. One that is no JSON throws a ProgramError.
    explicit Cache(std::string filename);

    const std::string filename;

    bool hasChanged(const std::string& source, const std::string& digest) const;
    // Only what is kept is saved, so removed and failed sources drop out.
    void keep(const std::string& source, const std::string& digest) { kept_[source] = digest; }
    bool save() const;

  private:
    std::map<std::string, std::string> stored_, kept_;
};

}  // namespace ruxi::devtools
