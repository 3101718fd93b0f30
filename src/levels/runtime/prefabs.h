#pragma once

#include "levels/runtime/cart.h"

namespace ruxi::levels {

enum class PrefabKind { car, train };

// The wagons and the scale of a ready-made vehicle. Ids count from 1 in each kind. An unknown id or a
// faulty file is a ProgramError.
CartOptions loadPrefab(PrefabKind kind, double id);

}  // namespace ruxi::levels
