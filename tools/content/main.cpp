// Compiles all of content/ but the characters into the resource folder. See README.md.

#include "compile.h"

int main(int argc, char** argv) {
    return content::runStage(argc, argv, content::pictureStage);
}
