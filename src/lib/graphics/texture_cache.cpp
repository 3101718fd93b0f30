#include "lib/graphics/texture_cache.h"

#include <map>

namespace ruxi {

namespace {

std::map<std::string, Ref<Texture>>& textures() {
    // Never destroyed: at exit there is no graphics context to free textures in.
    static auto* all = new std::map<std::string, Ref<Texture>>;
    return *all;
}

}  // namespace

void cacheTexture(const std::string& name, Ref<Texture> texture) {
    textures()[name] = std::move(texture);
}

Ref<Texture> cachedTexture(const std::string& name) {
    const auto found = textures().find(name);
    return found == textures().end() ? nullptr : found->second;
}

void preLoadTextures(const std::vector<std::string>& paths) {
    for (const std::string& path : paths) {
        if (cachedTexture(path)) continue;
        const Ref<Texture> texture = loadTexture(path);
        if (!texture->isBroken()) cacheTexture(path, texture);  // asking decodes it
    }
}

void clearPreload(const std::vector<std::string>& names) {
    for (const std::string& name : names) textures().erase(name);
}

void clearCachedTextures() {
    textures().clear();
}

}  // namespace ruxi
