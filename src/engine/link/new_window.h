#pragma once

#include <string>
#include <vector>

namespace ruxi {

// Starts this program once more, with the bytes as its standard input. The copy lives on
// by itself. False when it cannot be started.
bool startCopy(const std::vector<std::string>& arguments, const std::string& bytes);

// The processes of those that still run. To be called now and then: one that has ended goes for good only
// then.
std::vector<int> runningCopies();
// Counts these among them too: an earlier run has started them.
void adoptCopies(const std::vector<int>& processes);

// What such a copy was handed. Empty when that was nothing, or too much.
std::string readHandedBytes();

}  // namespace ruxi
