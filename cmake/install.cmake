# What `cmake --install` puts on a computer, and the Debian package of it.

set(resources ${CMAKE_SOURCE_DIR}/build/resources)

install(CODE "set(CMAKE_INSTALL_DO_STRIP ON)")
install(TARGETS ruxi-pintamo RUNTIME DESTINATION bin)
install(FILES ${CMAKE_CURRENT_LIST_DIR}/ruxi-pintamo.desktop DESTINATION share/applications)
install(FILES ${resources}/Icon-256.png DESTINATION share/icons/hicolor/256x256/apps RENAME ruxi-pintamo.png)
# The program looks for its resources in ../share/ruxi-pintamo. They are packed in place, so that
# installing as root leaves nothing of root's in the build folder.
install(CODE "
  set(packed \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/share/ruxi-pintamo\")
  message(STATUS \"Packing: \${packed}\")
  execute_process(COMMAND \"$<TARGET_FILE:ruxi-pack>\" \"${resources}\" \"\${packed}\" COMMAND_ERROR_IS_FATAL ANY)
  file(CHMOD_RECURSE \"\${packed}\" FILE_PERMISSIONS OWNER_READ OWNER_WRITE GROUP_READ WORLD_READ
    DIRECTORY_PERMISSIONS OWNER_READ OWNER_WRITE OWNER_EXECUTE GROUP_READ GROUP_EXECUTE WORLD_READ WORLD_EXECUTE)
  file(GLOB_RECURSE files \"\${packed}/*\")
  list(APPEND CMAKE_INSTALL_MANIFEST_FILES \${files})
")

file(STRINGS ${CMAKE_SOURCE_DIR}/src/lib/config/build.h line REGEX "std::string version = ")
string(REGEX MATCH "[0-9]+\\.[0-9]+\\.[0-9]+" CPACK_PACKAGE_VERSION "${line}")
set(CPACK_DEBIAN_PACKAGE_RELEASE ${revision})

# The libraries that the program links are found by the packager. Those that it loads, and the fonts, are not.
file(STRINGS ${CMAKE_SOURCE_DIR}/tools/setup/packages.txt fonts REGEX "^fonts-")
string(JOIN ", " CPACK_DEBIAN_PACKAGE_DEPENDS libegl1 libegl-mesa0 libgles2 libgl1 libgl1-mesa-dri ${fonts})
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)

set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_DIRECTORY ${CMAKE_BINARY_DIR})
set(CPACK_PACKAGE_CONTACT "The makers of Ruxi Pintamo")
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "drawing app for children from three to six")
set(CPACK_DEBIAN_PACKAGE_DESCRIPTION "Crayons and stickers, characters to win and to draw step by step,
a gallery that plays each drawing again, and games for two devices.")
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_DEBIAN_PACKAGE_SECTION education)
install(CODE "
  set(program \"$<TARGET_FILE:ruxi-pintamo>\")
  set(sources \"${CMAKE_SOURCE_DIR}\")
  set(version ${CPACK_PACKAGE_VERSION}-${revision})
  set(summary \"${CPACK_PACKAGE_DESCRIPTION_SUMMARY}\")
  set(contact \"${CPACK_PACKAGE_CONTACT}\")
")
install(SCRIPT ${CMAKE_CURRENT_LIST_DIR}/papers.cmake)
include(CPack)
