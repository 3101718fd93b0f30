#include "app/drawings/build_record.h"

#include "engine/files/json_member.h"
#include "lib/storage/data_manager.h"

namespace ruxi {

void countBuild() {
    const std::string name = "course_build_record";
    const Json count = Data.loadJson(name).value_or(Json());
    Data.save(name, numberOr(count, 0) + 1);
}

}  // namespace ruxi
