/*
 * Works out by text alone where the files of a role lie, and reads the drawing's export that lies
 * beside a skeleton file.
 */
#include "skeleton/variants/role_files.h"

#include <algorithm>

#include "engine/files/file.h"

namespace ruxi {

std::string roleFolder(const std::string& typeName) {
    return "assets/spine/shape/" + typeName;
}

std::string jsonFileOf(const std::string& nameOrJsonPath) {
    if (nameOrJsonPath.ends_with("json")) return nameOrJsonPath;
    return roleFolder(nameOrJsonPath) + "/export/skeleton.json";
}

std::string roleFolderOf(const std::string& jsonFile) {
    const std::size_t file = jsonFile.rfind('/');
    // Goes back over two slashes: "a/export/skeleton.json" gives "a/". The test for 0 keeps `file
    // - 1` from wrapping round.
    const std::size_t folder = file == std::string::npos || file == 0 ? file : jsonFile.rfind('/', file - 1);
    return folder == std::string::npos ? "" : jsonFile.substr(0, folder + 1);
}

std::optional<Json> loadPsd(const std::string& jsonFile) {
    // Without a slash rfind gives npos, and adding 1 wraps it to 0, so the whole path counts as
    // the name.
    const std::size_t start = jsonFile.rfind('/') + 1;
    std::string name = jsonFile.substr(start);
    const std::size_t word = name.find("skeleton");
    if (word == std::string::npos || std::ranges::count(name, '#') >= 2)
        name = "psd.json";
    else
        name.replace(word, std::string_view("skeleton").size(), "psd");
    const std::optional<std::string> text = readFile(jsonFile.substr(0, start) + name, Folder::resource);
    return text ? decodeJson(*text).value : std::nullopt;
}

}  // namespace ruxi
