// Compiles content/roles/ into the resource folder, where the brush tips must be by now. See ../README.md.

#include "roles.h"

int main(int argc, char** argv) {
    return content::runStage(argc, argv, content::roleStage);
}
