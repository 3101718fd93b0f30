#pragma once

#include <filesystem>
#include <ostream>
#include <string>

namespace content {

struct Options {
    std::filesystem::path source, target;  // content/ and the resource folder
    bool partial = false;                  // missing and faulty artwork is reported, but is no failure
    std::string only;                      // part of the source paths to look at; empty for all
    std::filesystem::path contact;         // where contact sheets go; empty for none
};

// Brings the resource folder up to date. Reports to `out`; true when all is well.
bool compile(const Options& options, std::ostream& out);

}  // namespace content
