#include "engine/base/heap.h"

#include <malloc.h>
#include <unistd.h>

#include <fstream>
#include <utility>

namespace ruxi {

namespace {

// Smaller blocks stay on the heap, since new pages from the system cost more than old ones:
// from here on a canvas or a picture that fills a good part of the screen is meant.
constexpr int largeBlock = 1 << 20;
constexpr int mostHeaps = 2;
constexpr long worthGivingBack = 8 << 20;

bool isGivingBackDue = false;
long unusedAtLast = 0;  // just after memory was given back

// What the program holds without having allocated it: freed blocks, and its code, which changes little.
long unusedMemory() {
    long all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    const struct mallinfo2 heap = mallinfo2();
    return resident * sysconf(_SC_PAGESIZE) - static_cast<long>(heap.uordblks + heap.hblkhd);
}

}  // namespace

void setUpHeap() {
    mallopt(M_MMAP_THRESHOLD, largeBlock);
    mallopt(M_ARENA_MAX, mostHeaps);
}

void giveBackSoon() {
    isGivingBackDue = true;
}

bool takeGivingBack() {
    return std::exchange(isGivingBackDue, false) && unusedMemory() > unusedAtLast + worthGivingBack;
}

void giveBackFreedMemory() {
    malloc_trim(0);
    unusedAtLast = unusedMemory();
}

}  // namespace ruxi
