#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace ruxi::stand_in {

using Files = std::map<std::string, std::string>;  // bytes by name

// The drawings that the stand-in has taken: a numbered folder for each.
class SharedDrawings {
  public:
    explicit SharedDrawings(std::filesystem::path folder);

    int add(const Files& files);          // returns its id
    int count() const { return count_; }  // the ids are 1 to this
    std::optional<std::string> file(const std::string& id, const std::string& name) const;

  private:
    std::filesystem::path folder_;
    int count_ = 0;
};

// The files of a zip, by their names without folders. Nothing when it is damaged or huge.
std::optional<Files> unpack(const std::string& zip);

}  // namespace ruxi::stand_in
