#pragma once

#include "lib/start/start.h"

namespace ruxi::services {

// What this room does at the start: the agreement, the install id, error reports and the
// developers' capture tool. Nothing is sent before the agreement is settled.
StartServices startServices();

}  // namespace ruxi::services
