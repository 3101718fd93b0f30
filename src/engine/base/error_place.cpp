#include "engine/base/error_place.h"

#include <dlfcn.h>
#include <unwind.h>

#include <array>
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <exception>
#include <mutex>

extern const char __executable_start, etext;  // made by the linker: the program without its libraries

namespace ruxi {

namespace {

using Address = std::uintptr_t;

// The program's own calls, and not those of the libraries in between.
struct Calls {
    std::array<Address, 10> addresses{};
    std::size_t count = 0;
};

// Beginning with the call that returns to `from`.
Calls callsFrom(const void* from) {
    struct Walk {
        Address from;
        Calls calls;
    } walk{reinterpret_cast<Address>(from), {}};
    _Unwind_Backtrace(
        [](_Unwind_Context* context, void* argument) {
            auto& [from, calls] = *static_cast<Walk*>(argument);
            const Address address = _Unwind_GetIP(context),
                          start = reinterpret_cast<Address>(&__executable_start);
            if (address == from) from = 0;
            if (from == 0 && address >= start && address < reinterpret_cast<Address>(&etext))
                calls.addresses[calls.count++] = address - 1 - start;  // in the call, not behind it
            return calls.count < calls.addresses.size() ? _URC_NO_REASON : _URC_END_OF_STACK;
        },
        &walk);
    return walk.calls;
}

// The latest exceptions, of all threads: one may be reported by another thread than threw it.
struct Thrown {
    const void* object = nullptr;
    Calls calls;
};
std::mutex thrownMutex;
std::array<Thrown, 16> thrown;
std::size_t thrownCount = 0;

void remember(const void* object, const Calls& calls) {
    const std::lock_guard lock(thrownMutex);
    thrown[thrownCount++ % thrown.size()] = {object, calls};
}

Calls callsOf(const std::exception_ptr& error) {
    const void* object = nullptr;
    static_assert(sizeof object == sizeof error);
    std::memcpy(&object, &error, sizeof object);  // all that an exception_ptr holds
    const std::lock_guard lock(thrownMutex);
    for (std::size_t age = 1; age <= thrown.size(); ++age)
        if (const Thrown& each = thrown[(thrownCount - age) % thrown.size()]; each.object == object)
            return each.calls;
    return {};
}

}  // namespace

std::string errorPlace() {
    const std::exception_ptr error = std::current_exception();
    const Calls calls = error ? callsOf(error) : callsFrom(__builtin_return_address(0));
    std::string text;
    for (std::size_t i = 0; i < calls.count; ++i) {
        char address[24];
        std::snprintf(address, sizeof address, " 0x%lx", static_cast<unsigned long>(calls.addresses[i]));
        text += address;
    }
    return text.empty() ? text : "\nat" + text;
}

}  // namespace ruxi

// Every `throw` calls this, also those in the libraries. The language's own function follows.
extern "C" void __cxa_throw(void* object, void* type, void (*destroy)(void*)) {
    ruxi::remember(object, ruxi::callsFrom(__builtin_return_address(0)));
    static const auto proceed = reinterpret_cast<decltype(&__cxa_throw)>(dlsym(RTLD_NEXT, "__cxa_throw"));
    proceed(object, type, destroy);
    __builtin_unreachable();
}
