#pragma once

#include <filesystem>

namespace ruxi {

// A file of the repository: sourceFile("tests/app/gallery_test.play").
std::filesystem::path sourceFile(const std::filesystem::path& path);

// An error that escapes a callback fails the test, unless the test calls this. Then it
// fails when there is none.
void expectUnhandledErrors();

}  // namespace ruxi
