set(RUXI_ROOMS engine lib skeleton strokes services levels app spare devtools)

# ruxi_room(name [FAST] USES room... LIBS library...)
#
# Makes the folder that calls it one room of the house: a static library of all
# its sources. Others reach its headers as "name/…". USES names the rooms above
# that it may use; LIBS are outside libraries that stay hidden inside the room.
# FAST is for rooms with inner loops, see compiler.cmake.
function(ruxi_room name)
  cmake_parse_arguments(ROOM "FAST" "" "USES;LIBS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp *.h)
  add_library(ruxi_${name} STATIC ${sources})
  # Headers are found through a folder that holds links to the allowed rooms
  # only, so that a room cannot include what it may not use. In a copy of the
  # checkout they still lead to the first one, or are folders: a zip has no links.
  set(door ${CMAKE_SOURCE_DIR}/build/doors/${name})
  file(REAL_PATH ${CMAKE_CURRENT_SOURCE_DIR} room)
  file(REAL_PATH ${door}/${name} shown)
  if(NOT shown STREQUAL room)
    file(REMOVE_RECURSE ${door})
    file(MAKE_DIRECTORY ${door})
    file(CREATE_LINK ${CMAKE_CURRENT_SOURCE_DIR} ${door}/${name} SYMBOLIC)
  endif()
  target_include_directories(ruxi_${name} PUBLIC ${door})
  foreach(room ${ROOM_USES})
    target_link_libraries(ruxi_${name} PUBLIC ruxi_${room})
  endforeach()
  target_link_libraries(ruxi_${name} PRIVATE ${ROOM_LIBS})
  if(ROOM_FAST)
    ruxi_compile(ruxi_${name} fast)
  else()
    ruxi_compile(ruxi_${name} plain)
  endif()
endfunction()
