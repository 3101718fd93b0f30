# Sets `revision`, the number of commits: of which state of the sources a build was made. 0 without git.
# Each commit configures anew, so that it stays true.

set(revision 0)
execute_process(COMMAND git rev-list --count HEAD WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
  RESULT_VARIABLE failure OUTPUT_VARIABLE commits ERROR_QUIET OUTPUT_STRIP_TRAILING_WHITESPACE)
if(failure EQUAL 0)
  set(revision ${commits})
  execute_process(COMMAND git rev-parse --path-format=absolute --git-path logs/HEAD
    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} OUTPUT_VARIABLE log OUTPUT_STRIP_TRAILING_WHITESPACE)
  if(EXISTS "${log}")
    set_property(DIRECTORY ${CMAKE_SOURCE_DIR} APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS "${log}")
  endif()
endif()
