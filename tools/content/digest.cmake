# Writes OUT, which defines content::NAME: a digest of FILES.
set(all "")
foreach(file ${FILES})
  file(SHA256 ${file} digest)
  string(APPEND all ${digest})
endforeach()
string(SHA256 all "${all}")
file(WRITE ${OUT} "#include \"version.h\"

const char* const content::${NAME} = \"${all}\";
")
