/*
 * Copies the edition's values into the settings and builds service addresses.
 */
#include "lib/config/config.h"

namespace ruxi {

Config::Config(const AgeEdition& edition)
    : age(edition.id),
      course_dir("assets/course" + edition.course + "/"),
      age_suffix(edition.course),
      has_painting_mask(edition.enable_mask),
      max_brush_scale(edition.max_brush_scale) {
    game.sceneScale = edition.scene_scale;
}

// No slash is inserted after baseURL, so it must bring its own.
std::string NetworkConfig::endpoint(const std::string& name) const {
    return baseURL.empty() ? "" : baseURL + "api/ruxi_kantor_v1/" + name;
}

}  // namespace ruxi
