#include "engine/dialogs/layer.h"

namespace ruxi {

Group& dialogLayer() {
    static Group& layer = **new Ref<Group>(new Group);
    return layer;
}

}  // namespace ruxi
