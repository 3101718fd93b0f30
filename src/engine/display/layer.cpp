#include "engine/display/layer.h"

namespace ruxi {

Group& dialogLayer() {
    // Never destroyed: at the end of the program nothing is left to say goodbye to.
    static Ref<Group>* const layer = new Ref<Group>(new Group);
    return **layer;
}

}  // namespace ruxi
