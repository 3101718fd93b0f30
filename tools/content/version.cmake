# Writes OUT with the digests of the tool's sources in DIR: sounds apart, so that
# work on one half does not redo the other.
set(sound "")
set(picture "")
file(GLOB sources ${DIR}/*.cpp ${DIR}/*.h)
foreach(source ${sources})
  get_filename_component(name ${source} NAME)
  file(SHA256 ${source} digest)
  if(name MATCHES "^sound")
    string(APPEND sound ${digest})
  elseif(NOT name MATCHES "^(main|contact|trial|needed|build)")
    string(APPEND picture ${digest})
  endif()
endforeach()
string(SHA256 sound "${sound}")
string(SHA256 picture "${picture}")
file(WRITE ${OUT} "#include \"version.h\"

const char* const content::pictureCode = \"${picture}\";
const char* const content::soundCode = \"${sound}\";
")
