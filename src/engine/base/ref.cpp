/*
 * Throws for an empty Ref, out of line, so that ref.h does without error.h.
 */
#include "engine/base/ref.h"

#include "engine/base/error.h"

void ruxi::detail::throwEmptyRef() {
    throw ProgramError("an empty reference was used");
}
