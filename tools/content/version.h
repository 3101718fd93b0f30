#pragma once

namespace content {

// Digests of the tool's own sources: a change of the tool redoes what it makes. Written by the build.
extern const char* const pictureCode;
extern const char* const soundCode;
extern const char* const roleCode;  // with the brushes that draw them
extern const char* const puppetCode;

}  // namespace content
