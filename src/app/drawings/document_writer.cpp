#include "app/drawings/document_writer.h"

#include <algorithm>
#include <memory>

#include "engine/display/canvas_texture.h"
#include "engine/files/file.h"
#include "engine/files/folder_exchange.h"
#include "engine/files/listing.h"
#include "lib/config/app.h"
#include "lib/storage/crypto.h"

namespace ruxi {

namespace {

struct EncodedFile {
    std::string name, bytes;
};

std::optional<std::string> bytesOf(const DocumentFile& file) {
    if (const auto* bytes = std::get_if<std::string>(&file.content)) return *bytes;
    if (const auto* blank = std::get_if<BlankPicture>(&file.content)) {
        const std::size_t size = std::size_t{4} * blank->width * blank->height;
        return encodePng({blank->width, blank->height, std::vector<unsigned char>(size)});
    }
    const auto& picture = std::get<std::optional<Pixels>>(file.content);
    return picture ? encodePng(*picture) : std::nullopt;
}

bool writeFiles(const Document& document, const std::string& folder, const std::string& digestPrefix) {
    std::vector<EncodedFile> files;
    std::string digests;
    for (const DocumentFile& file : document.files) {
        std::optional<std::string> bytes = bytesOf(file);
        if (!bytes || file.name.find('/') != std::string::npos) return false;
        if (document.isSigned) digests += (digests.empty() ? "" : ",") + digestOf(*bytes, digestPrefix);
        files.push_back({file.name, std::move(*bytes)});
    }
    if (document.isSigned) files.push_back({"check.sign", digests});
    // The thumbnail goes last: one that is older than the rest counts as out of date.
    std::ranges::stable_partition(files, [](const EncodedFile& file) { return file.name != "thumb.png"; });
    return std::ranges::all_of(
        files, [&folder](const EncodedFile& file) { return saveFile(folder + "/" + file.name, file.bytes); });
}

bool copyOtherFiles(const std::string& from, const std::string& to) {
    for (const std::string& name : listFolder(from).value_or(std::vector<std::string>())) {
        const std::string source = from + "/" + name, target = to + "/" + name;
        const std::optional<FileInfo> info = fileInfo(source);
        if (!info || info->isFolder || name.ends_with("@tmp") || fileExists(target)) continue;
        if (!copyFile(source, Folder::documents, target, Folder::documents)) return false;
    }
    return true;
}

bool writeFolder(const Document& document, const std::string& digestPrefix) {
    const std::string folder = document.entry.folder(), beside = besideFolder(folder);
    deleteTree(beside);
    const bool isWritten = makeFolder(beside) && writeFiles(document, beside, digestPrefix) &&
                           copyOtherFiles(folder, beside) && exchangeFolder(folder);
    deleteTree(beside);
    return isWritten;
}

}  // namespace

DocumentFile pictureFile(std::string name, CanvasTexture& canvas) {
    if (canvas.isBlank()) return {std::move(name), BlankPicture{canvas.pixelWidth(), canvas.pixelHeight()}};
    return {std::move(name), capturePixels(canvas)};
}

void writeDocument(Document document, std::function<void(bool)> done) {
    const auto shared = std::make_shared<const Document>(std::move(document));
    SavedDrawings::enter(
        shared->entry, SavedDrawings::Order::filesFirst,
        [shared, prefix = app().settings.digestPrefix] { return writeFolder(*shared, prefix); },
        std::move(done));
}

}  // namespace ruxi
