#pragma once

#include <string>
#include <vector>

#include "engine/draw/texture.h"

// Textures that are kept under a name while nothing shows them. Forgetting a name never takes a texture
// from those who still show it.

namespace ruxi {

// In place of the one that has this name.
void cacheTexture(const std::string& name, Ref<Texture> texture);
// Null for a name that is not kept.
Ref<Texture> cachedTexture(const std::string& name);
// Decodes pictures of the resource folder now, and keeps them under their paths.
void preLoadTextures(const std::vector<std::string>& paths);
void clearPreload(const std::vector<std::string>& names);
void clearCachedTextures();

}  // namespace ruxi
