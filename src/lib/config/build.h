#pragma once

#include <string>

namespace ruxi {

// Who this build is, and for which store it was made.
struct BuildIdentity {
    std::string appstore = "steam";
    std::string app_id = "com.ruxipemoapp.ruxi_pintamo.wx";
    std::string share_id = "ruxi_pintamo";
    std::string appstore_app_id = "1000280";
    std::string channel_id = "10000280";
    std::string build_date = "20250227";  // yyyymmdd
    std::string version = "1.0.280";
};
inline const BuildIdentity buildIdentity;

// What differs between the editions for younger and older children.
struct AgeEdition {
    std::string id;
    std::string course;  // suffix of the course folder and of the lists of courses and colours
    bool enable_mask = false;
    double scene_scale = 1.1;
    double max_brush_scale = 0.8;
};
inline const AgeEdition ageEdition;
// A build for older children makes its configuration from this one.
inline const AgeEdition ageEdition3Plus{.course = "3+", .enable_mask = true};

}  // namespace ruxi
