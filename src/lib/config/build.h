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

// "1.0.280-20250227.1430", the same as the package's: the version, and the date of the commit that was built.
// It tells which unstripped program fits the addresses in an error report.
std::string buildName();

// What differs between the editions for younger and older children.
struct AgeEdition {
    std::string id;
    std::string course;  // suffix of the course folder and of the lists of courses and colours
    bool enable_mask = false;
    double scene_scale = 1.1;
    double max_brush_scale = 0.8;
};
inline const AgeEdition ageEdition;

}  // namespace ruxi
