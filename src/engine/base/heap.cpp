#include "engine/base/heap.h"

#include <malloc.h>

namespace ruxi {

namespace {

// Smaller blocks stay on the heap, since new pages from the system cost more than old ones:
// from here on a canvas or a large picture is meant.
constexpr int largeBlock = 4 << 20;
constexpr int mostHeaps = 2;

}  // namespace

void setUpHeap() {
    mallopt(M_MMAP_THRESHOLD, largeBlock);
    mallopt(M_ARENA_MAX, mostHeaps);
}

void giveBackFreedMemory() {
    malloc_trim(0);
}

}  // namespace ruxi
