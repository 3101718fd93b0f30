#pragma once

#include "devtools/generators/role_export.h"
#include "devtools/test_base.h"
#include "engine/net/http.h"

namespace ruxi::devtools {

// Runs a `RoleExport`: in the chosen mode, for the role whose control is pressed. With `server`, or when it
// is opened with `ExportSettings`, the build server names the role and is told of success; then the program
// ends.
class GenRecordImages : public TestBase {
  public:
    GenRecordImages() : TestBase("GenRecordImages") {}

  private:
    void init(const std::any& params) override;
    void onRemove() override;

    bool refusesWhileBusy();
    void generate(const std::string& role, std::function<void()> onSuccess = {});
    void genStart();
    void genOk();
    void genExit();
    void get(const std::string& endpoint, std::function<void(const std::string& body)> onSuccess);

    ExportSettings settings_;
    Ref<RoleExport> run_;
    std::optional<HttpHandle> request_;  // while its answer is awaited
};

}  // namespace ruxi::devtools
