# How everything is compiled: warnings, checkers, and what keeps the build short.

option(RUXI_SANITIZE "Address, leak and undefined-behaviour checks" OFF)
option(RUXI_WERROR "Warnings are errors, as they always are in CI" OFF)
option(RUXI_PRECOMPILE "Precompiled headers, where files are not compiled in batches" ON)
option(RUXI_CHECK_ODR "The link fails when two classes have one name" OFF)

# Paths are cached relative to the checkout, so that a second one builds from the cache. Batches name their files
# by the whole path, so "release" and "asan" find there only what was built in the same folder.
# The sloppiness is what the cache needs to work with precompiled headers. More of it would keep what was made
# of a file that is saved during a build under the name of its new state.
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1
    CCACHE_PCH_EXTSUM=1 CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD AND NOT RUXI_CHECK_ODR)
  add_link_options(-fuse-ld=mold)
endif()

add_compile_options(-pthread -Wall -Wextra -Wno-missing-field-initializers)
# GCC 12 raises these by mistake inside std::string and std::optional, depending on what it inlines.
add_compile_options(-Wno-array-bounds -Wno-restrict -Wno-stringop-overflow -Wno-maybe-uninitialized)
# Later ones take a reference that a function returns for one to its argument, and warn of a race that has the
# start() of one base class and not of the other.
if(CMAKE_CXX_COMPILER_VERSION VERSION_GREATER_EQUAL 13)
  add_compile_options(-Wno-dangling-reference -Wno-overloaded-virtual)
endif()
if(RUXI_WERROR OR "$ENV{CI}")
  add_compile_options(-Werror)
endif()
if(RUXI_CHECK_ODR)
  add_compile_options(-flto)
  add_link_options(-flto=auto -Werror=odr)
endif()

# No more jobs than memory allows: 2 GB for the system and one job, 1.5 GB for each other.
cmake_host_system_information(RESULT memory QUERY TOTAL_PHYSICAL_MEMORY)
math(EXPR jobs "1 + (${memory} - 2000) / 1500")
set_property(GLOBAL PROPERTY JOB_POOLS compile=${jobs})
set(CMAKE_JOB_POOL_COMPILE compile)

add_library(ruxi_flags INTERFACE)
if(RUXI_SANITIZE)
  target_compile_options(ruxi_flags INTERFACE
    -fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  target_link_options(ruxi_flags INTERFACE -fsanitize=address,undefined)
  add_library(ruxi_leak_checks OBJECT ${CMAKE_CURRENT_LIST_DIR}/leak_checks.cpp)
endif()

# A target is compiled in one of three ways, each with one precompiled header:
#   fast    what runs in inner loops: engine, strokes, skeletons. Optimised in every preset but "debug".
#   plain   the rest of the program
#   test    never optimised: tests take longer to compile than to run
set(RUXI_OPTIMISE_fast "" CACHE STRING "Optimisation of the inner loops")
set(RUXI_OPTIMISE_plain "" CACHE STRING "Optimisation of the rest of the program")
set(RUXI_OPTIMISE_test -O0)

# Not the JSON header: its templates would be instantiated again in every file.
set(headers_fast <algorithm> <any> <array> <chrono> <cmath> <filesystem> <fstream> <functional> <map> <memory>
  <optional> <random> <set> <span> <sstream> <string> <unordered_map> <variant> <vector>)
set(headers_plain ${headers_fast})
set(headers_test ${headers_fast} <gtest/gtest.h>)
foreach(way fast plain test)
  add_library(ruxi_headers_${way} OBJECT EXCLUDE_FROM_ALL ${CMAKE_CURRENT_LIST_DIR}/precompiled.cpp)
  target_compile_options(ruxi_headers_${way} PRIVATE ${RUXI_OPTIMISE_${way}})
  target_link_libraries(ruxi_headers_${way} PRIVATE ruxi_flags)
  target_precompile_headers(ruxi_headers_${way} PRIVATE ${headers_${way}})
  # No two precompiled files are alike, so the cache is told what this one stands for.
  file(CONFIGURE OUTPUT CMakeFiles/ruxi_headers_${way}.dir/cmake_pch.hxx.gch.sum CONTENT "${headers_${way}}")
endforeach()

# ruxi_compile(target fast|plain|test)
function(ruxi_compile target way)
  target_compile_options(${target} PRIVATE ${RUXI_OPTIMISE_${way}})
  target_link_libraries(${target} PRIVATE ruxi_flags)
  if(RUXI_UNITY)
    ruxi_batches(${target})
  elseif(RUXI_PRECOMPILE)
    target_precompile_headers(${target} REUSE_FROM ruxi_headers_${way})
  endif()
  get_target_property(type ${target} TYPE)
  if(RUXI_SANITIZE AND type STREQUAL EXECUTABLE)
    target_link_libraries(${target} PRIVATE ruxi_leak_checks)
  endif()
endfunction()
