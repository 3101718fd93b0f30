#pragma once

#include <string>

namespace ruxi::services {

// Names this installation to the maker's server. It is made at the first start and kept in
// "install_id".
class InstallId {
  public:
    // For the start, once the agreement is settled. The first call puts the id into the identity
    // headers, starts the usage reports, and reports an installation that the server doesn't know.
    static const InstallId& create();
    InstallId();

    std::string uuid;
    bool isFirstInstall = false;
    int uuidVersion = 1;
};

}  // namespace ruxi::services
