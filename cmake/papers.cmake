# Run by the installation: writes the manual page, out of what --help says, and the changelog, out of the commits.

set(share "$ENV{DESTDIR}${CMAKE_INSTALL_PREFIX}/share")

function(paper path text)
  message(STATUS "Installing: ${share}/${path}.gz")
  file(WRITE "${share}/${path}" "${text}")
  execute_process(COMMAND gzip -9nf "${share}/${path}" COMMAND_ERROR_IS_FATAL ANY)
  list(APPEND CMAKE_INSTALL_MANIFEST_FILES "${share}/${path}.gz")
  set(CMAKE_INSTALL_MANIFEST_FILES "${CMAKE_INSTALL_MANIFEST_FILES}" PARENT_SCOPE)
endfunction()

execute_process(COMMAND "${program}" --help OUTPUT_VARIABLE options COMMAND_ERROR_IS_FATAL ANY)
string(REGEX REPLACE " *(--[^ ]+( [A-Z][A-Za-z]*)?) +([^\n]+)" ".TP\n.B \\1\n\\3" options "${options}")
string(STRIP "${options}" options)
string(REPLACE - "\\-" options "${options}")
paper(man/man1/ruxi-pintamo.1 ".TH RUXI\\-PINTAMO 1
.SH NAME
ruxi\\-pintamo \\- ${summary}
.SH SYNOPSIS
.B ruxi\\-pintamo
.RI [ option ...]
.SH OPTIONS
${options}
")

execute_process(COMMAND git log "--format=%w(79,2,4)* %s" WORKING_DIRECTORY "${sources}"
  OUTPUT_VARIABLE changes ERROR_QUIET)
execute_process(COMMAND date -R OUTPUT_VARIABLE date)
paper(doc/ruxi-pintamo/changelog.Debian "ruxi-pintamo (${version}) stable; urgency=low

${changes}
 -- ${contact} <>  ${date}")
