#include "lib/config/app.h"

namespace ruxi {

App& app() {
    static App program;
    return program;
}

}  // namespace ruxi
