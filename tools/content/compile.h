#pragma once

#include <filesystem>
#include <ostream>
#include <string>
#include <vector>

#include "job.h"

namespace content {

struct Options {
    std::filesystem::path source, target;  // content/ and the resource folder
    bool partial = false;                  // missing and faulty artwork is reported, but is no failure
    std::string only;                      // part of the source paths to look at; empty for all
    std::filesystem::path contact;         // where contact sheets go; empty for none
};

// One of the programs that fill the resource folder, one after the other.
struct Stage {
    const char* stamps;  // ending of the file beside the resource folder that remembers what it made
    std::vector<Job> (*jobs)(const std::filesystem::path& source, const std::filesystem::path& target);
    void (*writeSheets)(const Options& options, const std::vector<Job>& jobs);
    bool makesRoles = false;  // what lies below assets/spine/; else everything else
};
extern const Stage pictureStage;  // all that needs nothing but its sources

// Brings a stage's share of the resource folder up to date. Reports to `out`; true when all is well.
bool compile(const Options& options, std::ostream& out, const Stage& stage = pictureStage);

// The whole program: reads the command line, compiles, and returns the exit status.
int runStage(int argc, char** argv, const Stage& stage);

}  // namespace content
